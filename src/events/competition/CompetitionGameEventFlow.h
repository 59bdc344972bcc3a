#pragma once

#include "events/competition/modals/LeagueChange.h"
#include "events/core/flows/GameEventFlow.h"

namespace Zelk {

class CompetitionGameEvent;

// Which window a competition opens: the qualification, its reward, the leaderboard, and after the end the prize and the
// league change. Kinds with a map of their own derive from it.
class CompetitionGameEventFlow : public GameEventFlow {
public:
    // Null if that event is gone, or is no competition.
    static CompetitionGameEventFlow* Of(const IContext& context, const std::string& eventUid);

    base::Async<> AutoShow(std::string eventUid) override;
    base::Async<> Show(std::string eventUid, ShowMode) override { return AutoShow(std::move(eventUid)); }
    bool TakeOverAfterClaim(const std::string& eventUid) override;
    base::Async<> FinishWonClaim(std::string eventUid) override;

    // Closing the final standings claims the prize.
    base::Async<> ShowLeaderboardModal(std::string eventUid, ShowMode showMode) override;
    base::Async<> ShowQualificationModal(std::string eventUid, ShowMode showMode);
    base::Async<bool> ShowInformationModal(std::string eventUid);  // true if the player has gone on to play

    // The button of the info window: to the event's own map, or without one to the next level.
    virtual void GoToHomeScreen(const CompetitionGameEvent& event, std::string source);  // as analytics calls the way

protected:
    virtual ModalsType LeaderboardModalType() const { return ModalsType::EventLeaderboard; }

private:
    // What is left to show of a claim, noted before it: by then the event may have been released.
    struct Aftermath {
        LeagueChange leagueChange;
        std::string physicalPrize;
    };
    base::Async<> ClaimEndReward(std::string eventUid);
    base::Async<> ShowAftermath(std::string eventUid);

    base::OrderedMap<std::string, Aftermath> _aftermaths;
};

}  // namespace Zelk
