#include "config/IConfig.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"
#include "core/TimeText.h"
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
        if (!won) {
            streaks.LoseWhenAimingToWin++;
        } else if (!boughtMoves) {
            streaks.LoseWhenAimingToWin = 0;
            streaks.NotNearWin = result.MovesLeft >= 4 ? streaks.NotNearWin + 1 : 0;
        }
    } else if (won && !boughtMoves) {
        streaks.WinWhenAimingToLose++;
    } else {
        bool wasNear = won ? result.Plus5MovesUsed == 1 : !boughtMoves && result.WinValue >= config.WinValueForNearLoss;
        streaks.WinWhenAimingToLose = 0;
        streaks.NotNearLoss = wasNear ? 0 : streaks.NotNearLoss + 1;
    }
}

// A streak that is long enough moves the modifier by one step, within its range, and starts anew.
void Adjust(int& streak, int threshold, float& modifier, float step, const std::vector<float>& range) {
    if (streak < threshold) return;
    streak = 0;
    modifier += step;
    bool isRange = range.size() == 2;
    if (step > 0) {
        modifier = std::min(modifier, isRange ? range[1] : 0);
    } else {
        modifier = std::max(modifier, isRange ? range[0] : 0);
    }
}

}  // namespace

void PlayerManager::OnLevelEnded(const LevelResult& result) {
    if (result.Outcome == LevelOutcome::ExitWithoutPlaying || result.Outcome == LevelOutcome::ShuffleFailed) return;
    auto player = Player();
    if (result.UsedAssistAfterIap) player->DecreaseAssistAfterIap();

    auto config = _config->GetDefault<PlayerSkillConfig>();
    if (result.TargetWinRate >= config->WinRateThreshold) return;
    auto& record = player->PlayerDO();
    auto& streaks = *record.LevelOutcomeStreaks;
    EvaluatePlayerSkill(streaks, result, *config);
    Adjust(streaks.NotNearWin, config->NotNearWinThreshold, record.OnAimToWinSkillModifier, config->WinSkillStep,
           config->WinSkillModifierCap);
    Adjust(streaks.NotNearLoss, config->NotNearLossThreshold, record.OnAimToLoseSkillModifier, -config->LoseSkillStep,
           config->LoseSkillModifierCap);
    Adjust(streaks.WinWhenAimingToLose, config->WinWhenAimToLoseThreshold, record.OnAimToLoseSkillModifier,
           config->LoseSkillStep, config->LoseSkillModifierCap);
    Adjust(streaks.LoseWhenAimingToWin, config->LoseWhenAimToWinThreshold, record.OnAimToWinSkillModifier,
           -config->WinSkillStep, config->WinSkillModifierCap);
}

void PlayerManager::RecordIap(const std::string& uid, double priceUsd) {
    auto player = Player();
    player->AddIAPRecord(uid, priceUsd, double(ToUnixTimeSeconds(base::Clock::ServerNow())));
    player->SetAssistAfterIap(*_config->GetDefault<SystemConfig>());
}

}  // namespace Zelk
