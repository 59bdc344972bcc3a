#pragma once

#include "events/team/TeamEvent.h"

namespace Zelk {

// The team's score is ranked against other teams. Each member who has scored gets the reward of the team's place.
class TeamVsTeamEvent : public TeamEvent {
public:
    TeamVsTeamEvent(TeamEventManager& manager, Row row);

    RewardDict GetTeamVsTeamReward() const override;
    RewardDict GetTeamRewardBasedOnRankIndex(int rankIndex) const override;

protected:
    void Launch() override;
    void LoseEpisode() override { Release(); }
    base::Async<BCTeamEventData> FetchTeamEvent(BrainCloudManager& backend) const override;
    base::Async<BCTeamEventData> SubmitTeamEventScore(BrainCloudManager& backend) const override;

private:
    base::Async<> LaunchIfActive();

    base::Async<> _launching;
};

}  // namespace Zelk
