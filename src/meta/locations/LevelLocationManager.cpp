/*
 * Answers questions about the globe's cities in the order of CityOrder: which are listed, which
 * neighbour a city, which comes before it, and how many of its levels are passed. The lists start
 * from OrderedLocations, which reads the config afresh on each call, so no sorted copy can go
 * stale. Locks decide what may be examined, while the level counts come from the ordering and
 * location managers. The dummy city at the end is built by hand rather than read from the config.
 */
#include "meta/locations/LevelLocationManager.h"

#include "config/tables/Map.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "logic/locks/ILockManager.h"
#include "player/ILocationManager.h"

#include <algorithm>
#include <climits>

namespace Zelk {

SERVICE(LevelLocationManager);

void LevelLocationManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _locationManager = context.Resolve<ILocationManager>();
    _lockManager = context.Resolve<ILockManager>();
    _localization = context.Resolve<ILocalizationManager>();
    _ordering = context.Resolve<ILevelsOrderingManager>();
}

std::vector<LevelLocationManager::Row> LevelLocationManager::OrderedLocations() const {
    std::vector<Row> rows;
    for (const auto& [uid, row] : _config->Get<LocationConfig>()) {
        if (!row->IsSideMapLocation) rows.push_back(row);
    }
    // The sort is stable, so cities with the same CityOrder keep the order they have in the
    // config.
    std::ranges::stable_sort(rows, {}, &LocationConfig::CityOrder);
    return rows;
}

std::vector<LevelLocationManager::Row> LevelLocationManager::GetAccessibleLocations() const {
    auto rows = OrderedLocations();
    std::erase_if(rows, [](const Row& row) { return row->IsComingSoon; });
    return rows;
}

std::vector<LevelLocationManager::Row>
LevelLocationManager::GetNeighbourLocations(const std::string& locationUid) const {
    const auto rows = OrderedLocations();
    const auto count = std::ssize(rows);
    // The iterator becomes an index, which equals count when the uid is unknown or belongs to a
    // side map, since those were filtered out.
    const auto own = std::ranges::find(rows, locationUid, &LocationConfig::Uid) - rows.begin();
    if (own == count) {
        BDebug::LogError(LogCat::General, "Location {} not found", locationUid);
        return {};
    }
    std::vector<Row> found;
    // The bounds are tested before rows[place] is read, so the search below may step past either
    // end. The city itself passes through here too and is left out if it may not be examined.
    const auto add = [&](std::ptrdiff_t place) {
        if (place >= 0 && place < count && IsAllowedForExamination(rows[place]->Uid)) found.push_back(rows[place]);
    };
    add(own);
    // Widens one step to both sides until three are found or the list is exhausted. From index 0
    // it takes 1, then 2. From index 2 with index 1 locked it holds 2 and 3 after the first step,
    // then adds both 0 and 4, so four can come back.
    for (std::ptrdiff_t distance = 1; found.size() < 3 && distance < count; distance++) {
        add(own - distance);
        add(own + distance);
    }
    std::ranges::stable_sort(found, {}, &LocationConfig::CityOrder);
    return found;
}

LevelLocationManager::Row LevelLocationManager::GetPrevLocation(const std::string& locationUid) const {
    const auto rows = OrderedLocations();
    const auto own = std::ranges::find(rows, locationUid, &LocationConfig::Uid);
    // The test for begin comes before own - 1, which would otherwise point before the list.
    return own == rows.end() || own == rows.begin() ? nullptr : *(own - 1);
}

std::string LevelLocationManager::GetFinishPrevLocationText(const std::string& locationUid) const {
    const Row previous = GetPrevLocation(locationUid);
    if (!previous) return "";
    const std::string name = _localization->getLocalizedText(previous->LocationName);
    return _localization->getLocalizedTextWithArgs("FINISH_PREV_LOCATION", {name});
}

bool LevelLocationManager::IsAllowedForExamination(const std::string& locationUid) const {
    // These three count as open whatever the lock manager says about them.
    const bool isInitial = locationUid == "airport" || locationUid == "paris" || locationUid == "newyork";
    return isInitial || !_lockManager->IsLocked(locationUid, LockItemType::Location);
}

int LevelLocationManager::GetLevelsNumber(const std::string& locationUid) const {
    return int(_ordering->GetOrderedLevelUidsByLocation(locationUid).size());
}

int LevelLocationManager::GetPassedLevelsNumber(const std::string& locationUid) const {
    // A level counts as passed from stage 1 on.
    return _locationManager->GetTotalLevelsAtMinStage(locationUid, 1);
}

LevelLocationManager::Row DummyLocationGenerator::GenerateDummy() {
    auto dummy = std::make_shared<LocationConfig>();
    dummy->Uid = DummyLocationUid;
    dummy->LocationName = DummyLocationName;
    // The highest possible order sorts the dummy behind the real cities.
    dummy->CityOrder = INT_MAX;
    dummy->IsComingSoon = true;
    return dummy;
}

bool DummyLocationGenerator::IsDummy(const LocationConfig& location) { return location.Uid == DummyLocationUid; }

}  // namespace Zelk
