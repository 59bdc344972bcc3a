/*
 * Carries a page through its life: Init hands it the context once, then Show and Hide switch its
 * object on and off around the page's own hooks.
 */
#include "meta/passport/booklet/PassportTabView.h"

#include "meta/passport/booklet/PassportModalController.h"

namespace Zelk {

DESCRIBE(PassportTabView, BASE(engine::Component), FIELD(_pageAnimator), FIELD(_pageText));

void PassportTabView::Init(IContext& context, PassportModalController& passport) {
    _context = &context;
    _passport = &passport;
    OnContextInitialized();
}

void PassportTabView::Show(int pageNumber) {
    _pageText->text = std::to_string(pageNumber);
    Owner().SetActive(true);
    OnShow();
}

void PassportTabView::Hide() {
    // Hiding a page that is already off does nothing, so OnHide runs only for one that was active.
    if (!Owner().Active()) return;
    OnHide();
    Owner().SetActive(false);
}

void PassportTabView::PlayFlip(const std::string& trigger) {
    _pageAnimator->SetTrigger(trigger);
    _pageAnimator->Evaluate();
}

}  // namespace Zelk
