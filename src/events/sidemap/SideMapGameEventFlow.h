#pragma once

#include "events/competition/CompetitionGameEventFlow.h"

namespace Zelk {

// The windows of all five kinds: the introduction, the way to the map, the leaderboard and the end.
class SideMapGameEventFlow : public CompetitionGameEventFlow {
public:
    // Null if that event is gone, or has no map.
    static SideMapGameEventFlow* Of(const IContext& context, const std::string& eventUid);

    base::Async<> AutoShow(std::string eventUid) override;
    void EnterMap(const std::string& eventUid) override;
    void GoToHomeScreen(const CompetitionGameEvent& event, std::string source) override;
    // Without a score there is no group yet, and the rules are shown instead.
    base::Async<> ShowLeaderboardModal(std::string eventUid, ShowMode showMode) override;

    base::Async<> ShowIntroModal(std::string eventUid);
    base::Async<> ShowInfoModal(std::string eventUid);
    base::Async<> ShowCompletionModal(std::string eventUid);  // the period is over; closing it pays

protected:
    ModalsType LeaderboardModalType() const override { return ModalsType::SideMapLeaderboard; }

private:
    base::Async<> OpenMap(std::string eventUid, std::string source);
};

}  // namespace Zelk
