// How a player without a team finds one.
#include "base/Utf8.h"
#include "server/Handlers.h"
#include "server/population/Cast.h"
#include "server/teams/Teams.h"

#include <algorithm>
#include <cmath>

namespace Zelk::server {

namespace {

constexpr size_t suggestedTeams = 12;
constexpr int mostTeamsOfPage = 50;

// Of the Latin, Greek and Cyrillic letters that have a plain small form.
std::u32string InSmallLetters(std::string_view text) {
    std::u32string letters = base::FromUtf8(text);
    for (char32_t& letter : letters) {
        const bool isCapital = (letter >= U'A' && letter <= U'Z') ||
                               (letter >= U'À' && letter <= U'Þ' && letter != U'×') ||
                               (letter >= U'Α' && letter <= U'Ω') || (letter >= U'А' && letter <= U'Я');
        if (isCapital) letter += U'a' - U'A';
    }
    return letters;
}

// Only those that anybody may join: that is what the game says of every team.
std::vector<BCTeamData> ListGroupsPage(Call& call, const BCGroupSearchInput& input) {
    const std::u32string wanted = InSmallLetters(input.name);
    const int rows = std::clamp(input.rowsPerPage, 1, mostTeamsOfPage);
    int64_t toSkip = int64_t(rows) * (std::max(input.pageNumber, 1) - 1);
    std::vector<BCTeamData> page;
    for (const Team& team : Teams::All(call)) {
        if (!team.isPublic || InSmallLetters(team.name).find(wanted) == std::u32string::npos) continue;
        if (toSkip-- > 0) continue;
        page.push_back(Teams::Describe(call, team));
        if (std::ssize(page) == rows) break;
    }
    return page;
}

// Teams with real people in them come first, then those who win about as many levels a day as the player.
std::vector<BCTeamData> GetSuggestions(Call& call, const BCSuggestionsInput& input) {
    struct Candidate {
        bool isAllMadeUp;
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
        size_t madeUp = 0;
        for (const TeamMember& member : team.members) {
            const auto player = cast.Find(member.profileId);
            madeUp += player.has_value();
            pace += player ? player->pace : ownPace;
        }
        candidates.push_back(
            {madeUp == team.members.size(), std::abs(pace / double(team.members.size()) - ownPace), &team});
    }
    std::ranges::stable_sort(candidates, {},
                             [](const Candidate& one) { return std::pair(one.isAllMadeUp, one.distance); });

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
