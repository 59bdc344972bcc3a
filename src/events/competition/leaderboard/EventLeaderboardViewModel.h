#pragma once

#include "events/competition/CompetitionArt.h"
#include "events/competition/EventLeaderboardItems.h"

namespace Zelk {

class CompetitionGameEvent;

// A competition as a leaderboard shows it, at one moment. It is a copy, so the list may move its rows about.
struct EventLeaderboardViewModel {
    static EventLeaderboardViewModel CreateViewModel(const IContext& context, const CompetitionGameEvent& event);

    std::string EventUid, EventName, EventDescription;
    CompetitionArt Art;
    Zelk::League League = Zelk::League::Silver;
    std::function<double()> TimeLeftGetter;
    bool IsEnded = false, IsWon = false, SubmitsByItself = false;
    bool AmIinPromotionZone = false, AmIinDemotionZone = false;
    int ScoreToSubmit = 0, SubmittedScore = 0, OwnPlace = 0;
    int PrizeCount = 0;       // places with a prize in this league
    int LastScoreShown = -1;  // where the own row starts to climb
    RewardDict OwnReward;
    std::optional<EventLeaderboardItems> Items;  // none while they load; after the end only the final ones
};

}  // namespace Zelk
