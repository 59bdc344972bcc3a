/*
 * Keeps the record of an attempt while it is played and shows it as readable text. Moves are
 * appended to Records; boosters that the game places by itself are filed in AutoBoosters under the
 * index of the last record so far, so the two must be registered in the order in which they
 * happen. ToString tells of the whole attempt, TurnToString of one record with the boosters filed
 * under it.
 */
#include "match3/rules/replay/ReplayLevelSystem.h"

#include "core/log/BDebug.h"

#include <fmt/chrono.h>

namespace Zelk {

// Taps and swaps are told by their type; any other input is judged by its item alone. The item
// must be exactly one of the three, as a combination of them equals none.
static std::optional<PlayerAction> ActionOf(const PlayerInput& input) {
    if (input.Type == PlayerInputType::Tap) return PlayerAction::SingleTap;
    if (input.Type == PlayerInputType::DTap) return PlayerAction::DoubleTap;
    if (input.Type == PlayerInputType::Swap) return PlayerAction::Swap;
    if (input.Item == BoosterItem::Shovel) return PlayerAction::Booster;
    if (input.Item == BoosterItem::Vertical) return PlayerAction::VerticalBooster;
    if (input.Item == BoosterItem::Horizontal) return PlayerAction::HorizontalBooster;
    return std::nullopt;
}

// The direction matters only for the line breakers; the other names ignore it. Names must match to
// the letter, upper and lower case included.
static std::optional<AutoBoosterType> AutoBoosterOf(std::string_view booster, bool isVertical) {
    using enum AutoBoosterType;
    if (booster == "linecrush") return isVertical ? ColumnBreaker : LineBreaker;
    if (booster == "lineBreaker_butler") return isVertical ? ColumnBreakerButler : LineBreakerButler;
    if (booster == "bomb") return Bomb;
    if (booster == "bomb_butler") return BombButler;
    if (booster == "lightningstrike") return ColorBomb;
    if (booster == "colorBomb_butler") return ColorBombButler;
    if (booster == "propeller") return Propeller;
    if (booster == "propeller_butler") return PropellerButler;
    return std::nullopt;
}

void ReplayLevelSystem::RegisterPlayerMove(const NetRandomGenerationValues& random, const PlayerInput& input) {
    const auto action = ActionOf(input);
    if (!action) return BDebug::LogError(LogCat::Match3, "Unsupported player input type: {}", input.ToString());
    // One cell for each action and a second one for a swap, which is just what the binary form
    // writes for these actions.
    Records.push_back({*action, random, {input.First}});
    if (action == PlayerAction::Swap) Records.back().Positions.push_back(input.Second);
}

void ReplayLevelSystem::RegisterAppliedAutoBooster(const std::string& booster, std::optional<Coords> cell,
                                                   bool isVertical) {
    // No cell at all is not equal to OutOfGrid and passes; only a cell that is given and lies
    // outside is refused. The missing one is then stored as OutOfGrid.
    if (cell == Coords::OutOfGrid)
        return BDebug::LogError(LogCat::Match3, "Applied Booster {} is out of grid", booster);
    const Coords place = cell.value_or(Coords::OutOfGrid);
    const auto type = AutoBoosterOf(booster, isVertical);
    if (!type) {
        return BDebug::LogError(LogCat::Match3, "ReplaySystem: cannot register applied auto booster: {} at {}", booster,
                                place.ToString());
    }
    // With no record yet the key is 0, after three records it is 2. The cast comes before the
    // subtraction because size() is unsigned, and 0 - 1 would wrap to a huge number.
    AutoBoosters[std::max(0, int(Records.size()) - 1)].push_back({*type, place});
}

// --- For developers ---

static std::string BoostersText(const ReplayLevelSystem& replay, int key) {
    std::string text;
    // Looked up first, as at() would throw for a record without boosters, which is the usual case.
    if (!replay.AutoBoosters.contains(key)) return text;
    for (const auto& [type, cell] : replay.AutoBoosters.at(key)) {
        text += fmt::format("{} at [{},{}]; ", base::ToText(type), cell.X, cell.Y);
    }
    return text;
}

std::string ReplayLevelSystem::ToString() const {
    const auto flag = [](bool is) { return is ? "True" : "False"; };
    // The format below wants whole seconds; floor goes down for times before 1970 too.
    const std::time_t start = std::chrono::floor<std::chrono::seconds>(StartLevelUtc).time_since_epoch().count();
    std::string text = fmt::format("Replay data version: {}; Debug info: {}\n", Version, flag(HasDebugInfo));
    // Stages count from 0 inside and from 1 in the text.
    text += fmt::format("RandomSystem.Seed: {}\nLevel: {}.{}\n", RandomSeed, LevelUId, LevelStage + 1);
    text += fmt::format("Config hash: {}\nLevel hash: {}\n", ConfigHash, LevelHash);
    text += fmt::format("Start level UTC: {:%m/%d/%Y %H:%M:%S}\nGame Event: '{}\n", fmt::gmtime(start), GameEvent);
    text += fmt::format("Applied boosters: {}\nAction count: {}\n", BoostersText(*this, 0), Records.size());
    text += fmt::format("Assist System Win: {}\n", GetOnAimToWinSkillModifier);
    text += fmt::format("Assist System Lose: {}\n", GetOnAimToLoseSkillModifier);
    text += fmt::format("Assist System Aim At Winning Level: {}\n", flag(AimAtWinningLevel));
    return text + fmt::format("Initial Super Disco Ball Value: {}\n", InitialSuperDiscoBall);
}

std::string ReplayLevelSystem::TurnToString(size_t index) const {
    // An index beyond the last record throws std::out_of_range.
    const Record& record = Records.at(index);
    std::string text = fmt::format("{}. {}", index + 1, base::ToText(record.PlayerAction));
    for (const Coords cell : record.Positions) text += fmt::format(" [{},{}]", cell.X, cell.Y);
    if (record.PlayerAction == PlayerAction::AddedMoves) text += fmt::format(" {}", record.AddedMoves);
    if (record.PlayerAction == PlayerAction::SuperDiscoBall) text += fmt::format(" {}", record.SuperDiscoBall);
    const std::string boosters = BoostersText(*this, int(index));
    // Each booster ends with "; ", so the last two characters are cut off.
    return boosters.empty() ? text : text + "; " + boosters.substr(0, boosters.size() - 2);
}

}  // namespace Zelk
