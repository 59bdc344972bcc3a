/*
 * Adds points up to the target and lets the bar count after them. The stored score changes at
 * once, while a tween feeds the values in between to Show. So IsCompleted can be true before the
 * check mark appears.
 */
#include "level/hud/ScoreGoalTextController.h"

#include "core/text/TextUtility.h"

#include <fmt/format.h>

namespace Zelk {

DESCRIBE(ScoreGoalTextController, BASE(engine::Component), FIELD(_progressBar), FIELD(_scoreText), FIELD(_checkmarkGo),
         FIELD(_glow));

void ScoreGoalTextController::Init(int targetScore) {
    _tweener.Kill();
    _targetScore = std::max(0, targetScore);
    _currentScore = 0;
    Owner().SetActive(_targetScore > 0);
    Highlight(false);
    Show(0);
}

bool ScoreGoalTextController::IncrementScore(int delta) {
    if (delta < 1 || IsCompleted()) return false;
    const int previous = _currentScore;
    // Points beyond the target are dropped: at 4900 of 5000, a delta of 300 adds 100.
    _currentScore += std::min(delta, _targetScore - _currentScore);
    _tweener.Kill();
    _tweener = engine::Tween::Value(this, previous, _currentScore, Duration, [this](int score) { Show(score); });
    return IsCompleted();
}

void ScoreGoalTextController::Show(int score) {
    const bool isThere = score >= _targetScore;
    // A target of 0 counts as reached, which also avoids dividing by it.
    _progressBar->SetProgress(isThere ? 1 : float(score) / float(_targetScore));
    _scoreText->text = isThere
                           ? ToCurrency(score)
                           : fmt::format("{}/<color=#FFCB7C>{}</color>", ToCurrency(score), ToCurrency(_targetScore));
    _checkmarkGo->SetActive(isThere);
}

}  // namespace Zelk
