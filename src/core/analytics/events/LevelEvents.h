/*
 * Declares the record of a finished attempt and the events made from it. A caller fills
 * LevelPlayed field by field and passes it by reference to the two functions that read it; the
 * others take their values directly.
 */
#pragma once

#include "core/analytics/Analytics.h"

namespace Zelk {

// What is known of an attempt when it has ended.
struct LevelPlayed {
    // A goal whose original is 0 is reported as 100 percent done.
    struct Goal {
        std::string type;
        float original = 0, achieved = 0;
    };

    std::string levelUid, city, levelVersion, assetVersion, replayData;
    double levelNum = 0;
    int difficulty = 1, numPlayed = 0;
    // The default stands for a loss, so an attempt that ended otherwise must set it.
    int levelResult = 0;  // 0 lost in any way, 1 won, 2 left, 3 left without a move
    std::string lossReason = "None";
    std::vector<Goal> goals;

    int timeSpent = 0, secondsUntilFirstMove = 0;
    int initialMoves = 0, movesLeft = 0, movesAllowed = 0, numberOfWastedMove = 0, shuffleCount = 0;
    int powerUpsCreated = 0, powerUpsUsed = 0, simpleTilesDestroyed = 0, countSuperBoosts = 0;

    std::vector<std::string> inventoryPowerUps;
    int countBoostersUsed = 0, adBonus = 0;
    AnalyticsParameters boostersUsed;  // how often each
    int movesBoughtCount = 0, numberOfTimesWheelSpinsBought = 0, movesWonFromWheelSpins = 0;
    double totalUsdSpent = 0;
    int coinsSpent = 0, livesRemaining = 0;

    std::string gameEvents;  // their uids, joined by ","
    AnalyticsParameters gameEventsMultiplier;
    // These are sent as "winstreak" and "ruvedus_perks", so a search for the field names will not
    // find the keys.
    int playerStreak = 0, butlerStreak = 0;

    bool originalAimAtWinningLevel = false, assistOnLossStreak = false;
    // Rounded to two decimals when it is sent.
    float skillModifier = 0;
};

BaseEvent LevelStartedEvent(AnalyticsParameters parameters);
BaseEvent LevelPlayedEvent(const LevelPlayed& level);
BaseEvent LevelPlayedEventExtra(const LevelPlayed& level, int overLoss, std::string_view configHash,
                                uint32_t randomSeed);
BaseEvent LevelStuckEvent(std::string_view levelUid, std::string_view detailedStuckLog, std::string_view replayRecord);
// For AnalyticsSink::LiveOps alone.
BaseEvent LostLevelStreakEvent(int lostStreak);

}  // namespace Zelk
