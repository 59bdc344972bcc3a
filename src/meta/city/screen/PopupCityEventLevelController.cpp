#include "meta/city/screen/PopupCityEventLevelController.h"

#include "core/device/Connectivity.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "meta/city/PopupCity.h"

namespace Zelk {

SCREEN(PopupCityLevelScreen, PopupCityEventLevelController);

namespace {

ScreenType ScreenAfterCityLevel(const PopupCity& city) {
    const bool canEnter = Connectivity::Reachable && !city.IsGameEventEnded();
    return canEnter ? ScreenType::PopupCityScreen : ScreenType::EpisodeScreen;
}

class WayBackToCity : public IGameEventMatch3Manager {
public:
    explicit WayBackToCity(base::Ref<PopupCity> city) : _city(std::move(city)) {}
    ScreenType ScreenAfterWin() const override { return ScreenAfterCityLevel(*_city); }

private:
    base::Ref<PopupCity> _city;
};

void JoinCityLevel(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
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
