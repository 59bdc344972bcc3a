/*
 * Connects the selfie window with the rest of the game: its registration as a modal, the door that
 * may refuse it with a reason, its entry in the menu, and two HUD elements. The config's switch
 * decides both whether the entry is shown and, together with the lock manager, whether the door
 * gives a reason. Opening through the door clears the badge, and closing the window records the
 * visit.
 */
#include "config/IConfig.h"
#include "config/tables/City.h"
#include "config/tables/Map.h"
#include "core/analytics/events/InteractionEvents.h"
#include "extras/selfie/ArtSelfieViewPresenter.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/GenericHudDrivenHudComponent.h"
#include "hud/flow/FlowController.h"
#include "hud/frame/WindowDoor.h"
#include "hud/menu/HudMenuEntry.h"
#include "logic/locks/ILockManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

// It needs no set-up, so the menu and the sights open it by its type.
class ArtSelfieModalController : public BaseModalsController<ArtSelfieViewPresenter> {
protected:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _playerManager = context.Resolve<IPlayerManager>();
    }
    void OnHide() override {
        // The visit is recorded on closing, whichever way the window was opened. Marking comes
        // before saving, so that the mark is part of what is saved.
        _playerManager->Player()->MarkAsVisited(ModalsType::ArtSelfie);
        _playerManager->Save();
    }

private:
    base::Ref<IPlayerManager> _playerManager;
};
MODAL(ArtSelfie, ArtSelfieModalController);

static bool IsSelfieEnabled(IContext& context) {
    const auto config = SelfieConfigOf(context);
    // A missing row counts as enabled; only a row that says otherwise switches the selfie off.
    return !config || config->IsEnabled;
}

static std::string SelfieLockReason(IContext& context) {
    // A lock on the player's side and the switch in the config give the same reason, so the text
    // doesn't tell which of them applies.
    const bool isLocked = context.Resolve<ILockManager>()->IsLocked("artselfie", LockItemType::Social);
    return isLocked || !IsSelfieEnabled(context) ? "MENU_SELFIE_LOCK_REASON" : "";
}

// A translation may name the city in which the player is.
static std::string SelfieDescription(IContext& context) {
    const auto texts = context.Resolve<ILocalizationManager>();
    const auto city =
        context.Resolve<IConfig>()->Get<LocationConfig>(context.Resolve<IPlayerManager>()->CurrentLocationUid());
    // The city may have no row, or a name without a translation. In both cases "Paris" fills the
    // gap, so the sentence is complete.
    const bool hasName = city && texts->ContainsLocalizableText(city->LocationName);
    return texts->getLocalizedTextWithArgs("MENU_SELFIE_DESCRIPTION",
                                           {hasName ? texts->getLocalizedText(city->LocationName) : "Paris"});
}

static base::Async<> OpenSelfie(IContext& context) {
    // Done before the wait, so the badge goes out as soon as the player enters and doesn't depend
    // on how the window ends.
    context.Resolve<GameNotificationManager>()->Leaf(NotifierType::SelfieNotifier).ResetNotifier();
    co_await context.Resolve<IModalsBuilder>()->Open(ModalsType::ArtSelfie, ShowMode::Delayed);
}
WINDOW_DOOR(ArtSelfie, {.lockReason = SelfieLockReason, .open = OpenSelfie});

// Only the config can hide the entry. A player held back by the lock manager alone still sees it.
MENU_ENTRY("Selfie", 70,
           {.icon = "menu_selfie",
            .titleId = "SELFIE_TITLE",
            .badge = "SelfieNotifier",
            .window = ModalsType::ArtSelfie,
            .isShown = IsSelfieEnabled,
            .description = SelfieDescription});

// Two HUD elements that are switched off: no table names them, and they never want to be shown.
class ArtSelfieMapHud : public GenericHudDrivenHudComponent {
public:
    DESCRIBED;

protected:
    bool ShouldBeShown() override { return false; }
    void ButtonAction() override {
        LogInteraction("tap_on_hud", "selfie");
        _context->Resolve<IModalsBuilder>()->Open(ModalsType::ArtSelfie, ShowMode::Delayed);
    }
};
DESCRIBE(ArtSelfieMapHud, BASE(GenericHudDrivenHudComponent));

class ArtSelfieHudButton : public GenericHudDrivenHudComponent {
public:
    DESCRIBED;

protected:
    bool ShouldBeShown() override { return false; }
    void ButtonAction() override {
        // There may be no current screen that runs a flow; the tap then does nothing.
        if (auto* screen = IFlowActionsScreenController::Current(*_context))
            screen->TryToOpenStartLevelModal("paris_qx103");
    }
};
DESCRIBE(ArtSelfieHudButton, BASE(GenericHudDrivenHudComponent));

}  // namespace Zelk
