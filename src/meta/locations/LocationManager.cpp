/*
 * Hands out the places of the current player, built from a config row and the player's saved
 * record, and keeps the list of those that are open. Questions about a place go through
 * FollowPlayer, which drops the cached places and the open list when the local player changes,
 * then completes the new player's records. Places registered for events live in a map of their own
 * and take precedence over the cached ones. The open list grows when it is asked for, and that is
 * also when LocationUnlocked is raised. InitializeByContext has to run first; Init follows once
 * the player's services exist and brings the lock manager.
 */
#include "meta/locations/LocationManager.h"

#include "config/tables/Map.h"
#include "config/tables/System.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "level/LevelsOrderingManager.h"
#include "logic/locks/ILockManager.h"
#include "meta/locations/LevelLocationManager.h"
#include "meta/locations/MainProgressionLocation.h"
#include "player/Player.h"
#include "ui/screens/IScreensManager.h"

#include <algorithm>

namespace Zelk {

SERVICE(LocationManager, ILocationManager);

static void InitLocations(IContext& context) { context.Resolve<LocationManager>()->Init(context); }
GAME_HOOK(PlayerServicesMade, Location, InitLocations);

void LocationManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _accounts = context.Resolve<IAccountManager>();
    _ordering = context.Resolve<LevelsOrderingManager>();
    // Looked up with Find and tested for null in GetPopupCity, so this service can work without
    // screens.
    _screens = context.Find<IScreensManager>();
    _config->OnConfigUpdated.Add(this, &LocationManager::OnConfigUpdated);
}

void LocationManager::Init(IContext& playerContext) {
    _lockManager = playerContext.Resolve<ILockManager>();
    // If this player was followed before the locks were known, FollowPlayer returns early and no
    // locked-or-open test has been made for the cities yet. The second refresh makes up for that.
    // It is silent, because cities already open at the start are not news.
    if (FollowPlayer()) RefreshUnlocked(false);
}

void LocationManager::OnConfigUpdated(const ConfigUpdate& update) {
    if (!update.Has<ProgressionLevelConfig>() && !update.Has<LocationConfig>() && !update.Has<SystemConfig>()) return;
    // Cached places were built from the old tables. The main progression, for one, reads its level
    // limit from SystemConfig only in its constructor, so it has to be made again.
    _locationsCache.clear();
    if (const auto player = FollowPlayer()) CompleteRecords(*player);
}

// Every question begins here, so none is ever answered from the record of a player who has been replaced.
std::shared_ptr<Player> LocationManager::FollowPlayer() {
    auto player = _accounts->LocalPlayer();
    // Without a local player nothing is reset, and the previous player's places stay as they are.
    if (!player || _player.lock() == player) return player;
    // The order matters: RefreshUnlocked reads _player and accepts only cities that have a record,
    // so the player is set and the records completed before it. The event comes last, so a
    // listener that calls back finds the new state and does not start another reset.
    _player = player;
    _locationsCache.clear();
    _unlocked.clear();
    CompleteRecords(*player);
    RefreshUnlocked(false);
    LocationsDataUpdated.Guarded();
    return player;
}

void LocationManager::CompleteRecords(Player& player) {
    auto& records = player.PlayerDO().Locations;
    // Early saves keep the main progression under the prefix of its levels.
    if (const auto* early = records.Find(LevelsOrderingManager::MainLevelPrefix)) {
        // An existing record under the new key wins, as try_emplace leaves it alone. The shared
        // pointer is copied before the insertion, so the new entry does not depend on the old one,
        // which is erased next.
        records.try_emplace(LocationConstants::MainProgression, std::shared_ptr(*early));
        records.erase(std::string_view(LevelsOrderingManager::MainLevelPrefix));
    }
    const auto complete = [&](const std::string& uid) {
        // Creates the entry if it is missing. A record that exists keeps its contents and only has
        // its uid written again, so this can be repeated after each config update.
        auto& record = records[uid];
        if (!record) record = std::make_shared<PBGame::PBLocation>();
        record->UId = uid;
    };
    for (const auto& [uid, row] : _config->Get<LocationConfig>()) {
        if (!row->IsSideMapLocation) complete(uid);
    }
    complete(LocationConstants::MainProgression);
}

