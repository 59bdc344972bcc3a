/*
 * Repairs a player's saved quests where they no longer match the quest table. Completed quests
 * that the table has lost are counted by location, dropped from the record and traded for open
 * Special quests of the same place. Objectives of unknown or completed quests are removed, and
 * running ones announce their actions again. The repairs change the player's record directly,
 * through the quests or through PlayerObjectivesManager.
 */
#include "meta/quests/QuestManagerValidator.h"

#include "core/messages/MessageDispatcher.h"
#include "logic/objectives/ObjectiveMessages.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/quests/QuestManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

#include <algorithm>

namespace Zelk {

// Holds a reference into the record of the player who is current now, so an instance serves that
// player only.
QuestManagerValidator::QuestManagerValidator(IContext& context)
    : _context(context),
      _quests(*context.Resolve<QuestManager>()),
      _objectives(*context.Resolve<PlayerObjectivesManager>()),
      _record(context.Resolve<IPlayerManager>()->Player()->PlayerDO()) {}

void QuestManagerValidator::ValidateBackwardCampatibility() const {
    // Counting comes before the erase, because the location can only be read from the uids that
    // the erase throws away. A uid "rome_old_3" counts for "rome"; one without "_" counts whole as
    // its own location.
    const auto hasVanished = [this](const std::string& uid) { return !_quests.HasQuest(uid); };
    base::OrderedMap<std::string, int> vanishedByLocation;
    for (const std::string& uid : _record.CompletedQuests) {
        if (hasVanished(uid)) vanishedByLocation[uid.substr(0, uid.find('_'))]++;
    }
    std::erase_if(_record.CompletedQuests, hasVanished);
    for (const auto& [locationUid, count] : vanishedByLocation) FinishWonderQuests(locationUid, count);
}

void QuestManagerValidator::FinishWonderQuests(const std::string& locationUid, int count) const {
    std::vector<Quest> open;
    for (const auto& [uid, row] : _context.Resolve<IConfig>()->Get<QuestConfig>()) {
        if (row->Location != locationUid || _quests.IsQuestCompleted(uid)) continue;
        if (const Quest quest = *_quests.GetQuest(uid); quest.GetQuestType() == QuestType::Special)
            open.push_back(quest);
    }
    // Lower Priority goes first, and the stable sort leaves equal priorities in the order of the
    // table.
    std::ranges::stable_sort(open, {}, [](const Quest& quest) { return quest.Config()->Priority; });
    const auto wonders = _context.Resolve<WondersManager>();
    // A surplus is dropped: with a count of 3 and 2 open quests, both are finished and the third
    // yields nothing.
    for (int i = 0; i < std::min(count, int(open.size())); i++) {
        open[i].ForceFinish();
        const std::string built = open[i].GetPlaceable();
        const auto wonder = built.empty() ? std::nullopt : wonders->GetWonderByUid(built);
        if (wonder && wonder->IsDue()) wonders->TryToRestoreWonder(built, /*silent*/ true, /*claimReward*/ false);
    }
}

void QuestManagerValidator::ValidateInProgressQuests() const {
    for (const auto& record : _objectives.GetAllObjectivesInProgress()) {
        const std::string questUid = record.ParentUid.Or(""), uid = record.Uid.Or("");
        if (!_quests.HasQuest(questUid)) {
            base::LogError("Removed objectives {}", uid);
            // Objectives in any other state, such as Done, are kept but send no event, since only
            // running ones need their actions.
            _objectives.RemoveObjective(questUid, uid);
        } else if (record.State == int(ObjectiveState::InProgress)) {
            const auto objective = _quests.GetObjectiveConfig(questUid, uid);
            if (objective && !objective->Actions.empty())
                _context.Resolve<MessageDispatcher>()->TriggerEvent(ExecuteObjectiveActions{*objective, record});
        }
    }
}

void QuestManagerValidator::CleanUselessQuestData() const {
    _record.QuestProgress.clear();
    for (const auto& record : _objectives.GetAllObjectivesInProgress()) {
        const std::string questUid = record.ParentUid.Or("");
        if (_quests.IsQuestCompleted(questUid)) _objectives.RemoveObjective(questUid, record.Uid.Or(""));
    }
}

}  // namespace Zelk
