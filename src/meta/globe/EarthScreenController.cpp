/*
 * Opens the globe screen and acts on what the player does there. ShowGlobe works out whether the
 * newest open city still needs its route shown, and hands the screen either that move or nothing.
 * The controller passes the move to its view on showing, stores each city that the view reports as
 * the player's current one, and opens the map when the view asks for it. The HUD tab goes through
 * the same ShowGlobe.
 */
#include "config/tables/Map.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/bottom/HudTab.h"
#include "meta/globe/EarthScreen.h"
#include "meta/globe/EarthViewPresenter.h"
#include "meta/locations/LevelLocationManager.h"
#include "meta/locations/SafeMapOpener.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

class EarthScreenController : public BaseScreensController<EarthViewPresenter> {
public:
    void Setup(std::optional<EarthScreenLocationSelectionParam> arrival) { _locationUnlockParams = std::move(arrival); }

protected:
    void OnShow() override {
        ScreensController::OnShow();
        View().OnLocationChanged.Add(this, &EarthScreenController::OnChangeLocation);
        View().OnPlayLocation.Add(this, &EarthScreenController::OpenMapScreen);
        Context->Resolve<MessageDispatcher>()->AddListener(this, &EarthScreenController::LocationSelectedHandler);
        View().InitLocations(_locationUnlockParams);
    }
    void OnTransitionCompleted() override {
        AudioProxy::PlayMusic("Main");
        // True only for a real route between two different cities, so a plain visit brings up no
        // message about the connection.
        const bool moves =
            _locationUnlockParams && _locationUnlockParams->CurrentLocationUid != _locationUnlockParams->NewLocationUid;
        if (moves && !Connectivity::Reachable) Context->Resolve<GenericModalFactory>()->ShowNoConnectionModal();
    }
    void OnHide() override {
        Context->Resolve<MessageDispatcher>()->Unsubscribe(this);
        // The move belongs to one showing. Left in place, it would play again if the screen came
        // up without a new Setup.
        _locationUnlockParams.reset();
    }

private:
    void OnChangeLocation(const std::string& uid) { Context->Resolve<IPlayerManager>()->SetCurrentLocation(uid); }
    void LocationSelectedHandler(const LocationSelectedEvent&) { View().GoHome(); }
    void OpenMapScreen() { SafeMapOpener::Show(*Context, ScreenType::EpisodeScreen, "GlobeOpenMap"); }

    std::optional<EarthScreenLocationSelectionParam> _locationUnlockParams;
};
SCREEN(EarthScreen, EarthScreenController);

void ShowGlobe(IContext& context) {
    const auto players = context.Resolve<IPlayerManager>();
    const std::string newest = context.Resolve<ILocationManager>()->GetLastUnlockedLocation();
    const auto former = context.Resolve<LevelLocationManager>()->GetPrevLocation(newest);
    std::optional<EarthScreenLocationSelectionParam> arrival;
    // The mark is kept per city, "Globe_Rome" for a city "Rome", so each route is shown once.
    // Without a former city there is nowhere to draw from, and no mark is set.
    if (const std::string mark = "Globe_" + newest; former && !players->Player()->IsVisited(mark)) {
        // Marked and saved before the screen opens, so leaving the game during the flight does not
        // bring the route back.
        players->Player()->MarkAsVisited(mark);
        players->Save();
        arrival = EarthScreenLocationSelectionParam{former->Uid, newest};
    }
    context.Resolve<IScreensBuilder>()->ShowScreen<EarthScreenController>(ScreenType::EarthScreen, arrival);
}

static base::Async<> OpenWorldTab(IContext& context) {
    ShowGlobe(context);
    co_return;
}
HUD_TAB(Globe, {.open = OpenWorldTab});

}  // namespace Zelk
