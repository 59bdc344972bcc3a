/*
 * Tells which level follows or precedes another, within a location and from one location to the
 * next, and how far apart two levels are. Follow takes the config and fills the tables through
 * SetConfig, which runs again when one of its two tables is updated, so Follow must come before
 * any lookup. Stepping splits a uid into location and number, tries the neighbouring number, and
 * only then moves along the sorted locations. Comparing works on the SortOrder of the rows instead
 * and does not parse uids.
 */
#include "level/LevelsOrderingManager.h"

#include "config/tables/Map.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "level/LevelConfigExtension.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace Zelk {

SERVICE(LevelsOrderingManager, ILevelsOrderingManager).MadeBy([](IContext&) {
    auto ordering = std::make_shared<LevelsOrderingManager>();
    LevelConfigExtension::SetOrdering(*ordering);
    return ordering;
});

void LevelsOrderingManager::Follow(base::Ref<IConfig> config) {
    _config = std::move(config);
    // The handler only runs on later updates, so SetConfig is also called once below to load the
    // tables that are there already.
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        if (update.Has<ProgressionLevelConfig>() || update.Has<LocationConfig>()) SetConfig();
    });
    SetConfig();
}

void LevelsOrderingManager::SetConfig() {
    _levelConfigs = _config->Get<ProgressionLevelConfig>();
    _locationConfigs = _config->Get<LocationConfig>();
    // The cached lists were derived from the old level table and would go on naming levels it no
    // longer has.
    _orderedLevelUidsByLocation.clear();
    _locations.clear();
    for (const auto& [uid, row] : _locationConfigs) _locations.push_back(uid);
    // Stable, so locations with the same CityOrder keep the order of the table. The uids come from
    // that same table, so each lookup finds its row.
    std::stable_sort(_locations.begin(), _locations.end(), [this](const std::string& first, const std::string& second) {
        return _locationConfigs.Get(first)->CityOrder < _locationConfigs.Get(second)->CityOrder;
    });
}

bool LevelsOrderingManager::TryParseLevelUid(std::string_view levelUid, std::string& location, int& number) {
    if (levelUid.empty()) {
        BDebug::LogError(LogCat::Config, "[TryParseLevelUid] levelUid is null or empty");
        return false;
    }
    // The number is the run of digits at the end: for "paris12" this is 5. If the uid has only
    // digits, npos + 1 wraps round to 0 and the number starts at the front.
    const size_t digits = levelUid.find_last_not_of("0123456789") + 1;
    const char* end = levelUid.data() + levelUid.size();
    // Fails when there are no digits at the end or when the number does not fit an int; location
    // is then left as the caller had it.
    if (std::from_chars(levelUid.data() + digits, end, number).ec != std::errc()) {
        BDebug::LogError(LogCat::Config, "[TryParseLevelUid] can't parse {}", levelUid);
        return false;
    }
    location = levelUid.substr(0, digits);
    if (location == MainLevelPrefix) location.clear();
    return true;
}

// Counts up from 1 until a level is missing, so a gap ends the list: with paris1, paris2 and
// paris4 it holds two. The result is cached, an empty one too, and the reference points into that
// cache, which SetConfig clears.
const std::vector<std::string>& LevelsOrderingManager::GetOrderedLevelUidsByLocation(const std::string& locationUid) {
    auto [found, isNew] = _orderedLevelUidsByLocation.try_emplace(locationUid);
    if (isNew) {
        for (int number = 1; HasLevel(locationUid + std::to_string(number)); number++) {
            found->second.push_back(locationUid + std::to_string(number));
        }
    }
    return found->second;
}

std::string LevelsOrderingManager::GetLastLevelOfLocation(const std::string& locationUid) {
    const auto& levels = GetOrderedLevelUidsByLocation(locationUid);
    if (!levels.empty()) return levels.back();
    BDebug::LogError(LogCat::Config, "Couldn't find location with uid: {}", locationUid);
    return "";
}

// Empty where the world ends, and for places that do not belong to it.
std::string LevelsOrderingManager::Neighbour(const std::string& locationUid, int step, int firstPlace) const {
    const auto own = _locationConfigs.Get(locationUid);
    if (!own || own->IsOutGlobeLocation) return "";
    // SetConfig fills _locations from the same table that own was found in, so the search
    // succeeds. The sum is signed and may be -1 for a step back from the first place, which the
    // next check catches.
    const auto at = std::find(_locations.begin(), _locations.end(), locationUid) - _locations.begin() + step;
    if (at < firstPlace || at >= std::ssize(_locations)) return "";
    // A neighbour outside the globe ends the walk; it is not skipped in favour of the one behind
    // it.
    return _locationConfigs.Get(_locations[at])->IsOutGlobeLocation ? "" : _locations[at];
}

