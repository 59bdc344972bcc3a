#include "ui/modals/ModalsViewPresenter.h"

#include "ui/core/InvokeButtonClickOnBackButtonPress.h"

namespace Zelk {

DESCRIBE(ModalsViewPresenter, BASE(ViewPresenter), METHOD(OnHidden));

void ModalsViewPresenter::OnCreate() {
    ViewPresenter::OnCreate();
    // Without a button to close it, the back key must not reach what lies below.
    if (!CloseButton) Owner().GetOrAddComponent<InvokeButtonClickOnBackButtonPress>()._ignoreClicks = true;
}

void ModalsViewPresenter::Show() {
    bool comes = !Owner().Active() || std::exchange(_isHiding, false);
    ViewPresenter::Show();
    auto* animator = GetComponent<engine::Animator>();
    if (!animator || !comes) return;
    animator->SetTrigger("Show");
    animator->Evaluate();
}

void ModalsViewPresenter::Hide() {
    auto* animator = GetComponent<engine::Animator>();
    if (!animator || !animator->Has("Hide") || !Owner().IsActive()) return ImmediateHide();
    // Its button closes the view, and then the controller does so once more.
    if (std::exchange(_isHiding, true)) return;
    SetReacting(false);
    animator->SetTrigger("Hide");
    animator->Expect("OnHidden");
}

void ModalsViewPresenter::OnHidden() {
    if (_isHiding) ImmediateHide();
}

void ModalsViewPresenter::ImmediateHide() {
    _isHiding = false;
    ViewPresenter::Hide();
}

}  // namespace Zelk
