#include "core/context/GameHooks.h"
#include "hud/badges/GameNotificationManager.h"
#include "meta/locations/LocationManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// The passport's badge counts the places whose rewards wait, whenever the player comes home.
static void CountExploredCities(IContext& context) {
    const auto badges = context.Resolve<GameNotificationManager>();
    const auto locations = context.Resolve<LocationManager>();
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(
        locations.Get(), [=](ScreenType screen, ScreensController*) {
            if (screen == ScreenType::EpisodeScreen)
                badges->Leaf("CityExplored").SetNotifier(locations->GetUnclaimedLocationsCount());
        });
}
GAME_HOOK(PlayerReady, Features, CountExploredCities);

}  // namespace Zelk
