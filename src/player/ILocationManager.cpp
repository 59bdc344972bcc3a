/*
 * Answers questions about places and levels on top of the few lookups that an implementation
 * provides. Each call fetches the Location afresh and keeps none, and an unknown uid gets a
 * default answer instead of an error. The lists and counts all pass through
 * GetLocationsWithLocationPredicate, which starts from the unlocked places. Asking for those first
 * announces newly opened ones, so even a count can raise LocationUnlocked.
 */
#include "player/ILocationManager.h"

#include <algorithm>

namespace Zelk {

// Places opened by this win are announced first, so listeners of LevelPassed already find them
// unlocked.
void ILocationManager::OnLevelPassed(const std::string& levelUid, bool nextStageReached) {
    CheckForUnlockedLocation();
    LevelPassed.Guarded(GetLevelState(levelUid), nextStageReached);
}

// A result of 0 does not tell a level without a state from one whose stage is 0.
int ILocationManager::GetLevelStage(std::string_view levelUid) {
    const auto state = GetLevelState(levelUid);
    return state ? state->Stage : 0;
}

int ILocationManager::GetTotalLevelsAtStage(std::string_view locationUid, int stage) {
    const auto location = GetLocationByUid(locationUid);
    return location ? location->GetTotalLevelsAtStage(stage) : 0;
}

int ILocationManager::GetTotalLevelsAtMinStage(std::string_view locationUid, int stage) {
    const auto location = GetLocationByUid(locationUid);
    return location ? location->GetTotalLevelsAtMinStage(stage) : 0;
}

int ILocationManager::GetTotalWins(std::string_view locationUid) {
    const auto location = GetLocationByUid(locationUid);
    return location ? location->GetTotalWins() : 0;
}

int ILocationManager::GetTotalLoses(std::string_view locationUid) {
    const auto location = GetLocationByUid(locationUid);
    return location ? location->GetTotalLoses() : 0;
}

std::string ILocationManager::GetHighestPassedLevelUid(std::string_view locationUid) {
    const auto location = GetLocationByUid(locationUid);
    return location ? location->GetHighestPassedLevelUid() : "";
}

// An unknown place counts as a side map, so code that wants only ordinary places leaves it out
// without a test of its own.
bool ILocationManager::IsSideMapLocation(std::string_view locationUid) {
    const auto location = GetLocationByUid(locationUid);
    return !location || location->IsSideMapLocation();
}

bool ILocationManager::IsOutGlobeLocation(std::string_view locationUid) {
    const auto location = GetLocationByUid(locationUid);
    return !location || location->IsOutGlobeLocation();
}

// False for an unknown place and for one without levels.
bool ILocationManager::HasLevelsByPredicate(std::string_view locationUid, const LevelTest& test) {
    const auto location = GetLocationByUid(locationUid);
    return location && std::ranges::any_of(location->GetLevelStates(), [&](auto& state) { return test(*state); });
}

ILocationManager::Uids ILocationManager::GetLocationsWithPredicate(const LevelTest& test) {
    return GetLocationsWithLocationPredicate([&](Location& place) { return HasLevelsByPredicate(place.Uid(), test); });
}

// Filters its own copy of the list, so the places keep their order. A uid without a Location is
// dropped before the test, which therefore gets a real place each time.
ILocationManager::Uids ILocationManager::GetLocationsWithLocationPredicate(const std::function<bool(Location&)>& test) {
    Uids uids = GetListOfUnlockedLocations();
    std::erase_if(uids, [&](const std::string& uid) {
        const auto location = GetLocationByUid(uid);
        return !location || !test(*location);
    });
    return uids;
}

// With five unlocked places, one of them outside the globe, this gives 5 with includeOutGlobe and
// 4 without.
int ILocationManager::GetUnlockedLocationsCount(bool includeOutGlobe) {
    const auto counts = [=](Location& place) { return includeOutGlobe || !place.IsOutGlobeLocation(); };
    return int(GetLocationsWithLocationPredicate(counts).size());
}

// Completed places that are not unlocked are not counted.
int ILocationManager::GetCompletedLocationsCount() {
    return int(GetLocationsWithLocationPredicate(&Location::IsCompleted).size());
}

}  // namespace Zelk