// --- Places and levels ---

std::shared_ptr<Location> LocationManager::GetLocationByUid(std::string_view uid) {
    if (uid.empty()) uid = LocationConstants::MainProgression;
    // Must come before both lookups, since it may empty the cache.
    const auto player = FollowPlayer();
    if (const auto* registered = _eventLocations.Find(uid)) return *registered;
    if (const auto* cached = _locationsCache.Find(uid)) return *cached;
    auto location = player ? MakeLocation(std::string(uid), *player) : nullptr;
    // Side maps are not cached: unless one is registered, each call builds a new place with fresh
    // level states.
    if (location && !location->IsSideMapLocation()) _locationsCache[std::string(uid)] = location;
    return location;
}

std::shared_ptr<Location> LocationManager::MakeLocation(const std::string& uid, Player& player) {
    const auto* record = player.PlayerDO().Locations.Find(uid);
    if (!record || !*record) return nullptr;
    if (uid == LocationConstants::MainProgression) {
        return std::make_shared<MainProgressionLocation>(*_config, *_ordering, *record, player);
    }
    const auto row = _config->Get<LocationConfig>(uid);
    if (!row) return nullptr;
    // Points at LevelStates but shares ownership of the whole player record, so the list stays
    // valid for as long as the place holds it.
    std::shared_ptr<PBGame::LevelStateList> states(player.SharedRecord(), &player.PlayerDO().LevelStates);
    // A side map gets an empty list of its own, which keeps its level states out of the player's.
    if (row->IsSideMapLocation) states = std::make_shared<PBGame::LevelStateList>();
    return std::make_shared<Location>(*_config, *_ordering, *record, states);
}

std::shared_ptr<PBGame::LevelState> LocationManager::GetLevelState(std::string_view levelUid) {
    std::string prefix;
    int number = 0;
    if (!LevelsOrderingManager::TryParseLevelUid(levelUid, prefix, number)) return nullptr;
    // The part before the number is first tried as the uid of a place. If there is none, the
    // level's own row names its place.
    auto location = GetLocationByUid(prefix);
    if (!location && _ordering->HasLevel(levelUid)) location = GetLocationByLevelUid(levelUid);
    if (!location) return nullptr;
    // The main progression and places out of the globe skip the lock test; for a closed city the
    // answer is null even if the level exists.
    const bool isOpen =
        location->IsMainProgression() || location->IsOutGlobeLocation() || IsLocationUnlocked(location->Uid());
    return isOpen ? location->GetLevelState(levelUid) : nullptr;
}

std::string LocationManager::GetLocationUidByLevelUid(std::string_view levelUid) const {
    // Only logs; the lookup below still runs and gives an empty string if no row is found.
    if (levelUid.empty()) BDebug::LogError(LogCat::City, "Trying to get location of empty levelUid");
    const auto level = _config->Get<ProgressionLevelConfig>(levelUid);
    return level ? level->LocationUid : "";
}

std::shared_ptr<Location> LocationManager::GetLocationByLevelUid(std::string_view levelUid) {
    if (const auto level = _config->Get<ProgressionLevelConfig>(levelUid)) return GetLocationByUid(level->LocationUid);
    BDebug::LogError(LogCat::City, "Can't find {} in LevelConfig", levelUid);
    return nullptr;
}

LevelLocationInfo LocationManager::GetLevelLocationByHashCode(int hashCode) const {
    BDebug::LogError(LogCat::City, "location for hashcode[{}] is not found", hashCode);
    return {};
}

// --- The places of events ---

void LocationManager::RegisterLocation(std::shared_ptr<Location> location) {
    if (!location) return;
    auto& registered = _eventLocations[location->Uid()];
    // Registering the same object again is silent. A different object under the same uid is logged
    // and then replaces the first.
    if (registered && registered != location) {
        BDebug::LogError(LogCat::Events,
                         "Cached location {} will be overriden. Make sure to Unregister event's locations",
                         location->Uid());
    }
    registered = std::move(location);
}

