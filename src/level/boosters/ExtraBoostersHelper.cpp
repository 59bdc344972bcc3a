/*
 * Puts boosters on the board without the player aiming them. SettleExtraBoosters places them one
 * by one through PlaceBooster or, if they do not all fit, hands the whole list to Postpone.
 * Postponed ones stand at the same index in _pending and in the board's PendingBoosters, and
 * OnTurn takes them out of both once a turn reports them placed. GetCellPosForBooster shares the
 * search but leaves the board alone.
 */
#include "level/boosters/ExtraBoostersHelper.h"

#include "base/Random.h"
#include "config/tables/Boosters.h"
#include "core/log/BDebug.h"
#include "match3/rules/search/AutoBoosterInputFactory.h"

namespace Zelk {

static constexpr double secondsBetween = 0.22;

void ExtraBoostersHelper::InitializeByContext(IContext& context) {
    _game = context.Resolve<GameController>();
    _config = context.Resolve<IConfig>();
    _messages = context.Resolve<MessageDispatcher>();
    _holder = context.Resolve<LevelHolder>();
    _tutorial = context.Find<ITutorialPlaybackController>();
    _game->Player().SimulationStarted.Add(this, &ExtraBoostersHelper::OnTurn);
}

std::optional<BoosterItem> ExtraBoostersHelper::ItemOf(const std::string& booster) const {
    const auto row = _config->Get<BoosterConfig>(booster);
    const auto item = row ? base::Parse<BoosterItem>(row->EnumName) : std::nullopt;
    // A uid without a row, an EnumName that does not parse and an item whose input ends the
    // simulation are all refused.
    if (item && !PlayerInputItemSingleCell(*item, {}).ShouldEndSimulation()) return item;
    BDebug::LogError(LogCat::Match3, "Trying to apply equipped autoBoost, but '{}' is none", booster);
    return std::nullopt;
}

bool ExtraBoostersHelper::CanPlaceAllBoosters(size_t count) const {
    // A lesson counts on the board that was drawn for it.
    const Level& level = *_holder->level;
    if (_tutorial && _tutorial->IsLevelBusyWithTutorial(level.LevelUid(), level.State->Stage)) return false;
    return AutoBoosterInputFactory::CanPlaceAllExtraBoosters(_game->Player().Level().grid, int(count));
}

std::optional<PlayerInput> ExtraBoostersHelper::FindInput(const AutoBoostInstance& booster,
                                                          bool useSpecialCheck) const {
    const auto item = ItemOf(booster.Name);
    if (!item) return std::nullopt;
    const PendingBooster wanted{*item, booster.CellPos.value_or(Coords::OutOfGrid), std::nullopt};
    // Setting the lowest bit keeps the seed from being 0: a draw of 6 becomes 7, and 7 stays 7.
    RandomSystem random(base::Random::Shared().Next() | 1);  // the turns have their own
    // The last two flags are opposites: GetCellPosForBooster searches with the special check and
    // PlaceBooster without it, so the two may settle on different cells.
    const auto inputs = AutoBoosterInputFactory::GetInputForAutoBoost({&wanted, 1}, _game->Player().Level().grid,
                                                                      *_game->Player().Params().Settings, random,
                                                                      random, useSpecialCheck, !useSpecialCheck);
    if (inputs.IsEmpty()) return std::nullopt;
    return inputs[0].Input;
}

std::optional<Coords> ExtraBoostersHelper::GetCellPosForBooster(const std::string& booster) const {
    const auto input = FindInput({booster}, true);
    // The trial run catches an input that would do nothing: an empty record counts as no cell.
    if (!input || !_game->Player().SimulateSync(*input)->record.IsNotEmpty()) return std::nullopt;
    return input->First;
}

base::Async<std::optional<AutoBoostInstance>> ExtraBoostersHelper::PlaceBooster(AutoBoostInstance booster) {
    const auto input = FindInput(booster, false);
    if (!input) co_return std::nullopt;
    const bool isPlaced = co_await _game->Place(*input);
    if (!isPlaced) co_return std::nullopt;
    booster.CellPos = input->First;
    // The direction is read back for line breakers; other items keep IsHorizontal as the caller
    // passed it.
    if (HasAny(input->Item, BoosterItem::CreateLineBreaker | BoosterItem::CreateLineBreakerButler)) {
        booster.IsHorizontal = input->Direction == SimplifiedDirections::Horizontal;
    }
    co_return booster;
}

base::Async<> ExtraBoostersHelper::SettleExtraBoosters(std::vector<std::string> boosters, bool spend) {
    if (boosters.empty()) co_return;
    if (!CanPlaceAllBoosters(boosters.size())) co_return Postpone(boosters, spend);
    const int attempt = _game->AttemptNumber();
    for (const std::string& name : boosters) {
        // Compares addresses, not names, so the same booster listed twice still gets its pause.
        // Three boosters take two pauses, 0.44 s.
        if (&name != &boosters.front()) co_await base::Seconds(secondsBetween);
        // During the pause the game may have gone or a new attempt begun, and the names left over
        // were meant for the old board.
        if (!_game || _game->AttemptNumber() != attempt) co_return;
        auto placing = PlaceBooster({name});
        const auto placed = co_await placing;
        if (placed) _messages->TriggerEvent(EquippedAutoBoostAppliedEvent{*placed, spend});
    }
}

void ExtraBoostersHelper::Postpone(const std::vector<std::string>& boosters, bool spend) {
    auto& waiting = _game->Player().Params().PendingBoosters;
    PendingAutoBoosterAddedEvent message;
    for (const std::string& name : boosters) {
        const auto item = ItemOf(name);
        // What is skipped here must stay out of both lists, or the indexes that OnTurn receives
        // would point at the wrong entries.
        if (!item || waiting.IsFull()) continue;
        waiting.Add({*item, Coords::OutOfGrid, std::nullopt});
        _pending.push_back({name, spend});
        message.boosters.push_back({name});
    }
    _messages->TriggerEvent(message);
}

void ExtraBoostersHelper::OnTurn(const ComputedTurn& turn) {
    if (_pending.empty()) return;
    std::vector<ActionPlaceBooster> placed;
    for (int i = 0; i < turn.record.Actions.Count(); i++) {
        if (const auto* action = turn.record.Actions.As<ActionPlaceBooster>(i)) placed.push_back(*action);
    }
    // Highest index first, so that erasing does not move those still to come: with 0 and 2 placed,
    // erasing 0 first would turn the old 2 into 1.
    std::ranges::sort(placed, std::greater(), &ActionPlaceBooster::Index);
    for (const ActionPlaceBooster& action : placed) {
        const Pending booster = _pending.at(size_t(action.Index));
        _pending.erase(_pending.begin() + action.Index);
        _game->Player().Params().PendingBoosters.RemoveAt(action.Index);
        _messages->TriggerEvent(EquippedAutoBoostAppliedEvent{{booster.name, Coords(action.CellPos)}, booster.spend});
    }
}

}  // namespace Zelk
