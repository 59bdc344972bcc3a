#pragma once

#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// The points that a level asks for: a bar with "1200/5000" on it, and a check mark once they are there.
class ScoreGoalTextController : public engine::Component {
public:
    DESCRIBED;
    static constexpr float Duration = 1;  // of counting up, in seconds

    // A level without a target shows nothing, and has reached it.
    void Init(int targetScore);
    // True if these very points reach the target.
    bool IncrementScore(int delta);
    void Highlight(bool on) { _glow->SetActive(on); }

    int CurrentScore() const { return _currentScore; }
    bool IsCompleted() const { return _currentScore >= _targetScore; }

private:
    void Show(int score);

    base::Ref<ProgressBar> _progressBar;
    base::Ref<engine::Label> _scoreText;
    base::Ref<engine::SceneObject> _checkmarkGo, _glow;
    int _targetScore = 0, _currentScore = 0;
    engine::Tween _tweener;
};

}  // namespace Zelk