void LocationManager::UnregisterLocation(const std::shared_ptr<Location>& location) {
    const auto* registered = location ? _eventLocations.Find(location->Uid()) : nullptr;
    // Compares the object, not just the uid, so an event that ends late cannot remove the place
    // that has since replaced its own.
    if (registered && *registered == location) _eventLocations.erase(location->Uid());
}

std::shared_ptr<Location> LocationManager::GetPopupCity() {
    if (_eventLocations.empty() || !_screens) return nullptr;
    // Uses the screen being headed for, so the answer can change before the transition is over.
    const ScreenType screen = _screens->TargetScreen();
    if (!HasAny(ScreenType::PopupCity, screen)) return nullptr;
    for (const auto& [uid, location] : _eventLocations) {
        if (location->IsOutGlobeLocation()) return location;
    }
    return nullptr;
}

// --- What is open ---

bool LocationManager::IsLocationUnlocked(std::string_view uid) {
    const auto row = _config->Get<LocationConfig>(uid);
    if (!row) return false;
    // For a side map registration alone decides, and the lock manager is not asked.
    if (row->IsSideMapLocation) return _eventLocations.contains(uid);
    return _lockManager && !_lockManager->IsLocked(uid, LockItemType::Location);
}

// A place that is locked again stays in the list; only one that has lost its row leaves it.
void LocationManager::RefreshUnlocked(bool announce) {
    const auto rows = _config->Get<LocationConfig>();
    // This also removes the main progression if it has no row in the table; it is put back below.
    std::erase_if(_unlocked, [&](const std::string& uid) { return !rows.Get(uid); });
    Uids opened;
    for (const auto& [uid, row] : rows) {
        const bool hasRecord = _player.lock()->PlayerDO().Locations.contains(uid);
        // A city without a record is passed over even if its lock is open, because no place could
        // be built for it.
        if (!hasRecord || !IsLocationUnlocked(uid) || std::ranges::count(_unlocked, uid) > 0) continue;
        _unlocked.push_back(uid);
        if (announce) opened.push_back(uid);
    }
    // The main progression is open without any test, so the list is not empty after a refresh.
    if (std::ranges::count(_unlocked, LocationConstants::MainProgression) == 0) {
        _unlocked.push_back(LocationConstants::MainProgression);
    }
    // Raised only after the loop, when the list is complete. A listener may ask for the list again
    // without disturbing the iteration or having the same city announced twice.
    for (const std::string& uid : opened) LocationUnlocked.Guarded(uid);
}

ILocationManager::Uids LocationManager::GetListOfUnlockedLocations() {
    // Asking can raise LocationUnlocked. After a change of player, FollowPlayer has already filled
    // the list silently, so the new player's open cities are not announced here.
    if (const auto player = FollowPlayer()) RefreshUnlocked(true);
    return _unlocked;
}

void LocationManager::DebugUnlockLocation(const Location& location) {
    // The lock itself stays closed and IsLocationUnlocked does not change. The entry lasts because
    // a refresh does not remove locked cities, only those without a row.
    if (std::ranges::count(_unlocked, location.Uid()) == 0) _unlocked.push_back(location.Uid());
    LocationUnlocked.Guarded(location.Uid());
}

// Picks the unlocked city with the highest CityOrder. With orders 1, 2 and 5 open, where 5 is out
// of the globe, the answer is the city of order 2, or that of order 5 if includeOutGlobe is set.
// If none counts, it falls back to the lowest city on the globe, open or not, and then to the main
// progression.
std::string LocationManager::GetLastUnlockedLocation(bool includeOutGlobe) {
    const Uids unlocked = GetListOfUnlockedLocations();
    if (unlocked.empty()) return "";
    std::shared_ptr<const LocationConfig> last, first;
    for (const auto& [uid, row] : _config->Get<LocationConfig>()) {
        if (row->IsSideMapLocation) continue;
        const bool counts = std::ranges::count(unlocked, uid) > 0 && (includeOutGlobe || !row->IsOutGlobeLocation);
        if (counts && (!last || row->CityOrder > last->CityOrder)) last = row;
        if (!row->IsOutGlobeLocation && (!first || row->CityOrder < first->CityOrder)) first = row;
    }
    return last ? last->Uid : first ? first->Uid : LocationConstants::MainProgression;
}

