/*
 * Remembers the current level and, when one ends, lets its result correct two skill modifiers in
 * the player's record. EvaluatePlayerSkill first updates four streak counters; a counter that
 * reaches its configured threshold is reset and moves one modifier by a step. RecordIap and
 * OnLevelEnded share _boughtDuringLevel, which SetCurrentLevel clears when a different level
 * starts.
 */
#include "config/IConfig.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"
#include "core/time/TimeText.h"
#include "player/Player.h"
#include "player/PlayerManager.h"

#include <algorithm>

namespace Zelk {

namespace {

using PBGame::PBLevelOutcomeStreaks;

// Counts results that speak for a change.
void EvaluatePlayerSkill(PBLevelOutcomeStreaks& streaks, const LevelResult& result, const PlayerSkillConfig& config) {
    bool won = result.Outcome == LevelOutcome::Win;
    bool boughtMoves = result.Plus5MovesUsed > 0;
    if (result.AimedAtWinning) {
        if (!won || boughtMoves) {
            streaks.LoseWhenAimingToWin++;
        } else {
            streaks.LoseWhenAimingToWin = 0;
            // A win with 4 or more moves left extends the streak and one with 3 ends it, while a
            // loss or a bought win leaves it as it was.
            streaks.NotNearWin = result.MovesLeft >= 4 ? streaks.NotNearWin + 1 : 0;
        }
    } else if (won && !boughtMoves) {
        streaks.WinWhenAimingToLose++;
    } else {
        // A win with one Plus5 counts as near and with two as not near; a loss is near only
        // without any and with a high enough WinValue.
        bool wasNear = won ? result.Plus5MovesUsed == 1 : !boughtMoves && result.WinValue >= config.WinValueForNearLoss;
        streaks.WinWhenAimingToLose = 0;
        streaks.NotNearLoss = wasNear ? 0 : streaks.NotNearLoss + 1;
    }
}

// A streak that is long enough starts anew.
bool Completes(int& streak, int threshold) {
    // With a threshold of 3, the third count returns true and leaves 0. A threshold of 0 completes
    // on every call.
    if (streak < threshold) return false;
    streak = 0;
    return true;
}

// A modifier that moves step by step within a range of two numbers; any other range is that from 0 to 0.
struct Skill {
    float& modifier;
    float step;
    const std::vector<float>& range;

    // With a range of -0.2 to 0.3 and a step of 0.1, 0.25 rises to 0.3 and not to 0.35.
    void Raise() { modifier = std::min(modifier + step, range.size() == 2 ? range[1] : 0); }
    void Lower() { modifier = std::max(modifier - step, range.size() == 2 ? range[0] : 0); }
};

}  // namespace

void PlayerManager::SetCurrentLevel(std::shared_ptr<ILevel> level) {
    // Null or the same level keeps the flag, so a purchase still counts if the level is cleared
    // before its result arrives.
    if (level && level != _currentLevel) _boughtDuringLevel = false;
    _currentLevel = std::move(level);
}

void PlayerManager::OnLevelEnded(const LevelResult& result) {
    // The kindness that a purchase brings starts with the next level, so this one uses none of it up.
    const bool usedAssist = !std::exchange(_boughtDuringLevel, false) && result.UsedAssistAfterIap;
    // By now the purchase flag is already cleared, even for these outcomes.
    if (result.Outcome == LevelOutcome::ExitWithoutPlaying || result.Outcome == LevelOutcome::ShuffleFailed) return;
    auto player = Player();
    if (usedAssist) player->DecreaseAssistAfterIap();

    auto config = _config->GetDefault<PlayerSkillConfig>();
    if (result.TargetWinRate >= config->WinRateThreshold) return;
    auto& record = player->PlayerDO();
    auto& streaks = *record.LevelOutcomeStreaks;
    EvaluatePlayerSkill(streaks, result, *config);
    Skill toWin{record.OnAimToWinSkillModifier, config->WinSkillStep, config->WinSkillModifierCap};
    Skill toLose{record.OnAimToLoseSkillModifier, config->LoseSkillStep, config->LoseSkillModifierCap};
    if (Completes(streaks.NotNearWin, config->NotNearWinThreshold)) toWin.Raise();
    if (Completes(streaks.NotNearLoss, config->NotNearLossThreshold)) toLose.Lower();
    if (Completes(streaks.WinWhenAimingToLose, config->WinWhenAimToLoseThreshold)) toLose.Raise();
    if (Completes(streaks.LoseWhenAimingToWin, config->LoseWhenAimToWinThreshold)) toWin.Lower();
}

void PlayerManager::RecordIap(const std::string& uid, double priceUsd) {
    auto player = Player();
    player->AddIAPRecord(uid, priceUsd, double(ToUnixTimeSeconds(base::Clock::ServerNow())));
    player->SetAssistAfterIap(*_config->GetDefault<SystemConfig>());
    _boughtDuringLevel = true;
}

}  // namespace Zelk
