#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"
#include "config/tables/GameEventGameplayType.h"

#include <fmt/format.h>

namespace Zelk {

// The jigsaw shows its eleventh entry when the goal is reached; the first entry brings two pieces.
static void CheckJigsaw(const GameEventConfig& event, RowCheck& row) {
    constexpr size_t steps = 10;
    row.Need(event.EventScoreGoal > 0 && event.EventScoreGoal % steps == 0, "EventScoreGoal", "needs a multiple of 10");
    row.Need(event.MilestoneConfigs.size() == steps + 1, "MilestoneConfigs", "needs eleven entries");
    for (size_t i = 0; i < event.MilestoneConfigs.size(); i++) {
        const auto& milestone = event.MilestoneConfigs[i];
        const std::string field = fmt::format("MilestoneConfigs[{}]", i);
        row.Need(milestone.JigsawPiecesCoords.size() == (i == 0 ? 2 : 1), field,
                 i == 0 ? "needs two pieces" : "needs one piece");
        row.Need(i >= steps || !milestone.Reward.empty(), field, "needs a Reward");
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
