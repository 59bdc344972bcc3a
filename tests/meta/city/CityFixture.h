/*
 * Opens a city event for tests, brings the player into it and waits until its screen or map is
 * ready. A test calls OpenCity first, then EnterCity, and uses the map helpers after that, since
 * they reach through the screen that is shown. The remaining time is a field which the event reads
 * through a callback, so a test can end the event at any moment.
 */
#pragma once

#include "level/LevelFixture.h"
#include "meta/city/PopupCity.h"
#include "meta/city/markers/LevelMarkerManager.h"
#include "meta/city/screen/PopupCityScreenController.h"
#include "meta/city/wonders/WondersManager.h"
#include "player/Player.h"

namespace Zelk {

// A player at home, early enough in his journey that no other feature speaks up, and an event that the test controls.
class CityFixture : public LevelFixture {
protected:
    void SetUp() override { StartFrom(5); }

    std::shared_ptr<Location> OpenCity(int levelsPassed, bool needsConnection = false) {
        auto record = std::make_shared<PBGame::PBLocation>();
        record->UId = "amsterdam";
        // The second argument shares ownership of the record while pointing at its level states,
        // so these live as long as either is held.
        auto city = Service<PopupCity>()->Open(
            record, {record, &record->LevelStates},
            {.secondsLeft = [this] { return secondsLeft; }, .kickOutIfNoNetworkConnection = needsConnection});
        for (int number = 1; number <= levelsPassed; number++) Pass(*city, number);
        return city;
    }
    // The level must exist, as its state is dereferenced; number 3 stands for "amsterdam3".
    static void Pass(Location& city, int number) {
        city.SetLevelStateStage(*city.GetLevelState("amsterdam" + std::to_string(number)), 1);
    }
    bool EnterCity() {
        Service<PopupCity>()->Enter();
        return IsAt(ScreenType::PopupCityScreen);
    }
    // A screen counts once it is shown and the transition to it is over, so that pushes do not
    // land in between.
    bool IsAt(ScreenType screen, double seconds = 15) {
        return WaitUntil([&] { return !Screens().IsTransitionInProgress() && Screens().ShownScreen() == screen; },
                         seconds);
    }
    bool MapRests() {
        // The order matters: CityScreen may be asked only when the city is the screen shown.
        return IsAt(ScreenType::PopupCityScreen) && WaitUntil([&] { return !CityScreen().IsFlowInProgress(); }, 30);
    }

    PopupCityScreenController& CityScreen() {
        // The cast to a reference throws if another screen is shown.
        return dynamic_cast<PopupCityScreenController&>(*Screens().ShownController());
    }
    LocationController& Map() { return CityScreen().MapView().Map(); }
    bool HasMarker(int number) { return Map().Markers().GetLevelMarker("amsterdam" + std::to_string(number)); }
    base::Ref<WondersManager> Wonders() { return Service<WondersManager>(); }
    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }

    double secondsLeft = 1000;
};

}  // namespace Zelk
