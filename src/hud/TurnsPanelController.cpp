/*
 * Shows the number of moves and animates it. Setup sets the number and decides between a steady
 * beat, a short punch and no motion, while AnimateNewMoves counts up over time. Each of them
 * writes through Show, which keeps _shown equal to the text.
 */
#include "hud/TurnsPanelController.h"

#include <algorithm>

namespace Zelk {

using engine::Tween;

DESCRIBE(TurnsPanelController, BASE(engine::Component), FIELD(_numberText), FIELD(_warning), FIELD(_animTurnsThreshold),
         FIELD(_setAnimateDuration));

void TurnsPanelController::Show(int moves) {
    _shown = moves;
    _numberText->text = std::to_string(moves);
}

void TurnsPanelController::Setup(int turnsNumber) {
    // A count still running would write over the new number on its next step.
    _counting.Kill();
    // Has to be compared before Show, which overwrites _shown.
    const bool isFewer = turnsNumber < _shown;
    Show(turnsNumber);
    StopAnimation();
    // With a threshold of 5 the number beats from 5 down to 1, but not at 0.
    const bool runsOut = turnsNumber >= 1 && turnsNumber <= _animTurnsThreshold;
    _warning->SetActive(runsOut);
    if (runsOut) {
        // The last one beats fastest.
        const float seconds = turnsNumber == 1 ? 0.28f : 0.5f;
        _beat = Tween::Scale(_numberText->Owner(), 1.18f, seconds)
                    .SetEase(engine::Ease::InOutSine)
                    .SetLoops(-1, Tween::Loop::Yoyo);
    } else if (isFewer) {
        Tween::PunchScale(_numberText->Owner(), {0.15f, 0.15f, 0}, 0.25f, 4, 0.4f);
    }
}

void TurnsPanelController::StopAnimation() {
    Tween::KillAll(_numberText->Owner());
    // A killed tween can leave the number at a size in between.
    _numberText->Owner().SetLocalScale({1, 1, 1});
    _warning->SetActive(false);
}

float TurnsPanelController::AnimateNewMoves(int toAdd, int currentMoves) {
    _counting.Kill();
    _counting = Tween::Value(this, currentMoves, currentMoves + toAdd, _setAnimateDuration, [this](int moves) {
        // Punches just when the whole number changes, not on each step of the tween.
        if (moves != _shown) Tween::PunchScale(_numberText->Owner(), {0.2f, 0.2f, 0}, 0.15f, 3, 0.4f);
        Show(moves);
    });
    return _setAnimateDuration;
}

void TurnsPanelController::ReduceTextNumber() { Show(std::max(0, _shown - 1)); }

}  // namespace Zelk
