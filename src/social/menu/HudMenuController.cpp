/*
 * Fills the side menu from the registered entries and answers taps on its lines. The controller
 * makes one line for each entry when the context arrives, and at each OnShow refreshes the lines
 * and hides those not wanted now. A line asks its entry anew for lock, face and visibility instead
 * of storing the answers. At the end the menu is registered as a modal and as the action "Menu",
 * so it can be opened either way.
 */
#include "core/analytics/events/InteractionEvents.h"
#include "core/device/Connectivity.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/badges/NotifierWidget.h"
#include "hud/frame/WindowDoor.h"
#include "hud/menu/HudMenuEntry.h"
#include "hud/widgets/HudMenuItemBase.h"
#include "logic/actions/SimpleAction.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The line of one HudMenuEntry.
class HudMenuItem : public HudMenuItemBase {
public:
    DESCRIBED;

    // Keeps the address of entry, so the entry must outlive the line. This must be called before
    // the other methods, which read _context and _entry.
    void Setup(IContext& context, const std::string& name, const HudMenuEntry& entry) {
        _context = &context;
        _entry = &entry;
        Owner().SetName(name);
        if (!entry.badge.empty()) _badge->Init(context.Resolve<GameNotificationManager>()->Node(entry.badge));
    }

    // An entry without isShown is shown in any case.
    bool ShouldBeShown() const override { return !_entry->isShown || _entry->isShown(*_context); }

    void Refresh() override {
        HudMenuItemBase::Refresh();
        const HudMenuEntry::Face usual{_entry->icon, _entry->titleId};
        // The usual face stands in both when the entry has no face function and when that function
        // returns nothing.
        const auto face = (_entry->face ? _entry->face(*_context) : std::nullopt).value_or(usual);
        _icon->sprite = engine::Asset<engine::Sprite>(face.icon);
        _title->SetTextId(face.titleId);
        // A locked line shows no description, and an empty label is switched off.
        _description->text = IsLocked() ? "" : Ask(_entry->description);
        _description->Owner().SetActive(!_description->text.empty());
    }

protected:
    bool IsLocked() const override { return !LockReason().empty(); }

    std::string GetLocalizedLockReason() const override {
        // The reason is a text id, and an empty one is what IsLocked takes as not locked.
        return _context->Resolve<ILocalizationManager>()->getLocalizedText(LockReason());
    }

    void OnClickAction() override {
        // A locked line does not count, unless it is only an announcement.
        const bool isLocked = IsLocked();
        // Such an entry has neither an action nor a window to open.
        const bool isAnnouncement = !_entry->open && _entry->window == ModalsType::None;
        if (_entry->isLogged && (!isLocked || isAnnouncement))
            LogInteraction("tap_on_hud", "menu", Name(), BadgeCount());
        // Comes before the connection check, so a locked line wobbles offline too instead of
        // showing the no connection modal.
        if (isLocked) return void(engine::Tween::Play(_icon->Owner(), "wobble"));
        if (_entry->needsConnection && !Connectivity::Reachable)
            return _context->Resolve<GenericModalFactory>()->ShowNoConnectionModal();
        if (_entry->closesMenu) HudMenuItemBase::OnClickAction();
        // The entry's own open goes before its window.
        _entry->open ? _entry->open(*_context) : EnterWindow(*_context, _entry->window);
    }

private:
    std::string Ask(std::string (*question)(IContext&)) const { return question ? question(*_context) : ""; }
    // The entry's own reason replaces that of its window, even when it is empty.
    std::string LockReason() const {
        return _entry->lockReason ? _entry->lockReason(*_context) : LockReasonOf(*_context, _entry->window);
    }

    int BadgeCount() const {
        return _entry->badge.empty() ? 0
                                     : _context->Resolve<GameNotificationManager>()->Node(_entry->badge).GetStatus();
    }

    base::Ref<engine::Image> _icon;
    base::Ref<LocalizedText> _title;
    base::Ref<engine::Label> _description;
    base::Ref<NotifierWidget> _badge;
    base::Ref<IContext> _context;
    const HudMenuEntry* _entry = nullptr;
};
DESCRIBE(HudMenuItem, BASE(HudMenuItemBase), FIELD(_icon), FIELD(_title), FIELD(_description), FIELD(_badge));

// The view of the side menu: a line for each MENU_ENTRY.
class HudMenuController : public ModalsViewPresenter {
public:
    DESCRIBED;

protected:
    void OnContextInitialized(IContext& context) override {
        // A second call would add the lines again and hook up the outside button twice.
        if (!_menuItems.empty()) return;
        for (const auto& [name, order, entry] : base::Registry<HudMenuEntry>::All()) {
            auto* item = _itemTemplate->Instantiate(_container.Get()).GetComponent<HudMenuItem>();
            item->Setup(context, name, entry);
            item->SetupCloseCallback({this, &HudMenuController::HideFromCloseButton});
            _menuItems.emplace_back(item);
        }
        _outside->Clicked.Add(this, &HudMenuController::HideFromCloseButton);
    }

    void OnShow() override {
        for (const auto& item : _menuItems) {
            // Done at each opening, since locks, faces and descriptions may have changed while the
            // menu was closed.
            item->Refresh();
            item->Owner().SetActive(item->ShouldBeShown());
        }
    }

private:
    engine::Asset<engine::Template> _itemTemplate;
    base::Ref<engine::SceneObject> _container;
    base::Ref<engine::Button> _outside;
    std::vector<base::Ref<HudMenuItem>> _menuItems;
};
DESCRIBE(HudMenuController, BASE(ModalsViewPresenter), FIELD(_itemTemplate), FIELD(_container), FIELD(_outside));

class MenuController : public BaseModalsController<HudMenuController> {};
MODAL(Menu, MenuController);
WINDOW_DOOR(Menu, {});

// Lets the menu be opened by the name of an action; the parameters are ignored.
static base::Async<> OpenMenu(IContext& context, ActionParams) { return EnterWindow(context, ModalsType::Menu); }
NAMED_ACTION("Menu", OpenMenu);

}  // namespace Zelk
