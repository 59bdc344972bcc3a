#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "player/IAccountManager.h"
#include "player/ILocationManager.h"

namespace Zelk {

class ILockManager;
class IScreensManager;
class LevelsOrderingManager;

// A level and its place. The name does not tell two apart.
struct LevelLocationInfo {
    std::string LevelUid, LocationUid, LevelName;
    bool operator==(const LevelLocationInfo& other) const {
        return LevelUid == other.LevelUid && LocationUid == other.LocationUid;
    }
};

// Joins each place's row with its record in the save, and notices when one opens.
class LocationManager : public base::Service, public ILocationManager, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;
    // The locks come with the player's services. Until then no city is open.
    void Init(IContext& playerContext);

    std::shared_ptr<Location> GetLocationByUid(std::string_view uid) override;
    std::shared_ptr<PBGame::LevelState> GetLevelState(std::string_view levelUid) override;
    bool IsLocationUnlocked(std::string_view uid) override;
    Uids GetListOfUnlockedLocations() override;
    std::string GetLastUnlockedLocation(bool includeOutGlobe = false) override;
    std::shared_ptr<Location> GetPopupCity() override;

    // The place of an event is open while it is registered. One that is out of the globe too is the pop-up city.
    void RegisterLocation(std::shared_ptr<Location> location);
    void UnregisterLocation(const std::shared_ptr<Location>& location);
    void DebugUnlockLocation(const Location& location);

    std::string GetLocationUidByLevelUid(std::string_view levelUid) const;
    std::shared_ptr<Location> GetLocationByLevelUid(std::string_view levelUid);

    // No level has been given a hash code so far.
    bool HasLevelLocationByHashcode(int) const { return false; }
    LevelLocationInfo GetLevelLocationByHashCode(int hashCode) const;

    // --- The order of the cities ---
    int GetLocationOrder(std::string_view locationUid) const;       // 0 if it is unknown
    int GetGlobeLocationOrder(std::string_view locationUid) const;  // from 1; -1 if it is not on the globe
    std::string GetLocationUidByOrder(int order) const;
    bool IsLocationAvailableForPreview(std::string_view locationUid);
    // The locked city that the player wanted to enter last. No city has levels, so home shows the scene in progress.
    std::string PreviewedLocation;

    // --- Cities that are finished ---
    Uids UnclaimedLocations();
    int GetUnclaimedLocationsCount() { return int(UnclaimedLocations().size()); }
    std::shared_ptr<Location> GetFirstUnclaimedLocation();
    std::string GetFirstUncompletedLocationUid();
    bool AreAllLocationsPassed();

private:
    std::shared_ptr<Player> FollowPlayer();
    void CompleteRecords(Player& player);
    void OnConfigUpdated(const ConfigUpdate& update);
    void RefreshUnlocked(bool announce);
    std::shared_ptr<Location> MakeLocation(const std::string& uid, Player& player);

    base::Ref<IConfig> _config;
    base::Ref<IAccountManager> _accounts;
    base::Ref<LevelsOrderingManager> _ordering;
    base::Ref<ILockManager> _lockManager;
    base::Ref<IScreensManager> _screens;
    std::weak_ptr<Player> _player;  // whose places these are
    base::OrderedMap<std::string, std::shared_ptr<Location>> _locationsCache, _eventLocations;
    Uids _unlocked;
};

}  // namespace Zelk
