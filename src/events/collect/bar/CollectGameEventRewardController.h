#pragma once

#include "base/Async.h"
#include "engine/ui/Button.h"
#include "events/collect/bar/MilestoneRewardView.h"
#include "player/wallet/Transaction.h"

namespace Zelk {

// The reward at the end of the event's bar, and the steps by which it is shown to be collected. It is paid already.
class CollectGameEventRewardController : public engine::Component {
public:
    DESCRIBED;

    void Init(IContext& context);
    void Refresh(const GameEventMilestone& milestone);  // at rest, whatever was under way
    void HideReward() { _reward->Owner().SetActive(false); }
    void Hurry() { _isHurried = true; }

    // --- Each reward is showcased ---
    base::Async<> AnimateReachedSingleGoalShowcase();  // it flies to the middle, over a shade, and waits for a tap
    base::Async<> GiveReward(Transaction payment);     // on to its counter
    // In the reward window: a gift box, or cards.
    base::Async<> OpenGiftBox(Transaction payment, bool isHurried);

    // --- Or all rewards puff out beside the bar ---
    void ResetRewardPoints() { _occupiedCloudPointsNumber = 0; }
    base::Async<> MoveRewardToCloud(RewardDict reward, bool useCloudRewardAsInstance);

    // It appears in the middle and flies to its place, or else at once in its place.
    base::Async<> ShowcaseNextGoal(GameEventMilestone next, bool skipNextGoalTween);

private:
    void FadeScrim(bool shown);
    void LetCollect(bool isOpen);  // by a tap, or the back key
    base::Async<> UnlessHurried(float seconds);

    base::Ref<MilestoneRewardView> _reward, _cloudRewardTemplate;
    base::Ref<engine::SceneObject> _home, _stage, _showcasePoint, _showcaseDecoration;
    base::Ref<engine::Button> _collectRewardButton;  // the shade
    std::vector<base::Ref<engine::SceneObject>> _cloudPoints;
    float _delayBeforeStartImpact = 0.75f, _reachedGoalFlyDuration = 1, _maxTimeToTap = 5;
    float _delayBeforeStartGiftBoxFly = 0.75f, _nextGalFlyDuration = 1, _showcaseScale = 3;
    float _cloudRewardFlyDuration = 0.3f, _cloudRewardDelay = 0.15f, _cloudRewardLifetime = 3;

    base::Ref<IContext> _context;
    size_t _occupiedCloudPointsNumber = 0;
    bool _isHurried = false;
};

}  // namespace Zelk
