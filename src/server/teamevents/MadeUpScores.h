#pragma once

#include "protocol/backend/TeamEvents.h"
#include "server/population/Population.h"
#include "server/teamevents/TeamEpisode.h"
#include "server/teams/Teams.h"

namespace Zelk::server {

// What made-up players have gathered in an episode by now, or by its end. However large their team is, together they
// fall a little short of the last chest and of the best rival, so that the real player's wins decide.
class MadeUpScores {
public:
    MadeUpScores(Call& call, const TeamEpisode& episode) : _call(call), _episode(episode), _population(call) {}

    std::vector<std::pair<std::string, int>> OfMates(const Team& team) const;  // by profile id
    std::vector<BCTeamVsTeamData> OfRivals(const std::string& ownTeamId) const;

private:
    double WinsOfTeamADay() const;
    double PaceOfRealMembers(const std::string& teamId) const;
    int ScoreOf(MadeUpPlayer player, double winsADay, base::Moment from, int extraWins) const;

    Call& _call;
    const TeamEpisode& _episode;
    Population _population;
};

}  // namespace Zelk::server