// With checkForLocation the search stays inside the location. Otherwise, if paris has 12 levels,
// "paris12" finds no "paris13" and goes on to level 1 of the next location, provided that level
// exists.
std::string LevelsOrderingManager::GetNextLevelUid(const std::string& levelUid, bool checkForLocation) {
    std::string location;
    int number = 0;
    if (!TryParseLevelUid(levelUid, location, number)) return "";
    const std::string next = (location.empty() ? MainLevelPrefix : location) + std::to_string(number + 1);
    if (HasLevel(next)) return next;
    const std::string following = checkForLocation ? "" : Neighbour(location, 1, 0);
    return !following.empty() && HasLevel(following + "1") ? following + "1" : "";
}

std::string LevelsOrderingManager::GetPreviousLevelUid(const std::string& levelUid, bool checkForLocation) {
    std::string location;
    int number = 0;
    if (!TryParseLevelUid(levelUid, location, number)) return "";
    // The main road takes this branch even for its first level, since it has no location before it
    // to step back to.
    if (number > 1 || location.empty()) {
        const std::string previous = (location.empty() ? MainLevelPrefix : location) + std::to_string(number - 1);
        return HasLevel(previous) ? previous : "";
    }
    // The 1 is the lowest index accepted, so the location at index 0 is not stepped back into.
    const std::string before = checkForLocation ? "" : Neighbour(location, -1, 1);
    return before.empty() ? "" : GetLastLevelOfLocation(before);
}

std::vector<std::string> LevelsOrderingManager::GetLevelUidsAfterLevel(const std::string& levelUid, int count) {
    std::vector<std::string> levels;
    // The level itself is not in the result. The push happens after the body, so the break at the
    // end of the world keeps the empty uid out.
    for (std::string uid = levelUid; std::ssize(levels) < count; levels.push_back(uid)) {
        uid = GetNextLevelUid(uid, false);
        if (uid.empty()) break;
    }
    return levels;
}

// --- One level, and two ---

LevelsOrderingManager::Row LevelsOrderingManager::Find(std::string_view levelUid) const {
    Row row = _levelConfigs.Get(levelUid);
    if (!row) BDebug::LogError(LogCat::Config, "Couldn't find level with uid: {}", levelUid);
    return row;
}

std::string LevelsOrderingManager::GetLevelLocation(std::string_view levelUid) {
    std::string location;
    int number = 0;
    // The check for an empty uid comes first so that it gives an empty location without the error
    // TryParseLevelUid would log.
    return !levelUid.empty() && TryParseLevelUid(levelUid, location, number) ? location : "";
}

std::string LevelsOrderingManager::GetLevelName(std::string_view levelUid) const {
    const Row row = Find(levelUid);
    return row ? LevelConfigExtension::GetLevelName(*row) : "";
}

float LevelsOrderingManager::GetLevelSortOrder(std::string_view levelUid) const {
    const Row row = Find(levelUid);
    return row ? row->SortOrder : std::numeric_limits<float>::max();
}

int LevelsOrderingManager::GetLevelsDifference(std::string_view first, std::string_view second) const {
    const auto order = [this](std::string_view uid) { return uid.empty() ? 0.0 : double(GetLevelSortOrder(uid)); };
    // An unknown level has the largest float as its order, so a distance to it may exceed an int.
    // The cap is applied before the cast, which would be undefined for such a value.
    return int(std::min<double>(std::abs(order(first) - order(second)), std::numeric_limits<int>::max()));
}

int LevelsOrderingManager::CompareLevels(std::string_view first, std::string_view second) const {
    // Only the second uid goes through Find, so an unknown first level is not logged.
    const Row one = _levelConfigs.Get(first), other = Find(second);
    // A missing row counts as 0 and a found one as 1: unknown against known gives -1, the reverse
    // 1, and two unknown levels are equal.
    if (!one || !other) return int(one != nullptr) - int(other != nullptr);
    return one->SortOrder < other->SortOrder ? -1 : int(one->SortOrder > other->SortOrder);
}

LevelsOrderingManager::Row
LevelsOrderingManager::GetFirstWhereFalse(const std::string& levelUid,
                                          const std::function<bool(const ProgressionLevelConfig&)>& test) {
    for (std::string uid = levelUid; !uid.empty(); uid = GetPreviousLevelUid(uid, true)) {
        Row row = Find(uid);
        // Null is also the result when a uid has no row, so a caller cannot tell that from a test
        // that held throughout.
        if (!row || !test(*row)) return row;
    }
    return nullptr;
}

}  // namespace Zelk
