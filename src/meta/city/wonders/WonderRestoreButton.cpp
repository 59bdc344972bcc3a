/*
 * Calls a given callback on a click and lights up by the wonder's state. The handler is added once
 * and reads the callback at each click, so a new Setup replaces it without piling up handlers.
 */
#include "meta/city/wonders/WonderRestoreButton.h"

namespace Zelk {

DESCRIBE(WonderRestoreButton, BASE(engine::Component), FIELD(_restoreButton), FIELD(_targetLevelReachedHolder));

void WonderRestoreButton::OnCreate() {
    _restoreButton->Clicked.Add(this, [this] {
        if (_buttonCallback) _buttonCallback();
    });
}

void WonderRestoreButton::Setup(const Wonder& wonder, base::Delegate<> buttonCallback) {
    _buttonCallback = std::move(buttonCallback);
    Refresh(wonder);
}

void WonderRestoreButton::Refresh(const Wonder& wonder) {
    _targetLevelReachedHolder->SetActive(wonder.CanBeRestored() || wonder.CanCollectStars());
}

}  // namespace Zelk
