/*
 * Draws the list of quests for a chosen location, with buttons that finish them, reset them or
 * shorten their timers, and two detail panels for objectives and actions. The list leads to the
 * details through the debug screen: a button stores the chosen quest or objective there and then
 * shows the next panel, which reads it back. Finishing a quest also finishes the unfinished ones
 * it requires, together with the levels and wonders they refer to, and then saves the player.
 */
#include "config/tables/Map.h"
#include "config/tables/Quests.h"
#include "debug/progress/DebugStages.h"
#include "debug/screen/DebugScreenController.h"
#include "logic/bindings/LuaManager.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/quests/QuestManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

#include <algorithm>

namespace Zelk {

namespace {

// With what the quest stands for: its levels are passed, and its wonder is there.
void FinishQuestByRef(IContext& context, const Quest& quest) {
    quest.ForceFinish();
    // The number is what remains when all but the digits are dropped: "level_12" gives 12. Without
    // a number or a location, no levels are passed.
    std::string digits = quest.GetRelatedLevel();
    // The sign is taken as unsigned because isdigit is undefined for negative values, which a
    // plain char can hold.
    std::erase_if(digits, [](unsigned char sign) { return !std::isdigit(sign); });
    const auto level = base::ToNumber(digits);
    if (level && !quest.GetLocation().empty()) {
        // Passes up to the number of the level itself and not one less, since that level is part
        // of the quest.
        DebugStages(context).PassLocation(quest.GetLocation(), *level, Stage::Better);
    }
    const auto wonders = context.Resolve<WondersManager>();
    // A quest without a placeable has no wonder to look for.
    const auto wonder = quest.GetPlaceable().empty() ? std::nullopt : wonders->GetWonderByUid(quest.GetPlaceable());
    if (wonder && wonder->CanBeRestored()) wonders->TryToRestoreWonder(wonder->Uid, true, false);
}

// The nearest requirement first, as far as they are unfinished.
void FinishQuest(IContext& context, const Quest& quest) {
    // Walks back along the chain and stops at the first finished quest, or where nothing more is
    // required. If C needs B and B needs A, which is finished, then B is finished first and C
    // after the loop.
    for (auto needed = quest.GetRequiredQuest(); needed && !needed->IsFinished(true);) {
        FinishQuestByRef(context, *needed);
        needed = needed->GetRequiredQuest();
    }
    FinishQuestByRef(context, quest);
    // One save after the whole chain, as FinishQuestByRef does not save by itself.
    context.Resolve<IPlayerManager>()->Save();
}

void UnfinishQuest(IContext& context, const Quest& quest) {
    quest.ForceReset();
    const auto players = context.Resolve<IPlayerManager>();
    if (!quest.GetPlaceable().empty()) players->Player()->PlayerDO().Placeables.erase(quest.GetPlaceable());
    // Comes after the placeable is erased, so that the quest is updated against data that no
    // longer holds it.
    quest.ForceUpdate();
    players->Save();
}

void LeaveOneMinute(const Quest& quest, const std::string& objectiveUid) {
    // Moves the start so that the end falls 60 seconds from now. Created at 10000 with a duration
    // of 3600, an objective has 3000 left at 10600; the new start is 10000 - 3000 + 60 = 7060, and
    // the end is 10660. With less than a minute left, the same sum gives it more time.
    const double created = quest.GetObjectiveCreationTime(objectiveUid);
    quest.ForceSetObjectiveCreationTime(objectiveUid, created - quest.GetObjectiveRemainingTime(objectiveUid) + 60);
}

void AddQuestRow(DebugPanelController& panel, const std::shared_ptr<const QuestConfig>& row) {
    const auto quest = panel.Service<QuestManager>()->GetQuest(row->Uid);
    // A row in the tables may have no quest in the manager, and is then not shown.
    if (!quest) return;
    IContext& context = panel.Services();
    panel.Row(row->Uid).Text(base::ToText(quest->GetState()) + " " + quest->GetRelatedLevel());
    DebugRow shown = panel.Row();
    shown.Button("Objectives", [screen = &panel.Screen(), row] {
        // Must be set before the panel is shown, because ShowObjectives reads it without a check.
        screen->LastQuestConfig = row;
        screen->ShowPanel("quest objectives");
    });
    if (quest->IsFinished(true)) {
        shown.Button("Unfinish", [&context, quest] { UnfinishQuest(context, *quest); });
    } else {
        shown.Button("Finish", [&context, quest] { FinishQuest(context, *quest); });
    }
    const auto* objective = quest->GetObjectiveInProgress();
    // A minute makes sense only for an objective that runs on time, so one without a duration gets
    // no button.
    if (objective && objective->Duration > 0) {
        shown.Button("One minute", [quest, uid = objective->Uid] { LeaveOneMinute(*quest, uid); });
    }
}

void ShowQuestsPanel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    const auto config = panel.Service<IConfig>();
    std::vector<std::shared_ptr<const LocationConfig>> locations;
    for (const auto& [uid, row] : config->Get<LocationConfig>()) locations.push_back(row);
    std::ranges::stable_sort(locations, {}, &LocationConfig::CityOrder);
    std::vector<std::string> options{"Special"};
    for (const auto& location : locations) options.push_back(location->Uid);

