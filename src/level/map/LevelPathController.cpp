/*
 * Runs the map screen: it turns the location's levels into stops for the view, and celebrates a
 * win the player has just come back with. OnShow builds the stops, finds the won one and places
 * the guide; only when the transition is over does GoOn send the coins and walk the guide. `_won`
 * and `_current` are indices into `_stops`, which the view's markers share. Taps on a marker, the
 * play button and the end of the walk all meet in OpenLevel.
 */
#include "config/IConfig.h"
#include "config/tables/Match3.h"
#include "core/text/ILocalizationManager.h"
#include "engine/assets/Assets.h"
#include "level/map/LevelPathView.h"
#include "level/modals/StartLevelController.h"
#include "player/IPlayerManager.h"
#include "player/PlayerProfileLocal.h"
#include "ui/audio/AudioContextSettings.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

// Where the player chooses what to play.
class LevelPathController : public BaseScreensController<LevelPathView> {
protected:
    void OnShow() override;
    void OnTransitionCompleted() override;

private:
    void ShowStops();
    void FindWonLevel();
    void Greet();
    // Winning stop 4 while stop 5 is current gives true. Replaying stop 2 gives false, and so does
    // winning the last stop when all are passed, since it is then the current one itself.
    bool IsOneFurther() const { return _won && *_won + 1 == _current; }
    void OpenLevel(const std::string& levelUid);
    void OpenCurrentLevel() { OpenLevel(_stops[_current].LevelUid); }
    base::Async<> GoOn(size_t won);

    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<PlayerProfileLocal> _profile;
    std::vector<LevelPathView::Stop> _stops;
    size_t _current = 0;
    std::optional<size_t> _won;  // the player comes back from there, and has not seen what it has brought
};
SCREEN(EpisodeScreen, LevelPathController);

void LevelPathController::OnShow() {
    ScreensController::OnShow();
    _config = Context->Resolve<IConfig>();
    _playerManager = Context->Resolve<IPlayerManager>();
    _profile = Context->Resolve<PlayerProfileLocal>();
    View().LevelClicked.Add(this, &LevelPathController::OpenLevel);
    View().PlayClicked.Add(this, &LevelPathController::OpenCurrentLevel);
    ShowStops();
}

void LevelPathController::ShowStops() {
    auto location = _playerManager->CurrentLocation();
    // Empty when all is completed: then no marker gets Next, and `_current` moves on with each
    // stop the loop adds.
    const std::string next = location->IsCompleted() ? "" : location->GetLastUnlockedLevel();
    _stops.clear();
    for (const auto& state : location->GetLevelStates()) {
        const std::string uid(state->SourceUid.View());
        const auto row = _config->Get<ProgressionLevelConfig>(uid);
        // A level without a config row gets no stop, so indices count stops and not the location's
        // levels.
        if (!row) continue;
        const auto look = state->Stage > 0 ? LevelMarker::State::Passed
                          : uid == next    ? LevelMarker::State::Next
                                           : LevelMarker::State::Locked;
        // Who has passed them all stays at the last one.
        if (uid == next || next.empty()) _current = _stops.size();
        _stops.push_back(
            {uid, LevelConfigExtension::GetLevelName(*row), look, LevelConfigExtension::GetPaletteStage(*row)});
    }
    View().SetStops(_stops);
    FindWonLevel();
    // Before a walk the guide stands at the won stop, and GoOn takes him on from there.
    View().PlaceGuide(IsOneFurther() ? *_won : _current);
    View().SetPlayText(
        Context->Resolve<ILocalizationManager>()->getLocalizedTextWithArgs("LEVEL_NUMBER", {_stops[_current].Name}));
}

void LevelPathController::FindWonLevel() {
    _won.reset();
    LastLevelPlayedData last = _profile->GetLastLevelPlayedData();
    if (_profile->WasDataUsed() || !last.Win()) return;
    // Stored as used before anything is shown, so that the same win is not celebrated again on a
    // later visit.
    last.WasUsed = true;
    _profile->SetLastLevelPlayedData(last);
    for (size_t i = 0; i < _stops.size(); i++) {
        if (_stops[i].LevelUid == last.LevelUid) _won = i;
    }
    const auto row = _config->Get<ProgressionLevelConfig>(last.LevelUid);
    if (!_won || !row) return;
    const bool isReplay = !last.ProgressUpdate;
    const auto reward = RewardsUtility::RewardStringToDict(LevelConfigExtension::GetTrueReward(*row, isReplay));
    // No reward, or none under this key, means 0 coins, and FlyCoins then does nothing.
    const int* coins = reward ? reward->Find("regular") : nullptr;
    View().Wallet().SetCoinsOnTheirWay(coins ? *coins : 0);
}

void LevelPathController::OnTransitionCompleted() {
    AudioProxy::PlayMusic("Main");
    Greet();
    if (_won) GoOn(*_won);
}

// Not one who has just lost.
void LevelPathController::Greet() {
    const LastLevelPlayedData last = _profile->GetLastLevelPlayedData();
    if (!last.LevelUid.empty() && last.Lose()) return;
    const engine::Asset<AudioContextSettings> voice("Audio/MapVoiceoverContextSettings");
    AudioProxy::AddContext(*voice);
    AudioProxy::PlayRandomSound("VO_Opening_");
    AudioProxy::RemoveContext(*voice);
}

// The coins fly to the others, and the guide goes on to the next level.
base::Async<> LevelPathController::GoOn(size_t won) {
    // This is not awaited: the coins fly while the star grows and the guide walks.
    View().FlyCoins(won);
    if (!IsOneFurther()) co_return;
    co_await View().WalkGuide(won, _current);
    // The walk takes more than a second, in which the player may have left; the level window must
    // not open over another screen.
    const bool isHere = ScreensManager->GetCurrentController() == this && !ScreensManager->IsTransitionInProgress();
    if (isHere) OpenCurrentLevel();
}

void LevelPathController::OpenLevel(const std::string& levelUid) {
    // A second finger, or the guide at the end of his walk, must not change the level under a window that is open.
    if (Context->Resolve<IModalsManager>()->IsShowingAModal(true)) return;
    auto state = _playerManager->CurrentLocation()->GetLevelState(levelUid);
    // A uid for which the location has no state is treated like a locked level.
    if (!state || state->Type != int(LevelStateType::AvailableToPlay)) {
        return AudioProxy::PlaySound("GenericLockedButtonTap");
    }
    AudioProxy::PlaySound("Match3LevelButtonTap");
    auto& start = ModalsBuilder->CreateModalView<StartLevelController>(ModalsType::LevelStart);
    start.SetupAsStartLevel(levelUid);
    start.ShowModal();
}

}  // namespace Zelk
