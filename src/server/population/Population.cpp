/*
 * Joins the made-up players with the real accounts: it gives them trophies, places them on
 * leaderboards and picks rivals among them. What a player has reached is computed from the wins
 * that Habits counts since the founding time, which the first sign-in stores. TrophiesAt turns
 * those wins into a position in the ordered levels, and PersonOf builds from it the same Person
 * that real accounts have, so Best can sort both together. Rivals chooses opponents and Contenders
 * then sets their paces.
 */
#include "server/population/Population.h"

#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Pace.h"
#include "server/tables/GameTables.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk::server {

SERVER_TABLES("population", "CREATE TABLE population (founded_at INTEGER NOT NULL)");
COUNTS_AS_NOW(population, founded_at);

namespace {

constexpr int fewestCoins = 200, mostCoins = 4000;
constexpr int winsPerHelp = 3;
// In a contest, so many play about as much as the real player, within these bounds; the others at most so much of it.
constexpr size_t equals = 3;
constexpr float leastOfEquals = 0.6f, mostOfEquals = 1.46f, mostOfOthers = 0.6f;

void FoundPopulation(Call& call, const std::string&) {
    // The condition makes this write one row ever; later sign-ins change nothing. Moving the time
    // would change everyone's trophies.
    call.db.Run("INSERT INTO population (founded_at) SELECT ? WHERE NOT EXISTS (SELECT * FROM population)",
                call.Milliseconds());
}

template <class Table, class Order>
std::vector<std::string> UidsInOrder(const ConfigDict<Table>& rows, Order Table::* order) {
    // Sorts pointers into `rows` and copies only the uids. Rows with equal order keep the order of
    // the dictionary.
    std::vector<const Table*> sorted;
    for (const auto& [uid, row] : rows) sorted.push_back(row.get());
    std::ranges::stable_sort(sorted, {}, order);
    std::vector<std::string> uids;
    for (const Table* row : sorted) uids.push_back(row->Uid);
    return uids;
}

std::string ListBest(Call& call, const Words& words) {
    std::string list;
    for (const Person& person : Population(call).Best(100, words.empty() ? "" : words[0])) {
        list += fmt::format("{:16}  {}  {:4} trophies  {}\n", person.profileId, person.country, person.trophies,
                            person.name);
    }
    return list;
}

}  // namespace

SERVER_HOOK(SignedIn, FoundPopulation);
OPERATOR_COMMAND("best", "[COUNTRY]", "lists the hundred with most trophies, real and made up", ListBest);

Population::Population(Call& call) : _call(call), _cast(call.Kept<Cast>()) {
    const auto founded = call.db.First("SELECT founded_at FROM population");
    // Before anyone has signed in there is no row, and counting from now gives everybody zero
    // wins.
    _founded = founded ? base::Moment(std::chrono::milliseconds(founded->Long(0))) : call.now;
    const IConfig& tables = GameTables::Of(call);
    _scenes = UidsInOrder(tables.Get<ScenesConfig>(), &ScenesConfig::UiOrder);
    _levels = UidsInOrder(tables.Get<ProgressionLevelConfig>(), &ProgressionLevelConfig::SortOrder);
    const int lastLevel = tables.GetDefault<SystemConfig>()->MaxProgressionLevel;
    // A limit of 0, or one beyond the table, leaves all the levels.
    if (lastLevel > 0 && size_t(lastLevel) < _levels.size()) _levels.resize(size_t(lastLevel));
}

// Levels get harder: the more they have won, the less a win brings them nearer to the end, which they never reach.
int Population::TrophiesAt(const MadeUpPlayer& player, base::Moment time) const {
    // With 101 levels `way` is 100. A head start of 0.5 and a pace of 5 give a start of 0.4 and a
    // goal of 0.85. No wins make 40 trophies; 100 wins cover half of the distance, 0.625, which
    // makes 63. The factor 0.999 keeps even a goal of 1 short of the end.
    const double way = std::max(1, int(_levels.size()) - 1), wins = Habits::WinsBetween(player, _founded, time);
    const double start = 0.8 * player.headStart, goal = start + (1 - start) * std::min(1.0, 0.25 + player.pace / 10);
    return 1 + int(way * (start + (goal - start) * wins / (wins + way)) * 0.999);
}

