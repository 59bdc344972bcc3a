// How a player without a team finds one.
#include "core/text/PlainLetters.h"
#include "server/Handlers.h"
#include "server/population/Cast.h"
#include "server/teams/Teams.h"

#include <algorithm>
#include <cmath>

namespace Zelk::server {

namespace {

constexpr size_t suggestedTeams = 12;
constexpr int mostTeamsOfPage = 50;

// Only those that anybody may join: that is what the game says of every team.
std::vector<BCTeamData> ListGroupsPage(Call& call, const BCGroupSearchInput& input) {
    const std::string wanted = ToPlainLetters(input.name);
    const int rows = std::clamp(input.rowsPerPage, 1, mostTeamsOfPage);
    int64_t toSkip = int64_t(rows) * (std::max(input.pageNumber, 1) - 1);
    std::vector<BCTeamData> page;
    for (const Team& team : Teams::All(call)) {
        if (!team.isPublic || ToPlainLetters(team.name).find(wanted) == std::string::npos) continue;
        if (toSkip-- > 0) continue;
        page.push_back(Teams::Describe(call, team));
        if (std::ssize(page) == rows) break;
    }
    return page;
}

// Teams in which real people play come first, then those who win about as many levels a day as the player. Whoever has
// long been away does not count, and a team of nobody else is none to join.
std::vector<BCTeamData> GetSuggestions(Call& call, const BCSuggestionsInput& input) {
    struct Candidate {
        bool isPlayed;
        double distance;
        const Team* team;
    };
    const Cast& cast = call.Kept<Cast>();
    const double ownPace = std::isfinite(input.levelWinsAvg) ? std::clamp(input.levelWinsAvg, 0.0f, 100.0f) : 0;
    const std::vector<Team> teams = Teams::All(call);
    std::vector<Candidate> candidates;
    for (const Team& team : teams) {
        if (!team.isPublic || team.IsFull() || Teams::IsBanned(call, team.id, call.Sender())) continue;
        double pace = 0;
        int here = 0;
        for (const TeamMember& member : team.members) {
            const auto madeUp = cast.Find(member.profileId);
            if (!madeUp && !member.plays) continue;
            pace += madeUp ? madeUp->pace : ownPace;
            here++;
        }
        if (here > 0) candidates.push_back({team.IsPlayed(), std::abs(pace / here - ownPace), &team});
    }
    std::ranges::stable_sort(candidates, {},
                             [](const Candidate& one) { return std::pair(!one.isPlayed, one.distance); });

    std::vector<BCTeamData> suggestions;
    for (size_t i = 0; i < std::min(candidates.size(), suggestedTeams); i++) {
        suggestions.push_back(Teams::Describe(call, *candidates[i].team));
    }
    return suggestions;
}

}  // namespace

SERVER_CALL(Backend::SearchGroupsByName, ListGroupsPage);
SERVER_CALL(Backend::BrowseGroups, GetSuggestions);

}  // namespace Zelk::server
