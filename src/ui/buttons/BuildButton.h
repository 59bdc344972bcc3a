#pragma once

#include "base/Enum.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/TapGate.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A button that grows out of nothing, and shrinks back to it.
class PoppingButton : public engine::Component {
public:
    DESCRIBED;
    engine::Vec3 Scale{1, 1, 1};  // its full size

protected:
    engine::Tween& Pop(bool shown);

    base::Ref<engine::Button> _button;
    engine::Tween _buttonTween;

private:
    float _showDurationSeconds = 0.35f, _hideDurationSeconds = 0.18f;
    engine::Curve _showCurve{engine::Ease::OutBack}, _hideCurve{engine::Ease::InQuad};
};

// The plus where something can be added to a scene.
class TaskPlusButton : public PoppingButton {
public:
    DESCRIBED;
    void ReplaceOnClick(base::Delegate<> action);
    void ShowPlus(bool isEnabled);
    void Show() { Pop(true); }
    void Hide() { Pop(false); }

private:
    base::Ref<engine::Graphic> _sepiaView;  // over it while the task cannot be done
};

ENUM(BatchBuildMode, Moment, Moments, Scene);

// Spends stars on a scene: builds one thing, takes a photo, or builds several things in a row. It answers a tap once,
// and then not again before its owner lets it.
class BuildButton : public PoppingButton, public engine::ClickHandler, public engine::TapGate {
public:
    DESCRIBED;
    base::Ref<engine::SceneObject> StarTarget;  // where the stars land
    base::Event<> NotEnoughStarsClicked;
    base::Event<engine::SceneObject*> NotReadyTaskClicked;  // with the place for a hint

    int StarCost() const { return _starCost; }
    void SetStarCost(int cost);
    void OnHammerClick(base::Delegate<> handler) { _hammerClickHandler = std::move(handler); }

    // Both leave it locked.
    void ShowHammer(bool affordable, bool ready) { Present("HammerIntro", affordable, ready); }
    void ShowCamera(bool affordable, bool ready) { Present("CameraIntro", affordable, ready); }
    // Once after each of these.
    void ShowHammerInfo() { ShowInfo("HammerIntroInfo"); }
    void ShowCameraInfo() { ShowInfo("CameraIntroInfo"); }
    void ShowBatchHammer(bool active, BatchBuildMode mode);
    void Show(base::Delegate<> onComplete = nullptr);
    void Hide();
    void FinishConstruction() { Hide(); }

    void AnimateHammerInteraction() { Fire(_mode == Mode::Hammer ? "HammerTap" : "Pressed"); }
    void AnimateCameraInteraction() { Fire("CameraTap"); }
    void AnimateBatchImpact() { Fire("Impact"); }

    void ResetLock();
    void SetClickLockState(bool locked) { _isLocked = locked; }
    void InvokeClick() { _button->Clicked.Guarded(); }

    void OnPointerClick(const engine::Pointer&) override;
    bool TakesTaps() const override;

protected:
    void OnCreate() override { Scale = Owner().LocalScale(); }

private:
    enum class Mode { Hammer, Batch };
    void Present(const std::string& trigger, bool affordable, bool ready);
    void ShowInfo(const std::string& trigger);
    void Fire(const std::string& trigger);
    std::string Fitting(const std::string& trigger) const;

    base::Ref<engine::Animator> _animator;
    std::vector<base::Ref<engine::Label>> _amountTexts;
    std::vector<base::Ref<LocalizedText>> _titleTexts;
    std::string _buildSceneId, _buildMomentId, _buildMomentsId;
    std::vector<base::Ref<engine::SceneObject>> _lockStateObjects, _unlockStateObjects;
    base::Ref<engine::SceneObject> _floatingTextHolder, _highlightFx;

    Mode _mode = Mode::Hammer;
    bool _isShown = false, _isInfoShown = false, _isAffordable = false, _isTaskReady = true, _isLocked = false;
    int _starCost = 0;
    base::Delegate<> _hammerClickHandler;
};

}  // namespace Zelk
