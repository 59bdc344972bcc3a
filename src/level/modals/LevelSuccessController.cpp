#include "level/modals/LevelSuccessController.h"

#include "core/analytics/events/VantorFunnelEvent.h"
#include "hud/frame/IHudEvents.h"
#include "level/modals/Offers.h"
#include "player/IPlayerManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

MODAL(LevelSuccessNoLB, LevelSuccessController);

void LevelSuccessController::Init(IContext& context) {
    ModalsController::Init(context);
    _services = &context;
    _config = context.Resolve<IConfig>();
    _localization = context.Resolve<ILocalizationManager>();
}

void LevelSuccessController::SetupLevel(const Level& level, int score) {
    _levelUid = level.LevelUid();
    _result = {.LevelName = level.LevelName(),
               .Difficulty = DifficultyOf(*_localization, level),
               .PaletteStage = level.PaletteStage(),
               .HasStar = !level.GetStageCurrency().empty(),
               .Score = score,
               .Rewards = RewardsOf(*_config, level)};
    const auto events = _services->Find<IHudEvents>();
    const bool isOnSideMap = events && ScreensManager->GetCurrentScreenType() == ScreenType::SideMapLevelScreen;
    if (const auto event = isOnSideMap ? events->GetCurrentSideMapEvent() : std::nullopt) {
        _result.LocationName = event->name;
        _result.LocationFlag = event->uid + "_FlagSprite";
    } else {
        const auto location = _services->Resolve<IPlayerManager>()->CurrentLocation();
        _result.LocationName = location->LocalizedName(*_localization);
        _result.LocationFlag = location->Flag();
    }
}

void LevelSuccessController::PlayOpenningSound() { AudioProxy::PlaySound("LevelSuccessPopupAppearing"); }

void LevelSuccessController::OnShow() {
    ModalsController::OnShow();
    AudioProxy::PlayMusic("LevelSuccess", false);
    VantorFunnelEvent::LevelWinScreen(_levelUid);
    View().Setup(_result);
    View().OnExitButtonClicked.Add(this, &LevelSuccessController::GoOn);
    View().OnCloseClicked.Add(this, &LevelSuccessController::GoOn);
}

void LevelSuccessController::OnPostHide() { VantorFunnelEvent::LevelWinNextButtonTap(_levelUid); }

void LevelSuccessController::GoOn() {
    AudioProxy::PlaySound("PlayNext");
    Hide();
    ScreensBuilder->ShowScreen(ScreenType::EpisodeScreen);
}

}  // namespace Zelk
