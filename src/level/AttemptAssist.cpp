/*
 * Settles which assist rules an attempt at a level follows, what percentage of attempts should be
 * won, and whether this one aims at a win. The constructor reads the tables, DecideAim then draws
 * the aim, and the call operator turns the progress of the board into parameters for a turn.
 * Before DecideAim the aim is at a win.
 */
#include "level/AttemptAssist.h"

#include "config/tables/Levels.h"
#include "config/tables/System.h"
#include "core/log/BDebug.h"
#include "level/SimulationSettingsTables.h"

#include <cmath>

namespace Zelk {

namespace {

constexpr const char* DefaultUid = "default";

// Gives a uid only while the player has such levels left and the system table has an entry for
// them; otherwise the level's own uid counts.
std::optional<std::string> UidAfterIap(const IConfig& config, const AssistedPlayer& player) {
    const auto system = config.GetDefault<SystemConfig>();
    if (player.AssistUidAfterIapLevels < 1 || !system->AssistUidAfterIap) return {};
    return system->AssistUidAfterIap->AssistUid;
}

// An empty row leaves the colours to chance.
AssistSystemConfig FindRules(const IConfig& config, const Level& level, const AssistedPlayer& player) {
    std::string uid = UidAfterIap(config, player).value_or(level.Config->AssistSystemUid);
    // An empty uid, from the level or from the purchase, means the default row. A uid without a
    // row ends there too.
    if (uid.empty()) uid = DefaultUid;
    if (const auto row = config.Get<AssistSystemConfig>(uid)) return *row;
    if (const auto row = config.Get<AssistSystemConfig>(DefaultUid)) return *row;
    BDebug::LogError(LogCat::Config, "Couldn't find AssistSystemConfig with uids {} or default", uid);
    return {};
}

LevelAssist JudgeOf(const IConfig& config, const Level& level, const AssistSystemConfig& rules) {
    const auto weights = config.Get<LevelAssistWeightsConfig>(level.LevelUid());
    return {ReadAssistRules(rules), level.Goals, level.File.Grid, level.TurnsLimit,
            weights ? &weights->GoalAssistWeights : nullptr};
}

}  // namespace

AttemptAssist::AttemptAssist(const IConfig& config, const Level& level, const AssistedPlayer& player)
    : AttemptAssist(config, level, player, FindRules(config, level, player)) {}

AttemptAssist::AttemptAssist(const IConfig& config, const Level& level, const AssistedPlayer& player,
                             const AssistSystemConfig& rules)
    : _standing(JudgeOf(config, level, rules)),
      _rulesUid(rules.Uid),
      _player(player),
      _targetWinRate(level.TargetWinRate()) {
    // The level keeps its own rate, or each further try would raise it again.
    const auto system = config.GetDefault<SystemConfig>();
    const bool hasBetterRate = player.WinRateAfterIapLevels > 0;
    if (hasBetterRate && system->AssistWinRateAfterIap) _targetWinRate += system->AssistWinRateAfterIap->Increase;
    _isAfterIap = hasBetterRate || UidAfterIap(config, player) || player.WinAfterIapLevels > 0;

    // This must follow the raise above, as a higher rate lowers the bearable losses. With a rate
    // of 60 and a modifier of 1.5 it is ceil(1.5 * 40 / 10) = 6, so a LossStreak of 7 is the first
    // to count.
    const float bearableLosses = std::ceil(rules.TasLoseRateModifier * float(100 - _targetWinRate) / 10);
    _isOnLossStreak = float(level.State->LossStreak) > bearableLosses;
}

void AttemptAssist::DecideAim(RandomSystem& random, std::optional<bool> forced) {
    // A rate of 60 makes a draw of 59 lucky and one of 60 not.
    const bool isLucky = random.Next(100) < _targetWinRate;
    // _aimedAtWinFirst keeps this decision, since AimAtWinning later changes _aimsAtWin alone.
    _aimsAtWin = _aimedAtWinFirst = forced.value_or(isLucky || _isOnLossStreak || _player.WinAfterIapLevels > 0);
}

AssistParams AttemptAssist::operator()(int remainingMoves, const AssistState& achieved,
                                       const AssistState& original) const {
    AssistParams params = _standing.GetAssistParams(remainingMoves, achieved, original);
    params.AimToWinSkillModifier = _player.AimToWinSkillModifier;
    params.AimToLoseSkillModifier = _player.AimToLoseSkillModifier;
    params.AimAtWinningLevel = _aimsAtWin;
    return params;
}

}  // namespace Zelk