// --- The order of the cities ---

int LocationManager::GetLocationOrder(std::string_view locationUid) const {
    const auto row = _config->Get<LocationConfig>(locationUid);
    return row ? row->CityOrder : 0;
}

int LocationManager::GetGlobeLocationOrder(std::string_view locationUid) const {
    int place = 0;
    for (const std::string& uid : _ordering->Locations()) {
        // Cities out of the globe take up no place. Of A, B and C with B out of the globe, A is 1,
        // C is 2 and B gives -1.
        if (_config->Get<LocationConfig>(uid)->IsOutGlobeLocation) continue;
        place++;
        if (uid == locationUid) return place;
    }
    return -1;
}

std::string LocationManager::GetLocationUidByOrder(int order) const {
    std::shared_ptr<const LocationConfig> first;
    for (const auto& [uid, row] : _config->Get<LocationConfig>()) {
        if (row->CityOrder == order) return uid;
        // Remembers the lowest order on the way, as the fallback when no row matches.
        if (!first || row->CityOrder <= first->CityOrder) first = row;
    }
    if (!first) {
        BDebug::LogError(LogCat::City, "LocationConfig have no locations");
        return LocationConstants::DefaultLocation;
    }
    BDebug::LogError(LogCat::City,
                     "LocationConfig doesn't contain location with order '{}'. Fallback to first location.", order);
    return first->Uid;
}

bool LocationManager::IsLocationAvailableForPreview(std::string_view locationUid) {
    if (const auto row = _config->Get<LocationConfig>(locationUid); row && row->IsComingSoon) return false;
    const std::string last = GetLastUnlockedLocation(true);
    // Only the city directly after the last open one qualifies: if that has order 4, order 5 does
    // and 6 does not. While the last open one is still the default location, no city qualifies.
    return last != LocationConstants::DefaultLocation && GetLocationOrder(locationUid) == GetLocationOrder(last) + 1;
}

// --- Cities that are finished ---

ILocationManager::Uids LocationManager::UnclaimedLocations() {
    return GetLocationsWithLocationPredicate([this](Location& place) {
        // Read from the record at each test, so a city claimed a moment ago is already left out.
        const auto& claimed = _player.lock()->PlayerDO().ClaimedLocations;
        return !place.IsSideMapLocation() && !place.IsOutGlobeLocation() && place.IsCompleted() &&
               std::ranges::count(claimed, place.Uid()) == 0;
    });
}

std::shared_ptr<Location> LocationManager::GetFirstUnclaimedLocation() {
    const Uids unclaimed = UnclaimedLocations();
    if (unclaimed.empty()) return nullptr;
    // The unclaimed list need not be sorted, so the lowest CityOrder is searched for.
    return GetLocationByUid(std::ranges::min(unclaimed, {}, [this](auto& uid) { return GetLocationOrder(uid); }));
}

std::string LocationManager::GetFirstUncompletedLocationUid() {
    const Uids open = GetLocationsWithLocationPredicate([](Location& place) { return !place.IsCompleted(); });
    if (!open.empty()) return open.front();
    if (_unlocked.empty()) return "";
    // With everything completed, the answer is the open place with the highest order. A place
    // without a row counts as 0 and so loses to the cities.
    return std::ranges::max(_unlocked, {}, [this](auto& uid) { return GetLocationOrder(uid); });
}

bool LocationManager::AreAllLocationsPassed() {
    const Uids unlocked = GetListOfUnlockedLocations();
    for (const auto& [uid, row] : _config->Get<LocationConfig>()) {
        if (row->IsComingSoon || DummyLocationGenerator::IsDummy(*row)) continue;
        if (std::ranges::count(unlocked, uid) == 0) return false;
        // Side maps and places out of the globe only have to be open. In the remaining cities a
        // single level at stage 0 is enough to answer no.
        if (row->IsSideMapLocation || row->IsOutGlobeLocation) continue;
        if (HasLevelsByPredicate(uid, [](auto& level) { return level.Stage == 0; })) return false;
    }
    return true;
}

}  // namespace Zelk
