/*
 * Moves the player's progress on by changing level states directly. PassLocation hands a location
 * to its active side map event, or else turns a count within a city into a count along the main
 * road. PassRoad and the city branch of PassEvent send each level through Pass and then save. Only
 * the road goes on to Report, which tells the profile, the locations, the trophies and the account
 * about the last level.
 */
#include "debug/progress/DebugStages.h"

#include "events/core/GameEventManager.h"
#include "events/sidemap/PopupCityGameEvent.h"
#include "player/IAccountManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/PlayerProfileLocal.h"
#include "social/settings/TrophiesValidator.h"

namespace Zelk {

void DebugStages::PassRoad(int count, Stage stage) {
    const auto players = _context->Resolve<IPlayerManager>();
    const auto road = _context->Resolve<ILocationManager>()->MainProgression();
    const auto levels = road->GetLevelStates();
    // A count beyond the end means the whole road; 0 or less does nothing.
    count = std::min(count, int(levels.size()));
    if (count < 1) return;

    base::Hold oneSave = players->HoldSaves();
    int stars = 0;
    for (int i = 0; i < count; i++) {
        // Must be read before Pass, which raises the stage. Each level still at stage 0 brings one
        // star, whatever stage is asked for: 5 levels with 3 of them new give 3 stars.
        stars += levels[size_t(i)]->Stage == 0;
        Pass(*road, *levels[size_t(i)], stage);
    }
    if (stars > 0) players->AddStar(stars);
    players->SetCurrentLocation(LocationConstants::MainProgression);
    // By now Pass has changed the level, so its new stage is reported. It counts as new if any
    // level of the stretch was new, not just the last.
    Report(*road, *levels[size_t(count) - 1], stars > 0);
    // Let go first, so that the save below is not held back as well.
    oneSave.LetGo();
    players->Save();
}

void DebugStages::PassEvent(SideMapGameEvent& event, int count, Stage stage) {
    if (!event.IsActive()) return;
    auto* cityEvent = dynamic_cast<PopupCityGameEvent*>(&event);
    if (!cityEvent) {
        while (event.CurrentRound() < count) {
            event.CompleteRound();
            event.AddScore(1, false);
        }
        return;
    }
    // The city is opened before it is asked for, and there may still be none.
    cityEvent->OpenCity();
    const auto city = cityEvent->City();
    if (!city) return;
    const auto levels = city->GetLevelStates();
    count = count < 0 ? int(levels.size()) : std::min(count, int(levels.size()));
    for (int i = 0; i < count; i++) Pass(*city, *levels[size_t(i)], stage);
    _context->Resolve<IPlayerManager>()->Save();
}

void DebugStages::PassLocation(const std::string& locationUid, int count, Stage stage) {
    for (SideMapGameEvent* event : ActiveSideMaps()) {
        if (event->RequiredLocationUid() == locationUid) return PassEvent(*event, count, stage);
    }
    const auto location = _context->Resolve<ILocationManager>()->GetLocationByUid(locationUid);
    if (!location || location->IsSideMapLocation() || !location->HasLevels()) return;
    // A city's levels are a stretch of the road.
    const auto levels = location->GetLevelStates();
    if (levels.empty()) return;
    // Turns a count into an index. With 10 levels, -1 and 25 both give 9, while 0 is raised to 1
    // and gives 0, so at least one level is passed.
    const size_t last = count < 0 ? levels.size() - 1 : size_t(std::clamp(count, 1, int(levels.size()))) - 1;
    const auto road = _context->Resolve<ILocationManager>()->MainProgression()->GetLevelStates();
    // An index of 41 on the road becomes a count of 42, so the levels that come before this city
    // are passed too.
    PassRoad(int(std::ranges::find(road, levels[last]) - road.begin()) + 1, stage);
}

std::vector<SideMapGameEvent*> DebugStages::ActiveSideMaps() const {
    std::vector<SideMapGameEvent*> maps;
    for (const auto& event : _context->Resolve<GameEventManager>()->TimedEvents()) {
        auto* map = dynamic_cast<SideMapGameEvent*>(event.get());
        if (map && map->IsActive()) maps.push_back(map);
    }
    // A fixed order, so that the choice of the first match does not hang on the order of the
    // events.
    std::ranges::sort(maps, {}, [](const SideMapGameEvent* map) { return map->Uid(); });
    return maps;
}

void DebugStages::Pass(Location& location, Location::LevelState& level, Stage stage) {
    if (level.POIMarkerState == int(POIMarkerStateType::Lock)) level.POIMarkerState = int(POIMarkerStateType::Unlock);
    level.Type = int(LevelStateType::AvailableToPlay);
    // Must come before the stage is raised, or a new level could no longer be told from one that
    // was already won.
    if (level.Stage == 0) location.IncWins();
    // The higher of the two stages is kept, so a level is never set back.
    location.SetLevelStateStage(level, std::max(int(stage), level.Stage), true);
    level.FinishAllStages = stage == Stage::Complete;
}

// As after a win, but the map has nothing to celebrate.
void DebugStages::Report(Location& location, const Location::LevelState& last, bool isNew) {
    const std::string levelUid(last.SourceUid.View());
    LastLevelPlayedData played;
    played.LastPlayedMarkerUid = played.AnimationsBaseLevelUid = played.LevelUid = levelUid;
    played.LevelOutcome = LevelOutcome::Win;
    played.LevelStage = last.Stage;
    played.Location = location.Uid();
    _context->Resolve<PlayerProfileLocal>()->SetLastLevelPlayedData(played);
    _context->Resolve<ILocationManager>()->OnLevelPassed(levelUid, isNew);
    ValidateTrophies(*_context, true);
    _context->Resolve<IAccountManager>()->UpdateRemoteUserProfileIfNeeded();
}

}  // namespace Zelk
