#include "config/tables/Events.h"
#include "config/tables/GameEventGameplayType.h"
#include "config/tables/System.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Kinds.h"
#include "events/collect/GameEventMilestone.h"
#include "logic/check/GameCheck.h"

namespace Zelk {

// The windows put the names of pictures and texts together from goals and rewards. Throws for the first that is
// lacking.
static void CheckMilestonesOf(const GameEventConfig& event, const IConfig& tables) {
    const auto texts = tables.GetTable<TextConfig>("FBTextConfig-EN");
    GameEventMilestone milestone;
    for (const auto& config : event.DailyMilestoneConfigs) {
        milestone = ParseCollectionMilestone(config.Goal, config.Reward, milestone);
        if (milestone.GetMilestoneTarget() == MilestoneTarget::None) throw base::BadData("unknown goal " + config.Goal);
        for (const std::string& sprite : {milestone.ScoreSpriteName(), event.Uid + "_target_" + milestone.GoalName}) {
            if (!engine::Assets::Has<engine::Sprite>(sprite)) throw base::BadData("there is no sprite " + sprite);
        }
        for (const std::string& text : {milestone.TargetTextId(), milestone.RewardTextId()}) {
            if (!texts.empty() && !texts.Get(text)) throw base::BadData("there is no text " + text);
        }
    }
}

static void CheckCollectionEvents(const IConfig& tables, std::vector<std::string>& mistakes) {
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
