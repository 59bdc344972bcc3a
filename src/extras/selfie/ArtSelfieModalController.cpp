#include "core/analytics/events/InteractionEvents.h"
#include "extras/selfie/ArtSelfieViewPresenter.h"
#include "hud/elements/GenericHudDrivenHudComponent.h"
#include "hud/flow/FlowController.h"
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
        _playerManager->Player()->MarkAsVisited(ModalsType::ArtSelfie);
        _playerManager->Save();
    }

private:
    base::Ref<IPlayerManager> _playerManager;
};
MODAL(ArtSelfie, ArtSelfieModalController);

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
        if (auto* screen = IFlowActionsScreenController::Current(*_context)) screen->TryToOpenStartLevelModal("paris_qx103");
    }
};
DESCRIBE(ArtSelfieHudButton, BASE(GenericHudDrivenHudComponent));

}  // namespace Zelk
