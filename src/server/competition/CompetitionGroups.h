#pragma once

#include "server/competition/CompetitionCalendar.h"

namespace Zelk::server {

// Those who compete with each other in one league and period: a few real players, and made-up rivals who follow from
// these fields alone.
struct CompetitionGroup {
    std::string id, league;
    Occurrence period;
    base::Moment opened;
    int trophies = 0;  // of its first member; the rivals are about as far,
    double pace = 0;   // and some of them play about as much
};

namespace CompetitionGroups {

std::optional<CompetitionGroup> OfSender(Call& call, const Competition& competition, const Occurrence& period);
// The sender's group of that period; one who has none joins one of that league.
CompetitionGroup Join(Call& call, const Competition& competition, const Occurrence& period, const std::string& league);
// One without real players, which is not stored.
CompetitionGroup Invent(Call& call, const Competition& competition, const Occurrence& period,
                        const std::string& league);

// Scores only rise, so a request may come twice or late: after the period's end, until somebody has seen how it ended.
void Submit(Call& call, const CompetitionGroup& group, int score);
// The best first; of equal scores, the one that was reached first. They stand still from the period's end on.
std::vector<BCLeaderboardUserData> Standings(Call& call, const Competition& competition, const CompetitionGroup& group);

}  // namespace CompetitionGroups

}  // namespace Zelk::server
