/*
 * Lets the player pick a tip jar from a list of cards. The presenter makes one card for each jar
 * the manager lists; a tap passes from the card's Selected through TipJarSelected to the
 * controller, which tells the manager and closes the window. The auto pick-up switch goes straight
 * to the manager instead. Init must run before OnShow, since the view is filled from the manager.
 */
#include "core/text/TextUtility.h"
#include "core/time/TimeText.h"
#include "engine/ui/Image.h"
#include "hud/popups/PopupLog.h"
#include "store/tipjar/TipJarManager.h"
#include "ui/components/Instances.h"
#include "ui/modals/ModalsController.h"
#include "ui/widgets/amounts/CurrencyIcon.h"
#include "ui/widgets/choices/Toggle.h"
#include "ui/widgets/texts/LocalizedText.h"

#include <cmath>
#include <sstream>

namespace Zelk {

// "tipjar/Card": one kind of jar, how long it takes and what it brings.
class TipJarView : public engine::Component {
public:
    DESCRIBED;
    base::Event<const TipJar&> Selected;

    // A locked jar still gets its full card, but its button is hidden, so it cannot be selected.
    void Setup(const TipJar& jar, bool isLocked, ILocalizationManager& localization) {
        _title->SetTextId(jar->Title);
        _extraRewardTitle->SetTextId(jar->ExtraRewardTitle);
        _thumbnail->sprite = engine::Asset<engine::Sprite>(jar->Thumbnail);
        _thumbnail->grey = isLocked ? 0.85f : 0;
        // A range of 50 to 80 reads `50+`; an empty one reads `0+`.
        _mainRewardNumber->text = fmt::format("{}+", jar->MainRewardRange.empty() ? 0 : jar->MainRewardRange.front());
        _mainRewardIcon->sprite = CurrencyIcon(jar->MainRewardCurrency);
        // Hours may be a fraction: 0.5 gives 1800 seconds. Rounding keeps a product just below a
        // whole second from losing it.
        _timerText->text = ToLocalizedTimeFormat(std::llrint(jar->HoursDuration * 3600), localization);
        ShowAdditionalRewards(jar->AdditionalRewardIcons);

        _selectButton->Owner().SetActive(!isLocked);
        _lockedHolder->SetActive(isLocked);
        _levelLocked->FormatSetArgs({GetIntNumber(jar->LockLevelUid)});
        _jar = jar;
    }

protected:
    void OnCreate() override {
        // Hooked once here and not in Setup, so filling a card again adds no second handler.
        // `_jar` is read at the tap and is the latest one set.
        _selectButton->Clicked.Add(this, [this] { Selected(_jar); });
    }

private:
    // The icons are the children of their row, by name.
    void ShowAdditionalRewards(const std::string& names) {
        // All are hidden first, so icons of an earlier jar do not remain.
        for (engine::SceneObject* icon : _additionalRewardsIcons->Children()) icon->SetActive(false);
        std::istringstream list(names);
        // `gems, boost ` gives `gems` and `boost`: std::ws drops the blanks before a name, the
        // erase those after it. An empty list ends the loop at once, while an empty name between
        // two commas is logged.
        for (std::string name; std::getline(list >> std::ws, name, ',');) {
            name.erase(name.find_last_not_of(' ') + 1);
            if (engine::SceneObject* icon = name.empty() ? nullptr : _additionalRewardsIcons->Find(name)) {
                icon->SetActive(true);
                // Moved one by one in the order of the list, so the row follows it and not the
                // order of the children.
                icon->MoveToFront();
            } else {
                base::LogError("Unsupported additional reward {}", name);
            }
        }
    }

    base::Ref<LocalizedText> _title, _extraRewardTitle, _levelLocked;
    base::Ref<engine::Image> _thumbnail, _mainRewardIcon;
    base::Ref<engine::Label> _timerText, _mainRewardNumber;
    base::Ref<engine::SceneObject> _additionalRewardsIcons, _lockedHolder;
    base::Ref<engine::Button> _selectButton;
    TipJar _jar;
};
DESCRIBE(TipJarView, BASE(engine::Component), FIELD(_title), FIELD(_extraRewardTitle), FIELD(_levelLocked),
         FIELD(_thumbnail), FIELD(_mainRewardIcon), FIELD(_timerText), FIELD(_mainRewardNumber),
         FIELD(_additionalRewardsIcons), FIELD(_lockedHolder), FIELD(_selectButton));

class TipJarViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<const TipJar&> TipJarSelected;

    void Setup(base::Ref<TipJarManager> manager) {
        const std::vector<TipJar> jars = manager->OrderedTipJars();
        SetListItemInstancesExactCount(_cards, int(jars.size()), *_cardTemplate, *_root);
        for (size_t i = 0; i < jars.size(); i++) {
            _cards[i]->Owner().SetName(jars[i]->Uid);
            _cards[i]->Setup(jars[i], manager->IsLocked(*jars[i]), *Localization);
            _cards[i]->Selected.Add(this, &TipJarViewPresenter::OnCardSelected);
        }
        // Set before the handler is added, so that showing the saved choice is not taken for a
        // switch by the player.
        _autoPickUp->SetIsOn(manager->ShouldAutoPickUpWhenJarIsReady());
        _autoPickUp->Switched.Add(manager.Get(), &TipJarManager::SetAutoPickUpWhenJarIsReady);
    }

private:
    void OnCardSelected(const TipJar& jar) { TipJarSelected(jar); }

    base::Ref<engine::SceneObject> _root;
    base::Ref<TipJarView> _cardTemplate;
    base::Ref<Toggle> _autoPickUp;
    std::vector<base::Ref<TipJarView>> _cards;
};
DESCRIBE(TipJarViewPresenter, BASE(ModalsViewPresenter), FIELD(_root), FIELD(_cardTemplate), FIELD(_autoPickUp));

// The choice of the next jar.
class TipJarController : public BaseModalsController<TipJarViewPresenter> {
public:
    int DisplayPriority() const override { return 960; }  // behind the reward of the last jar

protected:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _manager = context.Resolve<TipJarManager>();
    }
    void OnShow() override {
        ModalsController::OnShow();
        View().Setup(_manager);
        View().TipJarSelected.Add(this, &TipJarController::OnSelected);
    }
    void OnPostHide() override { LogAutoPopupTap("tip_jar", ClosedIntentionally()); }

private:
    void OnSelected(const TipJar& jar) {
        // Selected before hiding, so that what follows the close already finds the new jar.
        _manager->Select(*jar);
        Hide();
    }

    base::Ref<TipJarManager> _manager;
};
MODAL(TipJarModal, TipJarController);

}  // namespace Zelk
