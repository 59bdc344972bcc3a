/*
 * Holds the content rules for rows of GameEventConfig whose gameplay type is Completion or
 * Collection; rows of other types pass untouched. CheckCollectingEvents visits each row and tests
 * the score range that both types share, then hands a Completion row to CheckJigsaw or looks at
 * the daily milestones of a Collection row itself.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"
#include "config/tables/GameEventGameplayType.h"

#include <fmt/format.h>

#include <set>

namespace Zelk {

// The jigsaw shows its eleventh entry when the goal is reached; the first entry brings two pieces.
static void CheckJigsaw(const GameEventConfig& event, RowCheck& row) {
    constexpr size_t steps = 10;
    // The steps must be equal whole numbers, because CompletionGameEvent finds the milestones
    // passed by dividing the score by the first Goal: 200 splits into ten steps of 20.
    row.Need(event.EventScoreGoal > 0 && event.EventScoreGoal % steps == 0, "EventScoreGoal", "needs a multiple of 10");
    row.Need(event.MilestoneConfigs.size() == steps + 1, "MilestoneConfigs", "needs eleven entries");
    std::set<std::pair<int, int>> cells;
    for (size_t i = 0; i < event.MilestoneConfigs.size(); i++) {
        const auto& milestone = event.MilestoneConfigs[i];
        const std::string field = fmt::format("MilestoneConfigs[{}]", i);
        // Two pieces and ten single ones make twelve, just enough for the 4 by 3 cells below, so
        // distinct cells inside the grid fill the picture.
        row.Need(milestone.JigsawPiecesCoords.size() == (i == 0 ? 2 : 1), field,
                 i == 0 ? "needs two pieces" : "needs one piece");
        // The last entry, at index 10, is exempt: it only holds the final piece.
        row.Need(i >= steps || !milestone.Reward.empty(), field, "needs a Reward");
        for (const PBConfig::Point& piece : milestone.JigsawPiecesCoords) {
            const bool isInside = piece.X >= 0 && piece.X < 4 && piece.Y >= 0 && piece.Y < 3;
            row.Need(isInside && cells.emplace(int(piece.X), int(piece.Y)).second, field, "needs a cell of its own");
        }
    }
    for (const char* key :
         {"icon", "hud_icon", "score_icon", "score_icon_outline", "label", "mainforeground", "mainbackground"}) {
        row.Names(Named::Sprite, event.Uid + "_" + key, "");
    }
    for (const char* key : {"victory_prefab", "animated_composition", "silhouette"}) {
        row.Names(Named::View, "events/" + event.Uid + "_" + key, "");
    }
}

static void CheckCollectingEvents(TablesCheck& check) {
    check.Each<GameEventConfig>([](const GameEventConfig& event, RowCheck& row) {
        const auto type = GameEventGameplayType(event.GameplayType);
        if (type != GameEventGameplayType::Completion && type != GameEventGameplayType::Collection) return;
        row.Need(event.MinMaxScoreForLevel.size() == 2, "MinMaxScoreForLevel", "needs exactly two values");
        row.NeedPositive({"MinMaxScoreForLevel"});
        if (type == GameEventGameplayType::Completion) return CheckJigsaw(event, row);
        row.NeedSet({"DailyMilestoneConfigs", "DailyMilestoneConfigs.Goal", "DailyMilestoneConfigs.Reward"});
    });
}
CONTENT_RULE(CheckCollectingEvents);

}  // namespace Zelk
