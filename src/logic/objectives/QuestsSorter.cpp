/*
 * Picks the objectives that a panel shows for one category and puts them in order.
 * GetListOfObjectivesByCategory gathers the config, the quest states and the player's location,
 * and the static List works from these arguments alone. List sorts and cuts the quests first, then
 * gathers their objectives and sorts and cuts those, so each limit keeps the front of a sorted
 * list.
 */
#include "logic/objectives/QuestsSorter.h"

#include "core/context/Services.h"

namespace Zelk {

SERVICE(QuestsSorter);

static bool IsCandidate(const QuestConfig& quest, const IQuestStates& states, const std::string& locationUid,
                        QuestCategory category) {
    if (quest.Category != base::NameOf(category) || quest.Category.empty()) return false;
    // The location plays no part for LP, and expired objectives do not make such a quest finished.
    if (category == QuestCategory::LP) return !states.IsFinished(quest.Uid, false);
    if (quest.Location.empty()) return category == QuestCategory::WC && quest.Uid == "elder_achievement";
    // Finished WC quests stay candidates; List still drops their objectives by state.
    return quest.Location == locationUid && (category == QuestCategory::WC || !states.IsFinished(quest.Uid, true));
}

QuestsSorter::Objectives QuestsSorter::GetListOfObjectivesByCategory(QuestCategory category) const {
    const auto states = _context->Find<IQuestStates>();
    if (!states) return {};
    return List(*_context->Resolve<IConfig>(), *states, _context->Resolve<IPlayerManager>()->CurrentLocationUid(),
                category);
}

QuestsSorter::Objectives QuestsSorter::List(const IConfig& config, const IQuestStates& states,
                                            const std::string& locationUid, QuestCategory category) {
    constexpr size_t mostWonderQuests = 1, mostPlacelessQuests = 3, mostAchievements = 5;
    const auto keepFirst = [](auto& list, size_t count) { list.resize(std::min(list.size(), count)); };
    const auto stateOf = [&](const auto& objective) {
        return states.GetObjectiveState(objective.QuestId, objective.Uid);
    };

    std::vector<std::shared_ptr<const QuestConfig>> quests;
    for (const auto& [uid, quest] : config.Get<QuestConfig>()) {
        if (IsCandidate(*quest, states, locationUid, category)) quests.push_back(quest);
    }
    // Ascending, so the lowest Priority survives the cuts below; equal ones keep the order of the
    // table.
    std::ranges::stable_sort(quests, {}, &QuestConfig::Priority);
    if (category == QuestCategory::WL) keepFirst(quests, mostWonderQuests);
    if (category == QuestCategory::LP) keepFirst(quests, mostPlacelessQuests);

    Objectives objectives;
    for (const auto& quest : quests) {
        std::ranges::copy_if(quest->ObjectivesFb, std::back_inserter(objectives), [&](const auto& objective) {
            const ObjectiveState state = stateOf(objective);
            // LP shows objectives in any state; the other categories drop those that are inactive,
            // claimed or expired.
            return category == QuestCategory::LP || state == ObjectiveState::InProgress ||
                   state == ObjectiveState::Done;
        });
    }
    // Later states come first, so Done stands before InProgress and is the last to fall to the cut
    // below. Within a state the order by quest priority holds, because the sort is stable.
    if (category != QuestCategory::WL) std::ranges::stable_sort(objectives, std::greater(), stateOf);
    if (category == QuestCategory::WC) keepFirst(objectives, mostAchievements);
    return objectives;
}

}  // namespace Zelk
