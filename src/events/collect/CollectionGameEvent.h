#pragma once

#include "events/collect/GameEventWithMilestones.h"

namespace Zelk {

// Collects one thing after the other: so many red tiles, then so many bombs. Its milestones are all that it pays.
class CollectionGameEvent : public GameEventWithMilestones {
public:
    CollectionGameEvent(std::shared_ptr<const GameEventConfig> row, GameEventManager& manager);

    GameEventGameplayType GameplayType() const override { return GameEventGameplayType::Collection; }
    bool HasNoResources() const override { return true; }
    MilestoneTarget GetCurrentMilestoneTarget() const { return CurrentMilestone().GetMilestoneTarget(); }
    int GetGoalToNextMilestone() const override;  // one less than is missing
    std::string GetScoreIconSpriteNameForCurrentMilestone() const override;
    std::string GetFlyingScoreSpriteName() const override;

    bool IsReadyToRelease() const override;
    RewardDict ClaimReward() override;
    bool IsReadyToCollect() const override { return false; }
    bool WaitingToShowResult() const override { return false; }
    GameEventRewardLocParams GetCurrentRewardLocalizationParams() const override { return {}; }
    std::string GetCurrentRewardFollowingNarrativeId() const override { return {}; }
    std::string GetStartNotificationTitle() const override;
    std::string GetStartNotificationMessage() const override;

private:
    std::string AnalyticsFamilyOf(const GameEventMilestone& milestone) const override;
    void OnAccomplished() override { ClaimReward(); }
};

}  // namespace Zelk
