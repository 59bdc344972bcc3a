#pragma once

#include "base/Event.h"
#include "player/Location.h"

#include <functional>

namespace Zelk {

namespace LocationConstants {
// Holds "level1", "level2" … An empty uid means the same.
inline constexpr const char* MainProgression = "MainProgression";
inline constexpr const char* DefaultLocation = "airport";
inline constexpr const char* SpecialLocation = "special";  // in a link or an action: wherever the player is
}  // namespace LocationConstants

// The places of the travel world, and the state of every level. Keep no Location: another takes its place with a new
// table or a new player.
class ILocationManager {
public:
    using Uids = std::vector<std::string>;
    virtual ~ILocationManager() = default;

    // A level was won: its state (null if it has none), nextStageReached.
    base::Event<std::shared_ptr<PBGame::LevelState>, bool> LevelPassed;
    base::Event<const std::string&> LocationUnlocked;
    base::Event<> LocationsDataUpdated;  // they are those of another player now
    std::string LastStartedLevelUidThisSession;

    virtual std::shared_ptr<Location> GetLocationByUid(std::string_view uid) = 0;  // null if there is no such place
    virtual std::shared_ptr<PBGame::LevelState> GetLevelState(std::string_view levelUid) = 0;  // null if it has none
    virtual bool IsLocationUnlocked(std::string_view uid) = 0;
    // Both first announce the places that have opened meanwhile.
    virtual Uids GetListOfUnlockedLocations() = 0;
    virtual std::string GetLastUnlockedLocation(bool includeOutGlobe = false) = 0;
    // The city of an event, from the moment at which the change to one of its screens begins; null otherwise.
    virtual std::shared_ptr<Location> GetPopupCity() = 0;

    void OnLevelPassed(const std::string& levelUid, bool nextStageReached);
    void CheckForUnlockedLocation() { GetListOfUnlockedLocations(); }

    std::shared_ptr<Location> MainProgression() { return GetLocationByUid(LocationConstants::MainProgression); }
    int GetLevelStage(std::string_view levelUid);  // 0 if it has no state
    int GetTotalLevelsAtStage(std::string_view locationUid, int stage);
    int GetTotalLevelsAtMinStage(std::string_view locationUid, int stage);
    int GetTotalWins(std::string_view locationUid);
    int GetTotalLoses(std::string_view locationUid);
    std::string GetHighestPassedLevelUid(std::string_view locationUid);
    bool IsSideMapLocation(std::string_view locationUid);   // also if it is unknown
    bool IsOutGlobeLocation(std::string_view locationUid);  // likewise

    // Among the unlocked places.
    using LevelTest = std::function<bool(const PBGame::LevelState&)>;
    bool HasLevelsByPredicate(std::string_view locationUid, const LevelTest& test);
    Uids GetLocationsWithPredicate(const LevelTest& test);
    Uids GetLocationsWithLocationPredicate(const std::function<bool(Location&)>& test);
    int GetUnlockedLocationsCount(bool includeOutGlobe);
    int GetCompletedLocationsCount();
};

}  // namespace Zelk
