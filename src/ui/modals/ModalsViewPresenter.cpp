#include "ui/modals/ModalsViewPresenter.h"

#include "ui/modals/IModalsAnimation.h"
#include "ui/themes/Palette.h"
#include "ui/views/InvokeButtonClickOnBackButtonPress.h"

namespace Zelk {

DESCRIBE(ModalsViewPresenter, BASE(ViewPresenter), FIELD(_destroyable), METHOD(OnHidden));
DESCRIBE(ModalsWithIntroAnimViewPresenter, BASE(ModalsViewPresenter), FIELD(_animator));

void ModalsViewPresenter::OnCreate() {
    // Without a button to close it, or with one that is switched off, the back key must not reach what lies below.
    Owner().GetOrAddComponent<InvokeButtonClickOnBackButtonPress>()._ignoreClicks = true;
    ViewPresenter::OnCreate();
}

void ModalsViewPresenter::Show() {
    bool comes = !Owner().Active() || std::exchange(_isHiding, false);
    ViewPresenter::Show();
    if (!comes) return;
    if (auto* own = GetComponent<IModalsAnimation>()) return own->Show();
    auto* animator = GetComponent<engine::Animator>();
    if (!animator) return;
    animator->SetTrigger("Show");
    animator->Evaluate();
}

void ModalsViewPresenter::Hide() {
    auto* animator = GetComponent<engine::Animator>();
    auto* own = GetComponent<IModalsAnimation>();
    if (!Owner().IsActive() || !(own || (animator && animator->Has("Hide")))) return ImmediateHide();
    // Its button closes the view, and then the controller does so once more.
    if (std::exchange(_isHiding, true)) return;
    SetReacting(false);
    if (own) return own->Hide({this, &ModalsViewPresenter::OnHidden});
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

void ModalsViewPresenter::ApplyPalette(const IPalette* palette) {
    if (auto* applier = GetComponent<PaletteApplier>()) applier->Apply(palette);
}

void ModalsWithIntroAnimViewPresenter::OnShow() {
    _animator->ResetParameters();
    _animator->SetTrigger("Intro");
}

}  // namespace Zelk
