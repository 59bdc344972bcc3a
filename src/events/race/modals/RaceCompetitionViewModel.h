#pragma once

#include "core/context/IContext.h"

#include <string>
#include <vector>

namespace Zelk {

class RaceEvent;

// One runner, with the score that the player saw last and the one to which it moves.
struct PlayerRowViewData {
    std::string Uid, Name, Avatar, Country;
    int CurrentScore = 0, LastScore = 0;
    double CurrentScoreTimestamp = 0;
    bool IsOwn = false, IsTeamMate = false;

    bool IsAheadOf(const PlayerRowViewData& other) const;
};

// How a race stands.
struct RaceCompetitionViewModel {
    static inline bool OpponentsDebug = false;  // the testers' switch; no window reads it

    std::string RaceEventUid, StageCurrency;
    int ScoreGoal = 1, PrizeCount = 0;
    bool IsTimeUp = false;                       // now nobody reaches the goal any more
    std::vector<PlayerRowViewData> PlayersList;  // the first place first
    bool FlagActive = false;                     // there is still a prize to be had

    bool HasPrizeFor(int index) const {
        return index < PrizeCount && (!IsTimeUp || PlayersList[size_t(index)].CurrentScore >= ScoreGoal);
    }
    static RaceCompetitionViewModel Create(const IContext& context, const RaceEvent& race);
    // Lets everybody start where `shown` has left them. False if nothing has changed since.
    bool ContinueFrom(const RaceCompetitionViewModel& shown);
};

}  // namespace Zelk
