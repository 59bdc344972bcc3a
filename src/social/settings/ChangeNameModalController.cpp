/*
 * Controls the window where the player changes name and avatar, and hands the choice to the
 * account manager. Save runs when the window hides, and also when the game goes to the background
 * or ends while this window is the active one. Without a connection its door gives a reason to
 * stay locked.
 */
#include "core/context/GameHooks.h"
#include "core/device/Connectivity.h"
#include "engine/ui/Keyboard.h"
#include "hud/frame/WindowDoor.h"
#include "player/IAccountManager.h"
#include "social/settings/ChangeNameViewPresenter.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

class ChangeNameModalController : public BaseModalsController<ChangeNameViewPresenter> {
public:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _account = context.Resolve<IAccountManager>();
    }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }
    void Save() {
        engine::Keyboard::Focus(nullptr);  // what is still being typed counts
        // The focus has to be gone by now: the view accepts a name when typing ends, and
        // SelectedDisplayName would still be the older one.
        if (IsVisible()) _account->ChangeNameAndAvatar(View().SelectedAvatar(), View().SelectedDisplayName);
    }

private:
    void OnHide() override { Save(); }

    base::Ref<IAccountManager> _account;
};
MODAL(ChangeName, ChangeNameModalController);

static std::string NameLockReason(IContext&) { return Connectivity::Reachable ? "" : "OFFLINE_CONNECTION_PROBLEM"; }
WINDOW_DOOR(ChangeName, {.lockReason = NameLockReason});

// The game may end with it open.
static void SaveNameInHand(IContext& context) {
    const auto modals = context.Find<IModalsManager>();
    // Null when there is no active window or it is a different one; then there is nothing to save.
    auto* window = modals ? dynamic_cast<ChangeNameModalController*>(modals->CurrentActiveModal()) : nullptr;
    if (window) window->Save();
}
GAME_HOOK(GoingToBackground, First, SaveNameInHand);
GAME_HOOK(Ending, First, SaveNameInHand);

}  // namespace Zelk
