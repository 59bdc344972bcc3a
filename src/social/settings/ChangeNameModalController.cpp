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

private:
    // However it closes.
    void OnHide() override {
        if (IsVisible()) _account->ChangeNameAndAvatar(View().SelectedAvatar(), View().SelectedDisplayName);
    }

    base::Ref<IAccountManager> _account;
};
MODAL(ChangeName, ChangeNameModalController);

}  // namespace Zelk
