/*
 * Declares a tile that knows its rank by uid alone. Its owner calls Setup on every refresh and
 * listens to Clicked, then asks the tile for the uid and for the place of the reward bubble.
 */
#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "meta/quests/Quest.h"
#include "ui/images/AsyncLoadableImage.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The tile of one rank: still to reach, the next to reach, ready to claim, or claimed.
class PassportRanksObjectiveView : public engine::Component {
public:
    DESCRIBED;
    base::Event<PassportRanksObjectiveView&> Clicked;

    // isNext matters only for a rank that is not yet claimed: it switches on the in-progress mark.
    void Setup(const Quest::Objective& objective, ObjectiveState state, bool isNext);
    void PlayClaim() { _animator->Play("Claim"); }
    const std::string& ObjectiveUid() const { return _objectiveUid; }
    engine::Vec3 RewardBubblePosition() const { return _image->Owner().Position(); }

protected:
    void OnCreate() override;

private:
    base::Ref<engine::SceneObject> _inProgressHolder, _readyToClaimHolder, _claimedHolder;
    base::Ref<UIRewardComponent> _reward;
    base::Ref<LocalizedText> _title, _description;
    base::Ref<engine::Button> _rankButton;
    base::Ref<AsyncLoadableImage> _image;
    base::Ref<engine::CanvasGroup> _greyed;
    base::Ref<engine::Animator> _animator;
    // Kept instead of a pointer to the objective, so the tile does not depend on how long the
    // quest's data lives.
    std::string _objectiveUid;
};

}  // namespace Zelk
