// The boards of all time: players by the trophies of their profiles, teams by those of their members.
#include <algorithm>
#include <unordered_set>

#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/leaderboards/Ranking.h"
#include "server/population/Population.h"
#include "server/teams/Teams.h"

namespace Zelk::server {
namespace {

// Answers the request for leaderboards by building only the boards whose ids are asked for.
// RankPlayers makes one ranking of the world that is first sent as it is and then cut down to the
// sender's country; RankTeams is likewise run once, and TeamsBoard works on a copy for each board.
// The weekly board is left to WeeklyBoard. Whatever the board, IsRowSent decides which rows go
// out, and a row's rank is its place in the full ranking, not among the rows sent.
constexpr size_t topRows = 100, neighbourRows = 25;
// Among all made-up players of the world, a real one would read "99+" until the last levels.
constexpr size_t oneRankedIn = 10;

// The neighbour test adds to index instead of subtracting from ownIndex, because size_t would wrap
// below zero for anyone among the first 25. For ownIndex 200 the rows 0 to 99 and 175 to 225 are
// sent; for 110 the two ranges join into 0 to 135.
bool IsRowSent(size_t index, size_t ownIndex) {
    return index < topRows || (index + neighbourRows >= ownIndex && index <= ownIndex + neighbourRows);
}

// All who stand on the boards of a player from that country. Its own rivals stand among the whole world, too.
std::vector<Person> RankPlayers(Call& call, const std::string& country) {
    const Population population(call);
    // The views point into the ids held by population, which must therefore outlive this set.
    std::unordered_set<std::string_view> resting;
    for (size_t i = 0; i < population.Players().size(); i++) {
        // The made-up players at 0, 10, 20 and so on stay ranked, so the same ones are chosen as
        // long as their order stays the same.
        if (i % oneRankedIn != 0) resting.insert(population.Players()[i].profileId);
    }
    std::vector<Person> ranking = population.Best(INT_MAX, "");
    std::erase_if(ranking, [&](const Person& person) { return resting.contains(person.profileId); });
    // The locals are added after the thinning, so none of them is dropped by it. They come at the
    // end of the list, which is why the sort has to follow; being stable, it leaves them behind
    // others with equal trophies.
    for (const MadeUpPlayer& local : call.Kept<Cast>().LocalsOf(country)) ranking.push_back(population.PersonOf(local));
    std::ranges::stable_sort(ranking, std::greater(), &Person::trophies);
    return ranking;
}

BCPlayerLeaderboardData PlayersBoard(Call& call, const std::vector<Person>& ranking) {
    return BoardOf(call, ranking, [&](size_t index) { return ranking[index].trophies; });
}

std::vector<BCGroupLeaderboardEntry> RankTeams(Call& call) {
    std::vector<BCGroupLeaderboardEntry> teams;
    for (const Team& team : Teams::All(call)) {
        // The sum is kept in 64 bits and capped only when it is put into the int of the entry, so
        // a large team cannot overflow. The rank stays 0 until TeamsBoard knows which teams are on
        // its board.
        int64_t score = 0;
        for (const Person& member : Teams::MembersOf(call, team)) score += member.trophies;
        teams.push_back({team.id, 0, team.name, int(std::min<int64_t>(score, INT_MAX)), team.summary});
    }
    std::ranges::stable_sort(teams, std::greater(), &BCGroupLeaderboardEntry::Score);
    return teams;
}

// The sender's team also stands on the board of their country if it is from another.
BCGroupLeaderboardData TeamsBoard(Call& call, std::vector<BCGroupLeaderboardEntry> teams, const std::string& country) {
    const std::string ownId = Teams::IdOf(call, call.Sender());
    // An empty country keeps every team. The teams were sorted by RankTeams and erasing keeps
    // their order, so no new sort is needed.
    std::erase_if(teams, [&](const BCGroupLeaderboardEntry& team) {
        return !country.empty() && team.GroupSummaryData->Country != country && team.GroupId != ownId;
    });
    const auto own = std::ranges::find(teams, ownId, &BCGroupLeaderboardEntry::GroupId);
    BCGroupLeaderboardData board;
    for (size_t i = 0; i < teams.size(); i++) {
        // Ranks are given after the filter, so the board of a country counts from 1 too, and
        // before the choice of rows, so 100 may be followed by 176.
        teams[i].Rank = int(i) + 1;
        // Without a team on the board the own index is taken as 0, whose neighbours lie within the
        // first hundred anyway.
        if (IsRowSent(i, own == teams.end() ? 0 : size_t(own - teams.begin()))) board.Leaderboard.push_back(teams[i]);
    }
    return board;
}

BCLeaderboardsData GetLeaderboardsScore(Call& call, const GetLeaderboardsInput& input) {
    const std::string country = Accounts::Find(call, call.Sender()).value().country;
    const auto asksFor = [](const std::vector<std::string>& ids, std::string_view id) {
        return std::ranges::find(ids, id) != ids.end();
    };
    BCLeaderboardsData boards;
    auto& players = boards.PlayerLeaderboards;
    if (asksFor(input.playerLeaderboardIds, "PlayersWeekly")) players["PlayersWeekly"] = WeeklyBoard(call, input);
    const bool asksForWorld = asksFor(input.playerLeaderboardIds, "PlayersWorld");
    const bool asksForCountry = asksFor(input.playerLeaderboardIds, "PlayersCountry");
    if (asksForWorld || asksForCountry) {
        std::vector<Person> ranking = RankPlayers(call, country);
        if (asksForWorld) players["PlayersWorld"] = PlayersBoard(call, ranking);
        // This cuts the shared ranking in place, so the board of the world has to be made before
        // it.
        std::erase_if(ranking, [&](const Person& person) { return person.country != country; });
        if (asksForCountry) players["PlayersCountry"] = PlayersBoard(call, ranking);
    }
    // Ranking the teams means going through the members of each one, so it is skipped if no team
    // board is wanted.
    if (input.groupLeaderboardIds.empty()) return boards;

    const auto teams = RankTeams(call);
    auto& groups = boards.GroupLeaderboards;
    if (asksFor(input.groupLeaderboardIds, "TeamsWorld")) groups["TeamsWorld"] = TeamsBoard(call, teams, "");
    if (asksFor(input.groupLeaderboardIds, "TeamsCountry")) groups["TeamsCountry"] = TeamsBoard(call, teams, country);
    return boards;
}

}  // namespace

SERVER_CALL(Backend::GetLeaderboards, GetLeaderboardsScore);

BCPlayerLeaderboardData BoardOf(Call& call, const std::vector<Person>& ranking,
                                const std::function<int(size_t)>& scoreOf) {
    // If the sender is not in the ranking, this is its size, and the last 25 rows are sent as his
    // neighbours: of 1000 people, those at 0 to 99 and 975 to 999. A caller who wants the sender's
    // own row must put him in.
    const size_t own = size_t(std::ranges::find(ranking, call.Sender(), &Person::profileId) - ranking.begin());
    BCPlayerLeaderboardData board;
    for (size_t i = 0; i < ranking.size(); i++) {
        const Person& person = ranking[i];
        // scoreOf gets the index in the full ranking, not the row's place among those sent.
        if (IsRowSent(i, own))
            board.Leaderboard.push_back(
                {person.profileId, int(i) + 1, person.name, scoreOf(i), person.picture, person.Summary()});
    }
    return board;
}

}  // namespace Zelk::server
