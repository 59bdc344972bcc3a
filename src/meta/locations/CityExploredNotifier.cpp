/*
 * Subscribes to screen changes when the player is ready, and sets the badge anew at each arrival
 * on the episode screen.
 */
#include "core/context/GameHooks.h"
#include "hud/badges/GameNotificationManager.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/locations/LocationManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// The passport's badge counts the cities whose rewards can be claimed there, whenever the player comes home.
static void CountExploredCities(IContext& context) {
    const auto badges = context.Resolve<GameNotificationManager>();
    const auto locations = context.Resolve<LocationManager>();
    const auto wonders = context.Resolve<WondersManager>();
    // The lambda copies the three references, since it is called long after these locals are gone.
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(
        locations.Get(), [=](ScreenType screen, ScreensController*) {
            if (screen != ScreenType::EpisodeScreen) return;
            const auto isFinished = [&](const std::string& uid) { return wonders->IsCityFinished(uid); };
            const auto waiting = std::ranges::count_if(locations->UnclaimedLocations(), isFinished);
            // The count replaces the former one: of 3 unclaimed locations with 2 finished cities
            // it becomes 2. Zero is passed on too, so an old number doesn't stay.
            badges->Leaf("CityExplored").SetNotifier(int(waiting));
        });
}
GAME_HOOK(PlayerReady, Features, CountExploredCities);

}  // namespace Zelk
