/*
 * Runs the super boost from the meter to the bomb. Combinations reach OnCharged and lessons
 * UpdateProgress; if the meter grows, both end in OnGrown, which updates the panel and the board's
 * permission to use the boost. A tap goes through OnButton and UseSuperBoost to SendBomb, which
 * places the bomb with ExtraBoostersHelper; in bonus time the turn brings its own, and the meter
 * is just emptied. ResetOnRetry must run before anything can fill, as it reads the pairs and sets
 * _enabled.
 */
#include "level/boosters/SuperBoostSystem.h"

#include "config/tables/Boosters.h"
#include "core/analytics/events/VantorFunnelEvent.h"
#include "core/log/BDebug.h"
#include "level/hooks/HelpingHandsMessages.h"
#include "player/InventoryIds.h"
#include "ui/audio/AudioProxy.h"

#include <algorithm>

namespace Zelk {

static std::vector<SuperBoostMeter::Pair> ReadPairs(const IConfig& config) {
    std::vector<SuperBoostMeter::Pair> pairs;
    for (const auto& [uid, row] : config.Get<SuperBoostProgressConfig>()) {
        const auto first = base::Parse<TileSpeciality>(row->FirstSpeciality);
        const auto second = base::Parse<TileSpeciality>(row->SecondSpeciality);
        // Compares in order, so A with B and B with A are two pairs. Of two equal rows, the first
        // one met is kept.
        const auto isSame = [&](const auto& pair) { return pair.First == first && pair.Second == second; };
        if (first && second && std::ranges::none_of(pairs, isSame)) {
            pairs.push_back({*first, *second, row->ProgressAmount});
        } else {
            BDebug::LogError(LogCat::Config, "SuperBoostProgressConfig {} is skipped: its pair is unknown or repeated",
                             uid);
        }
    }
    return pairs;
}

static engine::Vec2 PlaceOf(const GridController& board, Coords cell) {
    return board.ToWorldPosition(TileMotionController::ToPoint(cell));
}

void SuperBoostSystem::InitializeByContext(IContext& context) {
    _game = context.Resolve<GameController>();
    _board = context.Resolve<GridController>();
    _extraBoosters = context.Resolve<ExtraBoostersHelper>();
    _panel = context.Resolve<SuperBoostPanelController>();
    _config = context.Resolve<IConfig>();
    _locks = context.Resolve<ILockManager>();
    _messages = context.Resolve<MessageDispatcher>();
    _localization = context.Resolve<ILocalizationManager>();
    _look = BoosterLook(context);
    BoardEvents& board = _game->Player().Events;
    board.SuperBoostCharged.Add(this, &SuperBoostSystem::OnCharged);
    board.UseSuperBoost.Add(this, &SuperBoostSystem::OnUsedInBonusTime);
    board.RainStarted.Add(this, &SuperBoostSystem::ResetProgress);
    _panel->Clicked.Add(this, &SuperBoostSystem::OnButton);
    _panel->Filled.Add(this, [this] { _game->Player().Events.Haptic(ImpactPreset::LightImpact); });
    _messages->AddListener<BoostDescriptionPanelEvent>(this,
                                                       [this](const auto& panel) { _panel->SetCalm(panel.isShown); });
    _messages->AddListener<HelpingHandsAnimateGridEvent>(this, [this](const auto&) { _panel->SetInteractable(false); });
}

void SuperBoostSystem::ResetOnRetry() {
    _meter = SuperBoostMeter(ReadPairs(*_config));
    // Read once for each reset: a lock that opens during an attempt counts from the next one.
    _enabled = !_locks->IsLocked(SuperBoostLockId, LockItemType::Booster);
    _isUsing = false;
    const float fillSpeed = _config->GetDefault<SuperBoostConfig>()->FillSpeed;
    _panel->ResetOnRetry(_enabled, fillSpeed > 0 ? fillSpeed : SuperBoostMeter::FillSpeed);
}

// --- Filling ---

void SuperBoostSystem::AddProgress(float amount, Coords from) {
    if (_enabled && _meter.Add(amount) > 0) OnGrown(TileMotionController::ToPoint(from));
}

void SuperBoostSystem::UpdateProgress(float value) {
    if (AllowedToUse()) return;
    const engine::Vec2 middle = _board->GetCenter();
    // The meter takes a step, not a target: from 0.25 to 0.75 it is given 0.5. The middle is cut
    // to a whole cell, as (4.5, 4.5) to (4, 4).
    AddProgress(value - CurrentProgress(), {int(middle.x), int(middle.y)});
}

// Two specials that go off together send the star from between them.
static engine::Vec2 MiddleOf(const ActionTryIncrementSuperBoost& used) {
    const Coords first = used.First.Coords, second = used.Second.Coords;
    // Without a second cell the first counts twice, so that halving gives it back: (2, 3) becomes
    // (4, 6) and then (2, 3) again. Cells (2, 3) and (4, 3) meet at (3, 3).
    return TileMotionController::ToPoint(first + (second == Coords::OutOfGrid ? first : second)) / 2;
}

// What wins the level comes too late for it.
void SuperBoostSystem::OnCharged(const ActionTryIncrementSuperBoost& used) {
    if (!SuperBoostMeter::Counts(used)) return;
    // Reported even if the level is already won, since it concerns a bomb from an earlier use and
    // not the filling.
    if (_meter.IsTileCreatedBySuperBoost(used.First.TileId) || _meter.IsTileCreatedBySuperBoost(used.Second.TileId)) {
        VantorFunnelEvent::UsedColorBombFromSuperBoost(_game->LevelUid());
    }
    // Add stands last because it changes the meter; the tests before it must be able to stop it.
    if (_enabled && !_game->HasWon() && _meter.Add(used) > 0) OnGrown(MiddleOf(used));
}

void SuperBoostSystem::OnGrown(engine::Vec2 from) {
    // Params hold a copy of this answer, which has to follow the meter; ResetProgress clears it
    // again.
    _game->Player().Params().CanUseSuperBoost = AllowedToUse();
    _panel->Fill(CurrentProgress(), _board->ToWorldPosition(from));
    if (AllowedToUse()) _messages->TriggerEventNextFrame(SuperBoostReadyEvent{});
}

// --- Using ---

void SuperBoostSystem::ResetProgress() {
    _meter.Reset();
    _game->Player().Params().CanUseSuperBoost = false;
    _panel->Empty();
}

// The turn has the colour bomb already, and the board shows how it comes.
void SuperBoostSystem::OnUsedInBonusTime(Coords cell) {
    ResetProgress();
    _messages->TriggerEvent(SuperBoostInvokedEvent{_game->RandomState(), cell});
}

void SuperBoostSystem::OnButton() {
    if (!_enabled) {
        AudioProxy::PlaySound("GenericLockedButtonTap");
        return _panel->Explain(_look.LockedText(SuperBoostLockId, _game->LevelUid()));
    }
    // While a use waits for a swap the input is locked, so without _isUsing a second tap would
    // bring up the hint.
    if (_isUsing || _game->GameEnded()) return;
    if (!AllowedToUse() || _game->IsInputLocked()) {
        return _panel->Explain(_localization->getLocalizedText("SUPER_BOOST_HINT"));
    }
    // Asked before anything is locked or emptied, so finding no cell leaves the meter full.
    const auto cell = _extraBoosters->GetCellPosForBooster(InventoryBoosters::LightningStrikeBooster);
    if (!cell) return BDebug::LogError(LogCat::Match3, "Cannot use superboost now (no room for a color-bomb)");
    UseSuperBoost(*cell);
}

base::Async<> SuperBoostSystem::UseSuperBoost(Coords cell) {
    // The number changes with a new attempt, which tells this coroutine after a wait that its
    // board is gone.
    const int attempt = _game->AttemptNumber();
    const auto isOn = [&] { return _game && _game->AttemptNumber() == attempt; };
    _game->LockInput(true);
    // A swap under way may be the last move, and then the boost is kept.
    _isUsing = true;
    while (isOn() && _game->IsSwapping()) co_await base::NextFrame();
    _isUsing = false;
    if (!isOn() || _game->GameEnded()) co_return;
    _game->MarkBoosterUsed();
    ResetProgress();
    _messages->TriggerEvent(SuperBoostInvokedEvent{_game->RandomState(), cell});
    co_await SendBomb(cell);
}

base::Async<> SuperBoostSystem::TriggerSupperBoostOnReplay(Coords cell) {
    // This is no coroutine itself: the lock and the reset happen at the call, before the returned
    // task is awaited.
    _game->LockInput(true);
    ResetProgress();
    return SendBomb(cell);
}

// The board is locked until the bomb stands.
base::Async<> SuperBoostSystem::SendBomb(Coords cell) {
    const int attempt = _game->AttemptNumber();
    const auto isOn = [&] { return _game && _game->AttemptNumber() == attempt; };
    co_await _panel->FlyTo(PlaceOf(*_board, cell));
    if (!isOn()) co_return;

    _game->Player().Events.Haptic(ImpactPreset::MediumImpact);
    AutoBoostInstance bomb{InventoryBoosters::LightningStrikeBooster, cell};
    auto placed = co_await _extraBoosters->PlaceBooster(bomb);
    bomb.CellPos.reset();  // a swap that was still under way may have taken its cell
    // The second try names no cell and takes whichever one the search finds.
    if (!placed && isOn()) placed = co_await _extraBoosters->PlaceBooster(bomb);
    if (!isOn()) co_return;
    // By this id OnCharged later recognises the bomb as one from the super boost.
    if (placed) _meter.RegisterSuperBoostTile(_game->Player().Level().grid.GetCell(*placed->CellPos)->Tile.Id);
    // Opens the board again unless the game ended meanwhile. The returns above skip this, as the
    // lock is then no longer this attempt's to change.
    _game->LockInput(_game->GameEnded());
}

}  // namespace Zelk