    std::vector<std::shared_ptr<const QuestConfig>> quests;
    for (const auto& [uid, row] : config->Get<QuestConfig>()) quests.push_back(row);
    // Sorted by city, then category, then priority. A quest whose location is not in the table
    // gets -1 and so comes before a city of order 0. The key is a tuple of values, since the -1
    // has no variable to refer to.
    std::ranges::stable_sort(quests, {}, [&](const auto& quest) {
        const auto location = config->Get<LocationConfig>(quest->Location);
        return std::tuple(location ? location->CityOrder : -1, quest->Category, quest->Priority);
    });
    // Goes through the quests in their sorted order, and not just those of the location chosen
    // below.
    panel.Row().Button("Finish all", [&context, quests] {
        for (const auto& row : quests) {
            if (const auto quest = context.Resolve<QuestManager>()->GetQuest(row->Uid)) FinishQuest(context, *quest);
        }
    });

    const int location = panel.Row("Quests of").Choice(options);
    for (const auto& row : quests) {
        // The first option selects by category, whatever the location; the others compare the
        // location's uid.
        if (location == 0 ? row->Category == "LP" : row->Location == options[size_t(location)]) AddQuestRow(panel, row);
    }
}

void ShowObjectives(DebugPanelController& panel) {
    const auto quest = panel.Screen().LastQuestConfig;
    const auto manager = panel.Service<QuestManager>();
    // An empty condition counts as met, and Lua is not asked.
    const bool isMet =
        quest->EnableCondition.empty() || panel.Service<LuaManager>()->CachedEvaluateExpression(quest->EnableCondition);
    panel.Paragraph(fmt::format("Quest Uid: {}{}\nEnable Condition: {}\nEnable Condition Result: {}", quest->Uid,
                                manager->IsQuestInProgress(quest->Uid) ? " (in progress)" : "", quest->EnableCondition,
                                isMet ? "True" : "False"));
    for (const auto& objective : quest->ObjectivesFb) {
        panel.Paragraph(fmt::format("Objective Uid: {} ({})\nComplete Condition: {}", objective.Uid,
                                    base::ToText(manager->GetObjectiveState(quest->Uid, objective.Uid)),
                                    objective.CompleteCondition));
        if (objective.Actions.empty()) continue;
        // The callback refers to an objective inside the quest's own list, and holds the quest as
        // well, to keep that list alive.
        panel.Row().Button("Actions of " + objective.Uid, [screen = &panel.Screen(), quest, &objective] {
            screen->LastQuestObjective = {quest, &objective};
            screen->ShowPanel("quest actions");
        });
    }
}

void ShowActions(DebugPanelController& panel) {
    for (const auto& action : panel.Screen().LastQuestObjective->Actions) {
        panel.Paragraph(fmt::format("Action Uid: {}\nCondition: {}", action.Uid, action.Condition));
    }
}

}  // namespace

DEBUG_PANEL("quests", ShowQuestsPanel);
// The names must be those given to ShowPanel above, or the buttons would not find these panels.
DEBUG_DETAILS("quest objectives", ShowObjectives);
DEBUG_DETAILS("quest actions", ShowActions);

}  // namespace Zelk
