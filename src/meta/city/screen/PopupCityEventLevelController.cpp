/*
 * Leads the player out of a level of the pop-up city, to its map while the event runs and to the
 * episode screen once it has ended. A win is answered by WayBackToCity, which the level hook adds,
 * and the fallback by the controller; both ask ScreenAfterCityLevel, so they agree.
 */
#include "meta/city/screen/PopupCityEventLevelController.h"

#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "meta/city/PopupCity.h"

namespace Zelk {

SCREEN(PopupCityLevelScreen, PopupCityEventLevelController);

namespace {

// Also without a network: the city shows what the level has brought, and says why the player has to leave.
ScreenType ScreenAfterCityLevel(const PopupCity& city) {
    return city.IsGameEventEnded() ? ScreenType::EpisodeScreen : ScreenType::PopupCityScreen;
}

class WayBackToCity : public IGameEventMatch3Manager {
public:
    explicit WayBackToCity(base::Ref<PopupCity> city) : _city(std::move(city)) {}
    // Asked at the time of the call, so an event that ended during the level counts.
    ScreenType ScreenAfterWin() const override { return ScreenAfterCityLevel(*_city); }

private:
    base::Ref<PopupCity> _city;
};

void JoinCityLevel(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
    // Levels of other screens get no manager and keep their own way out.
    if (!HasAny(ScreenType::PopupCity, screen)) return;
    managers.AddManager(std::make_shared<WayBackToCity>(context.Resolve<PopupCity>()));
}
LEVEL_HOOK("pop-up city's map", JoinCityLevel);

}  // namespace

bool PopupCityEventLevelController::CanRetryLevelAfterLose() const {
    return !Context->Resolve<PopupCity>()->IsGameEventEnded();
}

void PopupCityEventLevelController::OnConfirmedLevelExitWithoutRetry() {
    if (LevelContext()) ShowFallbackScreen();
}

ScreenType PopupCityEventLevelController::FallbackScreen() const {
    return ScreenAfterCityLevel(*Context->Resolve<PopupCity>());
}

}  // namespace Zelk
