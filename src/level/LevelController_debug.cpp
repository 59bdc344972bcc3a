/*
 * Lets a developer end the level in play, or change its moves, boosters and settings. Most of it
 * is handed straight to the running game, the reporter or the inventory, so a level has to be
 * shown. A forced result goes through the game's own DebugEnd.
 */
#include "engine/app/Clipboard.h"
#include "level/LevelController.h"
#include "level/debug/DebugMatch3Settings.h"

// What a developer can do to a level in play.
namespace Zelk {

void LevelController::ForceWin() {
    // A board that is already won is not won again: the call only skips ahead.
    if (Game().HasWon()) return Game().Skip();
    if (_attempt.isLevelEnded) return;
    _events->Tell(&IGameEventMatch3Manager::HandleDebugWin);
    Game().GetComponent<GridController>()->ForceFinishReveal();
    Game().DebugEnd(LevelOutcome::Win);
    _messages->TriggerEventNextFrame(LevelResultPredicted{
        LevelOutcome::Win, DebugMatch3Settings::IsDebugRecording(*Context), ScreensManager->TargetScreen()});
}

// It is booked like any loss: when the player has declined more moves.
void LevelController::ForceLose() {
    if (Game().GameEnded()) return;
    Game().GetComponent<GridController>()->ForceFinishReveal();
    Game().DebugEnd(LevelOutcome::Lose);
}

void LevelController::CollectGoals() { Game().DebugCompleteGoals(); }
void LevelController::GetReplayData() { engine::Clipboard::SetText(_reporter->GetReplayData()); }
void LevelController::SetCustomMoves(int moves) { Game().DebugSetMovesLeft(moves); }

void LevelController::ShowOutOfMoves() {
    // This opens the ordinary offer, so declining it really ends the attempt.
    if (!Game().GameEnded()) OfferMoreMoves(LevelOutcome::OutOfMoves);
}

std::vector<std::string> LevelController::GetEligibleBoosters() const {
    return LevelConfigExtension::TrueEligibleBoosts(*_level->Config);
}

void LevelController::SetCustomBoosterAmount(const std::string& boosterUid, int boosterCount) {
    Things().AddBooster(boosterUid, boosterCount);
    _messages->TriggerEvent(BoosterBoughtEvent{boosterUid, true});
}

void LevelController::SetSuperDiscoBallValue(float value) {
    auto& settings = Game().Player().Params().Settings;
    auto changed = std::make_shared<SimulationSettings>(*settings);  // a turn on another thread may read the old ones
    changed->SuperDiscoBall = value;
    // The reference reaches into the game's own parameters, so this swaps the pointer there.
    // Whoever still holds the old settings keeps them unchanged.
    settings = std::move(changed);
    // The new value is reported together with the random state at which it took effect.
    _reporter->RegisterSuperDiscoBallValueUpdate(Game().RandomState(), value);
}

void LevelController::DebugPlayFallGridAnimation() {
    _levelContext->Resolve<GridController>()->PlayFallGridOnGameLose(true);
    _messages->TriggerEvent(LevelExitFromOutOfMovesEvent{.IsDebug = true});
}

}  // namespace Zelk
