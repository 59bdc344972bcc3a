/*
 * Offers a skip button that can be blocked with a reason. Blocking leaves the button where it is,
 * and a tap then shows the reason instead of raising Skipped. Nothing here lifts a block.
 */
#include "level/hud/LevelSkipper.h"

namespace Zelk {

DESCRIBE(LevelSkipper, BASE(engine::Component), FIELD(_showSkipButton), FIELD(_skipTitle));

void LevelSkipper::OnCreate() { _showSkipButton->Clicked.Add(this, &LevelSkipper::OnTap); }

void LevelSkipper::ShowSkipText(const std::string& text) {
    _skipTitle->text = _blockedBecause.empty() ? text : "";
    _showSkipButton->Owner().SetActive(true);
}

void LevelSkipper::ForbidToSkip() { _showSkipButton->Owner().SetActive(false); }

void LevelSkipper::BlockSkipping(const std::string& reason) {
    // The first reason stays.
    if (!_blockedBecause.empty()) return;
    _blockedBecause = reason;
    _skipTitle->text.clear();
}

void LevelSkipper::OnTap() {
    if (!_blockedBecause.empty()) {
        _skipTitle->text = _blockedBecause;
        return;
    }
    // Hidden before the event, so that a listener that shows the button again is not undone.
    ForbidToSkip();
    Skipped();
}

}  // namespace Zelk
