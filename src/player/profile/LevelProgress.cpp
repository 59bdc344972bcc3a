/*
 * Brings a player's record to one ordered list of levels. MigratePlayerProgress counts what is
 * passed by location, moves it into the list if that is empty or shorter, and has
 * UpdateMetagameProgression name the levels and close the gaps. Stars come last, since they are
 * counted from the finished list. Passed means a Stage above 0; levels taken out live on as
 * removed ids, which TryGetPlayerProgress adds to its count.
 */
#include "player/profile/LevelProgress.h"

#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "player/Player.h"

#include <fmt/compile.h>

#include <climits>

namespace Zelk {

namespace {

using PBGame::LevelState;
using PBGame::PBLocation;
using PBGame::PBPlayer;

bool IsPassed(const std::shared_ptr<LevelState>& state) { return state && state->Stage > 0; }

bool HasAnyTaskProgress(const PBPlayer& record) {
    for (const auto& [scene, progress] : record.EpisodeScenesProgress) {
        if (!progress.CompletedTasks.empty()) return true;
    }
    return false;
}

// Without a win, the first level speaks for the location: if it is not passed, passed ones behind
// it do not count.
bool IsAnyLevelPassed(const PBLocation& location) {
    return location.TotalWins > 0 || (!location.LevelStates.empty() && IsPassed(location.LevelStates.front()));
}

// The locations of the main map, in the order of the journey; those that the table lacks come last.
std::vector<PBLocation*> CitiesInOrder(const PBPlayer& record, const IConfig& config) {
    // These point into the record and are good only while its Locations stay as they are.
    std::vector<std::pair<int, PBLocation*>> ordered;
    for (const auto& [uid, location] : record.Locations) {
        const auto row = config.Get<LocationConfig>(uid);
        if (location && !(row && row->IsSideMapLocation))
            ordered.emplace_back(row ? row->CityOrder : INT_MAX, &*location);
    }
    // Stable, so that cities of equal order, such as those without a row, keep the order of the
    // record.
    std::ranges::stable_sort(ordered, {}, [](const auto& city) { return city.first; });
    std::vector<PBLocation*> cities;
    for (const auto& [order, city] : ordered) cities.push_back(city);
    return cities;
}

size_t GetLocationProgress(const std::vector<PBLocation*>& cities) {
    size_t passed = 0;
    for (const PBLocation* city : cities) {
        if (IsAnyLevelPassed(*city)) passed += std::ranges::count_if(city->LevelStates, IsPassed);
    }
    return passed;
}

void GatherLevels(PBPlayer& record, const std::vector<PBLocation*>& cities) {
    record.LevelStates.clear();
    auto& removed = record.RemovedLevelStatesIdsList;
    removed.clear();
    for (PBLocation* city : cities) {
        const bool counts = IsAnyLevelPassed(*city);
        // Taken out even if the location does not count. The next run then finds nothing passed by
        // location and leaves a filled list alone.
        const auto states = std::exchange(city->LevelStates, {});
        if (!counts) continue;
        for (const auto& level : city->RemovedLevelStatesIdsList) removed.emplace_back(level.Uid.View());
        for (const auto& state : states) {
            if (!IsPassed(state)) continue;
            const std::string_view uid = state->SourceUid.View();
            // Such a passed level leaves the list but is kept as a removed id, so the player's
            // count does not fall.
            if (uid.find("_vq") != uid.npos || uid.find("special") != uid.npos) {
                removed.emplace_back(uid);
            } else {
                record.LevelStates.push_back(state);
            }
        }
    }
}

// The first two scenes of older games ended otherwise: whoever stands at the end of one does its last task again.
void ReopenLastTask(PBPlayer& record, const IConfig& config) {
    const std::string_view scene = record.CurrentEpisodeScene.View();
    auto* progress = record.EpisodeScenesProgress.Find(scene);
    if (!progress || (scene != "airport" && scene != "paris")) return;
    std::vector<std::string> tasks;
    for (const auto& [uid, task] : config.Get<SceneTaskConfig>()) {
        // The scene is what stands before the first underscore: "paris_3" belongs to "paris".
        if (uid.substr(0, uid.find('_')) == scene) tasks.push_back(uid);
    }
    // Only a finished scene is reopened. With 5 tasks in the table and 4 done nothing happens;
    // with 5 done, the first 4 of the table remain.
    if (tasks.empty() || progress->CompletedTasks.size() < tasks.size()) return;
    tasks.pop_back();
    progress->CompletedTasks = std::move(tasks);
}

bool IsNamedByPlace(const PBGame::LevelStateList& states) {
    char name[32];
    for (size_t place = 0; place < states.size(); place++) {
        // Not terminated by a zero, so the length comes from end. "level" and the 20 digits of the
        // largest 64-bit number fit into the 32 characters.
        const char* end = fmt::format_to(name, FMT_COMPILE("level{}"), place + 1);
        if (!states[place] || states[place]->SourceUid.View() != std::string_view(name, end - name)) return false;
    }
    return true;
}

void NameByPlace(PBPlayer& record) {
    base::OrderedSet<std::string> seen;
    // The list is rebuilt from empty, so its size plus 1 is the next place. From level1, level1,
    // level3 come level1 and level2; the second level1 goes to the removed ids if it was passed.
    for (auto& state : std::exchange(record.LevelStates, {})) {
        if (!state) continue;
        const std::string uid(state->SourceUid.View());
        // States without an id are not taken for doubles of each other.
        if (uid.empty() || !seen.contains(uid)) {
            seen.insert(uid);
            state->SourceUid = fmt::format("level{}", record.LevelStates.size() + 1);
            record.LevelStates.push_back(std::move(state));
        } else if (IsPassed(state)) {
            record.RemovedLevelStatesIdsList.push_back(uid);
        }
    }
}

}  // namespace

void MigratePlayerProgress(Player& player, const IConfig& config) {
    PBPlayer& record = player.PlayerDO();
    const auto cities = CitiesInOrder(record, config);
    const size_t passedByLocation = GetLocationProgress(cities);
    // With 12 levels passed by location, a list of 10 is built anew and one of 12 stays.
    const bool isOfOldLayout = record.LevelStates.empty() || record.LevelStates.size() < passedByLocation;
    if (isOfOldLayout && !record.Locations.empty() && !config.Get<LocationConfig>().empty()) {
        if (passedByLocation > 0) ReopenLastTask(record, config);
        GatherLevels(record, cities);
        if (player.HasCompletedTutorialStep("Zero Level Intro")) {
            // Whoever has done this step has the first level passed, even if no location held one.
            // It gets its name in the call below.
            if (record.LevelStates.empty()) record.LevelStates.push_back(std::make_shared<LevelState>());
            record.LevelStates.front()->Stage = 1;
        }
    }
    UpdateMetagameProgression(player);

    // Only here, not before each save: a save may fall between a win and its star, or between a star and its task.
    const int passed = int(std::ranges::count_if(record.LevelStates, IsPassed));
    auto& items = record.Inventory->PlayerItems;
    // Not given to anyone who holds a star or has done a task, so another run does not add to
    // them.
    if (passed > 0 && !HasAnyTaskProgress(record) && items["star"] == 0) items["star"] = passed;
}

void UpdateMetagameProgression(Player& player) {
    auto& states = player.PlayerDO().LevelStates;
    // A null state also fails the test, and NameByPlace drops it; the loop below relies on that.
    if (!IsNamedByPlace(states)) NameByPlace(player.PlayerDO());
    bool isPassed = false;
    // Goes from the last level to the first, so that a passed one pulls along all before it:
    // stages 1, 0, 2, 0 become 1, 1, 1, 0.
    for (auto state = states.rbegin(); state != states.rend(); ++state) {
        isPassed = isPassed || IsPassed(*state);
        (*state)->Stage = isPassed ? 1 : 0;
    }
}

std::optional<int> TryGetPlayerProgress(const Player& player) {
    const PBPlayer& record = player.PlayerDO();
    if (record.LevelStates.empty()) return std::nullopt;
    return int(std::ranges::count_if(record.LevelStates, IsPassed) + record.RemovedLevelStatesIdsList.size());
}

}  // namespace Zelk
