/*
 * Turns the state of a level attempt into events. LevelPlayedEvent flattens a LevelPlayed into one
 * wide event and lets AddGoals append the keys that depend on the level's goals.
 * LevelPlayedEventExtra repeats the fields that identify the attempt and adds values that
 * LevelPlayed does not hold. Nothing is logged here; each function returns its event to the
 * caller.
 */
#include "core/analytics/events/LevelEvents.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace Zelk {

namespace {

// Each goal adds two keys that end in its type, and the average of all goals goes out as
// "overall_progress". Goals of 3 out of 4 and 5 out of 5 give 75 and 100, and the progress is 175
// / 2 = 87, since the integer division drops the rest.
void AddGoals(AnalyticsParameters& parameters, const std::vector<LevelPlayed::Goal>& goals) {
    int64_t sum = 0;
    for (const auto& goal : goals) {
        // A goal of 0 counts as fully reached, which also avoids a division by zero. The cast cuts
        // off the fraction, and nothing caps the value: 6 out of 4 gives 150.
        const int64_t percentage = goal.original == 0 ? 100 : int64_t(goal.achieved / goal.original * 100);
        parameters.Set("goal_" + goal.type, int64_t(goal.original));
        parameters.Set("goal_delta_percentage_" + goal.type, percentage);
        sum += percentage;
    }
    // Without goals the key is missing, as there is nothing to divide by.
    if (!goals.empty()) parameters.Set("overall_progress", sum / std::ssize(goals));
}

}  // namespace

// The caller chooses all the parameters; only the event's name is set here.
BaseEvent LevelStartedEvent(AnalyticsParameters parameters) { return {"start_level", std::move(parameters)}; }

BaseEvent LevelPlayedEvent(const LevelPlayed& level) {
    // The power-ups taken along become one text, such as "a,b", or an empty one if there are none.
    // The skill modifier is sent as text too, with two decimals: 0.5 becomes "0.50".
    BaseEvent event{"level",
                    {{"level_outcome", level.levelResult},
                     {"duration", level.timeSpent},
                     {"initial_moves", level.initialMoves},
                     {"moves_left", level.movesLeft},
                     {"adjusted_moves_allowed", level.movesAllowed},
                     {"count_boosters_used", level.countBoostersUsed},
                     {"in_game_boosters_used", level.boostersUsed},
                     {"count_superboosts", level.countSuperBoosts},
                     {"powerups_enabled", fmt::format("{}", fmt::join(level.inventoryPowerUps, ","))},
                     {"difficulty", level.difficulty},
                     {"city", level.city},
                     {"level_num", level.levelNum},
                     {"level_uid", level.levelUid},
                     {"number_times_played", level.numPlayed},
                     {"number_of_times_5moves_bought", level.movesBoughtCount},
                     {"event_list", level.gameEvents},
                     {"event_score_multiplier", level.gameEventsMultiplier},
                     {"loss_reason", level.lossReason},
                     {"usd_spent", level.totalUsdSpent},
                     {"coins_spent", level.coinsSpent},
                     {"lives_remaining", level.livesRemaining},
                     {"shufle_count", level.shuffleCount},
                     {"ad_bonus", level.adBonus},
                     {"player_moves", level.replayData},
                     {"version", level.levelVersion},
                     {"layout_version", level.assetVersion},
                     {"winstreak", level.playerStreak},
                     {"ruvedus_perks", level.butlerStreak},
                     {"powerups_created", level.powerUpsCreated},
                     {"powerups_used", level.powerUpsUsed},
                     {"regular_tiles_cleared", level.simpleTilesDestroyed},
                     {"time_to_move", level.secondsUntilFirstMove},
                     {"wasted_moves", level.numberOfWastedMove},
                     {"number_of_times_wheel_spins_bought", level.numberOfTimesWheelSpinsBought},
                     {"number_of_moves_from_wheel_spins", level.movesWonFromWheelSpins},
                     {"assist_aim_value", level.originalAimAtWinningLevel},
                     {"assist_on_loss_streak", level.assistOnLossStreak},
                     {"skill_modifier", fmt::format("{:.2f}", level.skillModifier)}}};
    // Has to follow the fixed list, because the goal keys are known only at run time.
    AddGoals(event.EventParameters, level.goals);
    return event;
}

BaseEvent LevelPlayedEventExtra(const LevelPlayed& level, int overLoss, std::string_view configHash,
                                uint32_t randomSeed) {
    // Shared fields keep the same keys as in "level", so the two events can be matched. The hash
    // and the seed come from the arguments.
    return {"level_extra",
            {{"level_uid", level.levelUid},
             {"level_num", level.levelNum},
             {"level_outcome", level.levelResult},
             {"difficulty", level.difficulty},
             {"city", level.city},
             {"overloss_value", overLoss},
             {"event_list", level.gameEvents},
             {"event_score_multiplier", level.gameEventsMultiplier},
             {"hash", configHash},
             {"random_seed", randomSeed},
             {"player_moves", level.replayData}}};
}

BaseEvent LevelStuckEvent(std::string_view levelUid, std::string_view detailedStuckLog, std::string_view replayRecord) {
    return {"level_stuck",
            {{"level_uid", levelUid}, {"stuck_details", detailedStuckLog}, {"player_moves", replayRecord}}};
}

BaseEvent LostLevelStreakEvent(int lostStreak) { return {"lost_level_streak", {{"value", lostStreak}}}; }

}  // namespace Zelk
