#include "level/modals/LevelSuccessController.h"

#include "core/analytics/events/VantorFunnelEvent.h"
#include "level/modals/Offers.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensBuilder.h"

namespace Zelk {

MODAL(LevelSuccessNoLB, LevelSuccessController);

void LevelSuccessController::Init(IContext& context) {
    ModalsController::Init(context);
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
