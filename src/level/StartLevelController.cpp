/*
 * Runs the dialog that stands before a level, both for a first start and for another try. One of
 * the two setup methods has to come before the dialog is shown, as OnShow() fills the view from
 * what they stored. Taps on boosters change what is equipped in the inventory, and the row is
 * drawn again from there. Play() and OnHide() share _isAnswered, which tells going on to the level
 * from closing the dialog.
 */
#include "level/StartLevelController.h"

#include "level/BoosterLook.h"
#include "level/LevelStarter.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

MODAL(LevelStart, StartLevelController);

void StartLevelController::Init(IContext& context) {
    ModalsController::Init(context);
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
    _livesManager = context.Resolve<ILivesManager>();
    _boosterManager = context.Resolve<IBoosterManager>();
    _loader = context.Resolve<ILevelLoader>();
    _starter = context.Resolve<LevelStarter>();
    _texts = context.Resolve<IFloatingTextManager>();
}

void StartLevelController::SetupAsStartLevel(std::string levelUid) {
    _levelUid = std::move(levelUid);
    // Play() and OnHide() go by these fields, so what an earlier retry left behind must go.
    _level = nullptr;
    _retry = _exit = nullptr;
}

void StartLevelController::SetupAsRetryLevel(std::shared_ptr<Level> level, base::Delegate<> retry,
                                             base::Delegate<> exit) {
    // The uid is read before the move, which leaves the pointer null.
    _levelUid = level->LevelUid();
    _level = std::move(level);
    _retry = std::move(retry);
    _exit = std::move(exit);
}

void StartLevelController::OnShow() {
    ModalsController::OnShow();
    _isAnswered = false;
    View().PlayButtonClicked.Add(this, &StartLevelController::Play);
    View().BoosterClicked.Add(this, &StartLevelController::OnBooster);
    SetupView();
}

base::Async<> StartLevelController::SetupView() {
    const std::string uid = _levelUid;
    auto level = _level;
    if (!level) level = co_await _loader->LoadLevel(uid);
    // Loading may take a while: by now the dialog can be closed or set up for another level, and
    // then this result is dropped.
    if (uid != _levelUid || !IsVisible()) co_return;
    View().SetupLevelData({level->Config->Name, level->PaletteStage(), bool(_level)});
    View().SetupGoals(GoalViewHelper::GetGoalsViewData(level->Goals, level->Goals));
    ShowBoosters();
}

void StartLevelController::ShowBoosters() {
    const auto row = _config->Get<ProgressionLevelConfig>(_levelUid);
    View().SetupBoosters(LookUpBoosters(LevelConfigExtension::TrueStartupBoosts(*row), *_config,
                                        _playerManager->Player()->Inventory(), *_boosterManager));
}

void StartLevelController::OnBooster(const BoosterViewData& booster) {
    Inventory& inventory = _playerManager->Player()->Inventory();
    const std::string uid = booster.Uid;
    // Comes first, so that a chosen booster is put back whatever its state is.
    if (booster.IsChosen) {
        inventory.UnequipAutoBooster(uid);
    } else if (booster.ItsState == BoosterViewData::State::Infinite) {
        _boosterManager->EquipInfiniteBooster(uid);
    } else if (booster.ItsState == BoosterViewData::State::NonEmpty) {
        inventory.EquipAutoBooster(uid);
    } else {
        AudioProxy::PlaySound("GenericLockedButtonTap");
        _texts->ShowFloatingText("BOOSTER_NONE_LEFT");
        return;
    }
    AudioProxy::PlaySound("EnablingPowerup");
    ShowBoosters();
}

void StartLevelController::Play() {
    if (_isAnswered) return;
    if (!_livesManager->CanPlayLevel()) {
        ModalsBuilder->CreateModalView(ModalsType::MapNoMoreLives).ShowModal();
        return;
    }
    // Set before Hide(), or OnHide() would take this for a cancel, unequip the boosters and call
    // _exit.
    _isAnswered = true;
    AudioProxy::PlaySound("LevelGOButtonTap");
    const auto retry = _retry;
    Hide();
    if (retry) {
        retry();
    } else {
        _starter->StartLevel(_levelUid);
    }
}

void StartLevelController::OnHide() {
    ModalsController::OnHide();
    // True after Play(), when the boosters stay equipped for the level. The exchange also makes a
    // second hide without a new show do nothing.
    if (std::exchange(_isAnswered, true)) return;
    _playerManager->Player()->Inventory().UnequipAllAutoBoosters();
    if (const auto exit = _exit) exit();
}

}  // namespace Zelk
