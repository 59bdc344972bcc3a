#pragma once

#include "events/collect/GameEventWithMilestones.h"

namespace Zelk {

// The pieces of the picture that were there before the last score, and those that it has brought.
struct GameEventJigsawCoordState {
    std::vector<PBConfig::Point> PrevJigsawCoords, CurJigsawCoords;
};

// Collects labels on tiles, in ten equal milestones. Each uncovers a piece of a picture, and the whole picture pays the
// victory's reward.
class CompletionGameEvent : public GameEventWithMilestones {
public:
    static constexpr int MilestonesCountConst = 10;

    CompletionGameEvent(std::shared_ptr<const GameEventConfig> row, GameEventManager& manager);

    GameEventGameplayType GameplayType() const override { return GameEventGameplayType::Completion; }
    GameEventJigsawCoordState GetJigsawCoordState() const;
    GameEventNarrativeIds CurrentNarrativeIds() const override;
    bool WaitingToShowResult() const override;

    // From Accomplished to where its reward can be claimed.
    void MarkZereruvorevViewed();
    bool IsReadyToCollect() const override { return Status() == GameEventStatus::AccomplishedZereruvorevViewed; }
    RewardDict ClaimReward() override;
    RewardDict GetWinReward() const override { return _victoryReward; }
    bool IsReadyToRelease() const override;
    GameEventRewardLocParams GetCurrentRewardLocalizationParams() const override;
    std::string GetCurrentRewardFollowingNarrativeId() const override;
    GameEventCurrencyFlowData GetCurrencyFlowAnalyticsData() const override;
    std::string GetStartNotificationTitle() const override { return TextOf("GAME_EVENT_START_NOTIFICATION_TITLE"); }
    std::string GetStartNotificationMessage() const override;

private:
    void OnMilestonePassed() override;
    // Ten at the goal, whose entry in the table has the last piece.
    int MilestonesPassedAt(int score) const { return score / Milestones.front().Goal; }
    const PBConfig::MilestoneConfig& CurrentMilestoneConfig() const;

    RewardDict _victoryReward, _failureReward;
};

}  // namespace Zelk
