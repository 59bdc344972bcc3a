/*
 * Drives buttons that scale in and out with a single tween, and a build button whose flags decide
 * what a tap does. Present and ShowBatchHammer set those flags and the mode, Fire passes triggers
 * to the animator, and OnPointerClick reads the flags to choose between an event and the click
 * handler. Present leaves the button locked, so it takes no tap before the lock is lifted.
 */
#include "ui/buttons/BuildButton.h"

namespace Zelk {

DESCRIBE(PoppingButton, BASE(engine::Component), FIELD(Scale), FIELD(_button), FIELD(_showDurationSeconds),
         FIELD(_hideDurationSeconds), FIELD(_showCurve), FIELD(_hideCurve));
DESCRIBE(TaskPlusButton, BASE(PoppingButton), FIELD(_sepiaView));
DESCRIBE(BuildButton, BASE(PoppingButton), FIELD(StarTarget), FIELD(_animator), FIELD(_amountTexts), FIELD(_titleTexts),
         FIELD(_buildSceneId), FIELD(_buildMomentId), FIELD(_buildMomentsId), FIELD(_lockStateObjects),
         FIELD(_unlockStateObjects), FIELD(_floatingTextHolder), FIELD(_highlightFx));

// The old tween has to go first, or two of them would pull at the same scale. The new one is
// returned by reference so that Show can attach its completion to it.
engine::Tween& PoppingButton::Pop(bool shown) {
    _buttonTween.Kill();
    _buttonTween = shown ? engine::Tween::Scale(Owner(), Scale, _showDurationSeconds).SetEase(_showCurve)
                         : engine::Tween::Scale(Owner(), 0, _hideDurationSeconds).SetEase(_hideCurve);
    return _buttonTween;
}

void TaskPlusButton::ReplaceOnClick(base::Delegate<> action) {
    _button->Clicked.Clear();
    _button->Clicked.Add(std::move(action));
}

void TaskPlusButton::ShowPlus(bool isEnabled) {
    Owner().SetActive(true);
    _sepiaView->SetEnabled(!isEnabled);
    Show();
}

void BuildButton::SetStarCost(int cost) {
    _starCost = cost;
    for (const auto& label : _amountTexts) label->text = std::to_string(cost);
}

void BuildButton::Fire(const std::string& trigger) {
    _animator->ResetParameters();
    _animator->SetTrigger(trigger);
}

// Both flags must be set for the plain trigger: "HammerIntro" becomes "HammerIntroInactive" when
// the task is affordable but not ready.
std::string BuildButton::Fitting(const std::string& trigger) const {
    return _isAffordable && _isTaskReady ? trigger : trigger + "Inactive";
}

void BuildButton::Present(const std::string& trigger, bool affordable, bool ready) {
    // A repeated call with the same flags does nothing while the button is shown, so it neither
    // restarts the intro nor locks the button again.
    if (!_isShown || affordable != _isAffordable || ready != _isTaskReady) {
        _isAffordable = affordable;
        _isTaskReady = ready;
        _isShown = true;
        _isInfoShown = false;
        _mode = Mode::Hammer;
        _button->interactable = false;
        _buttonTween.Kill();
        Owner().SetActive(true);
        Owner().SetLocalScale(Scale);
        _animator->SetEnabled(true);
        Fire(Fitting(trigger));
        _isLocked = true;
    }
}

void BuildButton::ShowInfo(const std::string& trigger) {
    // The trigger fires once, until Hide or a Present that changes something clears the flag.
    if (!std::exchange(_isInfoShown, true)) Fire(Fitting(trigger));
}

void BuildButton::ShowBatchHammer(bool active, BatchBuildMode mode) {
    for (const auto& object : _lockStateObjects) object->SetActive(!active);
    for (const auto& object : _unlockStateObjects) object->SetActive(active);
    if (_highlightFx) _highlightFx->SetActive(active);
    _button->interactable = false;
    // In Batch mode OnPointerClick drops taps silently while this is false, so each call here
    // makes the button answer again.
    _isAffordable = true;
    _mode = Mode::Batch;
    if (!_isShown) {
        Show();
        Owner().SetLocalScale({});
        Fire(active ? "Shine" : "Normal");
    }
    const std::string& title = mode == BatchBuildMode::Scene     ? _buildSceneId
                               : mode == BatchBuildMode::Moments ? _buildMomentsId
                                                                 : _buildMomentId;
    for (const auto& text : _titleTexts) {
        // An empty id leaves the text as it was.
        if (!title.empty()) text->SetTextId(title);
    }
}

void BuildButton::Show(base::Delegate<> onComplete) {
    Owner().SetActive(true);
    _animator->SetEnabled(false);
    _isShown = true;
    // Hide does not stop a pop that is still running, it only clears _isShown. The completion then
    // sees that, shrinks the button again and leaves onComplete uncalled.
    Pop(true).OnComplete(this, [this, onComplete] {
        if (!_isShown) return void(Pop(false));  // it was hidden on its way
        _animator->SetEnabled(true);
        onComplete();
    });
}

void BuildButton::Hide() {
    _animator->SetEnabled(false);
    _isShown = _isInfoShown = false;
    // A running tween is left alone: a growing one turns back at its end, and a shrinking one is
    // already on its way.
    if (!_buttonTween.IsActive()) Pop(false);
}

void BuildButton::ResetLock() {
    _isLocked = false;
    _isAffordable = true;
}

bool BuildButton::TakesTaps() const {
    return _isShown && !_isLocked && !_buttonTween.IsActive() && engine::CanvasGroup::Allows(Owner());
}

void BuildButton::OnPointerClick(const engine::Pointer&) {
    if (!TakesTaps()) return;
    // Stars are checked before readiness, so a hammer that lacks both raises
    // NotEnoughStarsClicked.
    if (!_isAffordable) return _mode == Mode::Hammer ? NotEnoughStarsClicked() : void();
    if (!_isTaskReady) return NotReadyTaskClicked(_floatingTextHolder.Get());
    // The flags change before the handler runs, so a handler that calls ResetLock has the last
    // word. A hammer is locked; a batch button stays unlocked, and its next taps end at the check
    // for stars.
    _isAffordable = false;
    _isLocked = _mode == Mode::Hammer;
    _hammerClickHandler();
}

}  // namespace Zelk