Person Population::PersonOf(const MadeUpPlayer& player) const {
    Person person{player.profileId, player.name, player.picture, player.country};
    person.trophies = TrophiesOf(player);
    // Trophies start at 1, so this does not wrap below zero. It is also the index of the level
    // they are on.
    const size_t passed = size_t(person.trophies) - 1;
    if (passed < _levels.size()) person.highestLevelId = _levels[passed];
    // Spreads the scenes evenly over the levels: 62 passed of 101, with 10 scenes, gives scene 6.
    // The check keeps the index in range and avoids dividing by zero without levels.
    if (passed < _levels.size() && !_scenes.empty())
        person.locationId = _scenes[passed * _scenes.size() / _levels.size()];
    // As if they had been in their team for a month before.
    if (!player.teamId.empty())
        person.helpCount = Habits::WinsBetween(player, _founded - std::chrono::days(30), _call.now) / winsPerHelp;
    person.lastActive = Habits::LastActive(player, _call.now).time_since_epoch() / std::chrono::seconds(1);
    person.isMadeUp = true;
    return person;
}

int Population::CoinsOf(const MadeUpPlayer& player) const {
    // The day is part of the key, so the coins stay the same until midnight UTC and are then drawn
    // anew.
    const auto day = _call.now.time_since_epoch() / std::chrono::days(1);
    return DiceFor(fmt::format("coins {} {}", player.profileId, day)).Range(fewestCoins, mostCoins);
}

std::optional<Person> Population::FindAnybody(std::string_view profileId) const {
    const auto madeUp = Find(profileId);
    return madeUp ? PersonOf(*madeUp) : Accounts::Find(_call, profileId);
}

std::vector<Person> Population::Best(int count, const std::string& country) const {
    // A real player who draws level has passed the made-up ones.
    std::vector<Person> best = Accounts::Best(_call, count, country);
    for (const MadeUpPlayer& player : Players()) {
        if (country.empty() || player.country == country) best.push_back(PersonOf(player));
    }
    // For the whole world `country` is empty and LocalsOf gives nobody, so locals appear on their
    // own country's list alone.
    for (const MadeUpPlayer& local : _cast.LocalsOf(country)) best.push_back(PersonOf(local));
    std::ranges::stable_sort(best, std::greater(), &Person::trophies);
    // A negative count gives an empty list instead of a huge size.
    best.resize(std::min(best.size(), size_t(std::max(count, 0))));
    return best;
}

std::vector<MadeUpPlayer> Population::Rivals(std::string_view key, int count, int trophies) const {
    base::Random dice = DiceFor(key);
    const int spread = std::max(4, int(_levels.size()) / 4);
    std::vector<std::pair<int, const MadeUpPlayer*>> byDistance;
    for (const MadeUpPlayer& player : Players()) {
        // Measured at the founding, not now, so the same key and trophies find the same rivals
        // however much time has passed.
        const int distance = std::abs(TrophiesAt(player, _founded) - std::clamp(trophies, 0, int(_levels.size())));
        // Distance is in hundredths of a level, plus luck worth up to a quarter of all levels.
        // With 100 levels, someone 10 away scores 1000 to 3499 and can come before an exact match
        // that drew badly.
        byDistance.emplace_back(distance * 100 + dice.Range(0, spread * 100), &player);
    }
    std::ranges::stable_sort(byDistance, {}, [](const auto& candidate) { return candidate.first; });
    std::vector<MadeUpPlayer> rivals;
    // Gives fewer than `count` when there are not enough players.
    for (size_t i = 0; i < byDistance.size() && int(i) < count; i++) rivals.push_back(*byDistance[i].second);
    return rivals;
}

std::vector<MadeUpPlayer> Population::Contenders(const std::string& key, int count, int trophies, double pace) const {
    std::vector<MadeUpPlayer> contenders = Rivals(key, count, trophies);
    // A key of its own, so that the paces do not repeat the draws that chose the rivals.
    base::Random dice = DiceFor("paces " + key);
    const double likeTheirs = Pace::OfEquals(pace);
    const size_t firstEqual = size_t(dice.Range(0, count));
    for (size_t i = 0; i < contenders.size(); i++) {
        // Picks three neighbouring places, wrapping round: with ten contenders and firstEqual 4
        // these are 6, 7 and 8. If likeTheirs is 5, they get a pace from 3 to 7.3 and the others
        // keep theirs up to 3. With three contenders or fewer all are equals. These are copies, so
        // the cast keeps its own paces.
        contenders[i].pace = (i + firstEqual) % contenders.size() < equals
                                 ? likeTheirs * dice.Range(leastOfEquals, mostOfEquals)
                                 : std::min(contenders[i].pace, likeTheirs * mostOfOthers);
    }
    return contenders;
}

const MadeUpTeam* Population::FindTeam(std::string_view teamId) const {
    // The pointer leads into the teams of the cast, so it must not outlive them. An unknown id
    // gives null.
    const auto team = std::ranges::find(Teams(), teamId, &MadeUpTeam::id);
    return team == Teams().end() ? nullptr : &*team;
}

}  // namespace Zelk::server
