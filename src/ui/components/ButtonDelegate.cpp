/*
 * Subscribes to its own button while enabled, and on a tap runs the handlers of the other button
 * directly. With _ignoreInteractability cleared, it does so only while that button is
 * interactable.
 */
#include "ui/components/ButtonDelegate.h"

namespace Zelk {

DESCRIBE(ButtonDelegate, BASE(engine::Component), FIELD(_ownButton), FIELD(_delegateButton),
         FIELD(_ignoreInteractability));

void ButtonDelegate::OnEnable() {
    if (!_ownButton) _ownButton = GetComponent<engine::Button>();
    _ownButton->Clicked.Add(this, &ButtonDelegate::OnTap);
}

void ButtonDelegate::OnDisable() {
    if (_ownButton) _ownButton->Clicked.Remove(this, &ButtonDelegate::OnTap);
}

void ButtonDelegate::OnTap() {
    if (!_delegateButton || !(_ignoreInteractability || _delegateButton->interactable)) return;
    // Not its Click, which one that is switched off would refuse.
    const auto calls = _delegateButton->onClick;
    // Both lists are run from copies, since a handler may change them or destroy the button.
    base::Event<>(_delegateButton->Clicked).Guarded();
    for (const auto& call : calls) call();
}

}  // namespace Zelk
