#pragma once

#include "engine/motion/Animator.h"
#include "ui/modals/ModalsController.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class SceneCompletionModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<LocalizedText> SceneTitle, ButtonText;
    base::Ref<UIRewardComponent> Reward;
    base::Ref<engine::SceneObject> NextEpisodeHighlight;

    base::Async<> ShowNextEpisodeButton();

protected:
    void OnShow() override;

private:
    base::Ref<engine::SceneObject> _head;    // makes way for the counters, and for a last look at the scene
    base::Ref<engine::SceneObject> _button;  // with the reward above it
    base::Ref<engine::Animator> _buttonAnimator;
    float _showDurationSeconds = 0.4f;
    engine::Curve _showCurve{engine::Ease::OutBack};
};

// Cheers over the finished scene. Its one button comes when the photograph has been taken.
class SceneCompletionModalController : public BaseModalsController<SceneCompletionModalViewPresenter> {
public:
    void Setup(std::string sceneTextId, base::OrderedMap<std::string, int> reward);
    using ModalsController::Setup;
    void ShowNextEpisodeButton(bool hasNextEpisode);
    engine::SceneObject& RewardPlace() const { return View().Reward->Owner(); }

protected:
    void OnShow() override;

private:
    std::string _sceneTextId;
    base::OrderedMap<std::string, int> _reward;
};

}  // namespace Zelk
