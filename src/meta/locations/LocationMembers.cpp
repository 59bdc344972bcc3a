// What expressions know as "locs".
#include "logic/bindings/BoundMember.h"
#include "meta/locations/LocationManager.h"

namespace Zelk {

// A field rather than a method, so a lambda reads its current value at each evaluation.
BOUND_MEMBER("locs.LastStartedLevelUidThisSession",
             [](ILocationManager& places) { return places.LastStartedLevelUidThisSession; });
BOUND_MEMBER("locs:IsLocationUnlocked", &ILocationManager::IsLocationUnlocked);
BOUND_MEMBER("locs:GetUnlockedLocationsCount", &ILocationManager::GetUnlockedLocationsCount);
BOUND_MEMBER("locs:GetCompletedLocationsCount", &ILocationManager::GetCompletedLocationsCount);
// A pointer to a member carries no default argument, so includeOutGlobe is an ordinary parameter
// of this binding.
BOUND_MEMBER("locs:GetLastUnlockedLocation", &ILocationManager::GetLastUnlockedLocation);
BOUND_MEMBER("locs:GetLevelStage", &ILocationManager::GetLevelStage);
BOUND_MEMBER("locs:GetTotalLevelsAtStage", &ILocationManager::GetTotalLevelsAtStage);
BOUND_MEMBER("locs:GetTotalLevelsAtMinStage", &ILocationManager::GetTotalLevelsAtMinStage);
BOUND_MEMBER("locs:GetHighestPassedLevelUid", &ILocationManager::GetHighestPassedLevelUid);
BOUND_MEMBER("locs:IsSideMapLocation", &ILocationManager::IsSideMapLocation);
BOUND_MEMBER("locs:IsOutGlobeLocation", &ILocationManager::IsOutGlobeLocation);
BOUND_MEMBER("locs:CheckForUnlockedLocation", &ILocationManager::CheckForUnlockedLocation);
// From here on several members are bound on LocationManager itself, because it declares them and
// not its interface.
BOUND_MEMBER("locs:IsLocationAvailableForPreview", &LocationManager::IsLocationAvailableForPreview);
BOUND_MEMBER("locs:GetUnclaimedLocationsCount", &LocationManager::GetUnclaimedLocationsCount);
BOUND_MEMBER("locs:GetFirstUncompletedLocationUid", &LocationManager::GetFirstUncompletedLocationUid);
BOUND_MEMBER("locs:GetLocationOrder", &LocationManager::GetLocationOrder);
// An order that no city has gives a fallback city and a logged error, not an empty string.
BOUND_MEMBER("locs:GetLocationUidByOrder", &LocationManager::GetLocationUidByOrder);
// An unknown uid gives -1 here but 0 from GetLocationOrder, so conditions must not test the two
// alike.
BOUND_MEMBER("locs:GetGlobeLocationOrder", &LocationManager::GetGlobeLocationOrder);
BOUND_MEMBER("locs:GetLocationUidByLevelUid", &LocationManager::GetLocationUidByLevelUid);
// Old conditions may still ask, but no level is known by a hash code.
BOUND_MEMBER("locs:HasLevelLocationByHashcode", [](ILocationManager&, int) { return false; });
// Unlike the queries above, this one acts on the place. An empty uid means the main progression,
// and a uid without a place does nothing.
BOUND_MEMBER("locs:InitStateOfLocation", [](ILocationManager& places, std::string_view uid) {
    if (const auto location = places.GetLocationByUid(uid)) location->InitStateOfLocation();
});

}  // namespace Zelk
