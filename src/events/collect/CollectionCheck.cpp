/*
 * Compares the collection events in the tables with the levels, sprites and texts that they need.
 * For each event CheckMilestonesOf reads the milestones in order and throws at the first fault,
 * which CheckCollectionEvents turns into one entry among the mistakes. An event thus shows one
 * mistake at a time, but doesn't keep the others from being checked.
 */
#include "config/tables/Events.h"
#include "config/tables/GameEventGameplayType.h"
#include "config/tables/System.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Kinds.h"
#include "events/collect/GameEventMilestone.h"
#include "level/LevelConfigExtension.h"
#include "level/LevelLoader.h"
#include "logic/check/GameCheck.h"

namespace Zelk {

// A level without the colour brings nothing. The next one must.
static void CheckColour(TileKinds colour, const GameEventConfig& event, const IConfig& tables) {
    const auto first = tables.Get<ProgressionLevelConfig>(event.RequiredLevelUid);
    bool isLacking = false;
    for (const auto& [uid, level] : tables.Get<ProgressionLevelConfig>()) {
        // Only levels behind the required one in the same location count. If the required level
        // isn't in the table, all are skipped and nothing is found lacking.
        if (!first || level->LocationUid != first->LocationUid || level->SortOrder <= first->SortOrder) continue;
        const engine::Asset<LevelFile> board(LevelConfigExtension::GetLevelFullName(*level, 0));
        // Remembers the level before while noting this one. Lacking, having, lacking passes;
        // lacking twice in a row throws. A board that isn't found counts as having the colour and
        // so breaks a row.
        const bool wasLacking = std::exchange(isLacking, board.IsFound() && !board->UsedKinds.Contains(colour));
        if (wasLacking && isLacking)
            throw base::BadData(fmt::format("{} and the level before it have no {} tiles", uid, base::ToText(colour)));
    }
}

// The windows put the names of pictures and texts together from goals and rewards. Throws for the first that is
// lacking.
static void CheckMilestonesOf(const GameEventConfig& event, const IConfig& tables) {
    const auto texts = tables.GetTable<TextConfig>("FBTextConfig-EN");
    GameEventMilestone milestone;
    for (const auto& config : event.DailyMilestoneConfigs) {
        // Each milestone is parsed from the one before it, as the event itself does, so the order
        // of the configs matters.
        milestone = ParseCollectionMilestone(config.Goal, config.Reward, milestone);
        if (milestone.GetMilestoneTarget() == MilestoneTarget::None) throw base::BadData("unknown goal " + config.Goal);
        if (IsGoalColorTile(milestone.GetMilestoneTarget()))
            CheckColour(ToTileKind(milestone.GetMilestoneTarget()), event, tables);
        for (const std::string& sprite : {milestone.ScoreSpriteName(), event.Uid + "_target_" + milestone.GoalName}) {
            if (!engine::Assets::Has<engine::Sprite>(sprite)) throw base::BadData("there is no sprite " + sprite);
        }
        for (const std::string& text : {milestone.TargetTextId(), milestone.RewardTextId()}) {
            // Without the table of English texts there is nothing to compare with, and texts go
            // unchecked.
            if (!texts.empty() && !texts.Get(text)) throw base::BadData("there is no text " + text);
        }
    }
}

static void CheckCollectionEvents(const IConfig& tables, std::vector<std::string>& mistakes) {
    // Sprites and boards are looked up in the assets, so without them the check reports nothing.
    if (!engine::Assets::IsOpen()) return;
    for (const auto& [uid, event] : tables.Get<GameEventConfig>()) {
        try {
            if (event->GameplayType == int(GameEventGameplayType::Collection)) CheckMilestonesOf(*event, tables);
        } catch (const base::BadData& error) {
            mistakes.push_back("GameEventConfig " + uid + ": " + error.what());
        }
    }
}
GAME_CHECK(CheckCollectionEvents);

}  // namespace Zelk
