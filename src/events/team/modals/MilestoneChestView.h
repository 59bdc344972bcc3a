#pragma once

#include "core/formats/RewardsUtility.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Skeleton.h"
#include "player/schema/GameEventRecords.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// One of the chests beside the bar. Its animator has the states of its sign: a check mark, or a glow that calls.
class MilestoneChestView : public engine::Component {
public:
    DESCRIBED;
    base::Event<> Tapped;

    void Refresh(int score, bool showsScore, bool interactable);
    void SetStateInstantly(PBGame::MilestoneState state);
    void AnimateToState(PBGame::MilestoneState state);  // nothing if it is in that state
    PBGame::MilestoneState State() const { return _currentState; }

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Animator> _chestAnimator;
    base::Ref<engine::Skeleton> _skeleton;
    base::Ref<engine::Label> _milestoneScoreText;
    base::Ref<engine::Button> _button;
    PBGame::MilestoneState _currentState = PBGame::MilestoneState::ToBeReached;
};

// What a chest says when it is tapped and cannot be opened. A second tap closes it.
class MilestoneSpeechBubbleView : public engine::Component {
public:
    DESCRIBED;

    void SetRewardAndText(const RewardDict& rewards, const std::string& textId, int number,
                          const engine::SceneObject& chest);
    void SetTextOnly(const std::string& textId, const engine::SceneObject& chest);
    void HideAll();

private:
    base::Ref<GenericSpeechBubble> _speechBubbleForText, _speechBubbleForReward;
    base::Ref<UIRewardComponent> _rewardComponent;
    float _rewardFromTip = 150;
};

}  // namespace Zelk
