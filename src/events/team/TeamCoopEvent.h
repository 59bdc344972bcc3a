#pragma once

#include "events/team/TeamEvent.h"

namespace Zelk {

// The team fills three chests with its score. Whoever has contributed when one is reached may open it.
class TeamCoopEvent : public TeamEvent {
public:
    using MilestoneStates = std::vector<PBGame::MilestoneState>;
    TeamCoopEvent(TeamEventManager& manager, Row row);

    bool ShouldBeAutoShown() const override { return Joined() && (HasMilestoneProgress() || Finished()); }
    const char* GetFinalizedText() const;  // its id; null unless it is finalized

    // How many are reached with that score, which is the index of the one that the team works towards.
    int GetMilestoneIndexForScore(int score) const;
    int GetMilestoneScore(int index) const;  // 0 before the first, and that of the last behind it
    bool HasMilestoneProgress() const;       // a chest has been reached since the last viewing
    MilestoneStates CurrentMilestoneStates() const { return State ? State->MilestoneStates : MilestoneStates(); }
    MilestoneStates PrevShownMilestoneStates() const {
        return State ? State->PrevShownMilestoneStates : MilestoneStates();
    }

    RewardDict GetMilestoneRewards(int index) const;  // whatever its state
    std::vector<int> GetReadyToCollectMilestones(int index = AllMilestones) const;
    bool HasMilestoneRewardsToCollect(int index = AllMilestones) const override {
        return !GetReadyToCollectMilestones(index).empty();
    }
    bool MarkMilestoneCollected(int index);  // false unless it was ready

protected:
    void LoseEpisode() override;
    void CreateNewTeamEventState() override;
    void ProcessNewData(const TeamCoopLeaderboardData& data) override;
    base::Async<BCTeamEventData> FetchTeamEvent(BrainCloudManager& backend) const override;
    base::Async<BCTeamEventData> SubmitTeamEventScore(BrainCloudManager& backend) const override;
};

}  // namespace Zelk
