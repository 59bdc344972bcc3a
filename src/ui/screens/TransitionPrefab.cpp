/*
 * Moves one curtain between hidden, closing, closed and opening. Show and Hide only start a
 * motion; OnShown and OnHidden complete it, or are called directly where there is no animator.
 */
#include "ui/screens/TransitionPrefab.h"

namespace Zelk {

using engine::Animator;

DESCRIBE(TransitionPrefab, BASE(engine::Component), METHOD(OnShown), METHOD(OnHidden));

void TransitionPrefab::Show() {
    // A curtain that is still closed is reset first, or IsShown would be true before the new
    // motion has covered anything.
    if (_isShown) Hide(true);
    Owner().SetActive(true);
    auto* animator = GetComponent<Animator>();
    if (!animator) return OnShown();
    animator->SetTrigger("Intro");
    animator->Expect("OnShown");
    animator->Evaluate();
}

void TransitionPrefab::Hide(bool immediately) {
    auto* animator = GetComponent<Animator>();
    if (immediately || !animator || !Owner().IsActive()) return OnHidden();
    animator->SetTrigger("Outro");
    animator->Expect("OnHidden");
}

void TransitionPrefab::OnHidden() {
    _isShown = false;
    Owner().SetActive(false);
}

}  // namespace Zelk
