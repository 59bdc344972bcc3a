/*
 * Shows what a won level has brought and leads to the episode screen once closed. SetupLevel must
 * come before the modal is shown, because OnShow reads the level.
 */
#include "level/LevelSuccessController.h"

#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensBuilder.h"

namespace Zelk {

MODAL(LevelSuccessNoLB, LevelSuccessController);

void LevelSuccessController::Init(IContext& context) {
    ModalsController::Init(context);
    _config = context.Resolve<IConfig>();
}

void LevelSuccessController::PlayOpenningSound() { AudioProxy::PlaySound("LevelSuccessPopupAppearing"); }

void LevelSuccessController::OnShow() {
    ModalsController::OnShow();
    AudioProxy::PlayMusic("LevelSuccess", false);
    std::vector<LevelSuccessViewPresenter::Reward> rewards;
    for (const auto& [uid, count] : _level->RewardsDictionary) {
        const auto resource = _config->Get<ResourcesConfig>(uid);
        const auto booster = _config->Get<BoosterConfig>(uid);
        // A resource's icon comes first, then a booster's thumbnail; a uid found in neither table
        // stands for itself.
        rewards.push_back({resource ? resource->Icon : booster ? booster->Thumbnail : uid, count});
    }
    View().Setup(_level->Config->Name, rewards);
    // The button only hides the modal; OnHide does the rest, so other ways of closing end the
    // same.
    View().OnExitButtonClicked.Add(this, &LevelSuccessController::Hide);
}

// However it is closed, the way leads on.
void LevelSuccessController::OnHide() {
    ModalsController::OnHide();
    AudioProxy::PlaySound("PlayNext");
    ScreensBuilder->ShowScreen(ScreenType::EpisodeScreen);
}

}  // namespace Zelk
