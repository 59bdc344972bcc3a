/*
 * Checks the quest tables and reports each row that breaks a rule. Three rules are registered: one
 * for the objectives inside quests, one for the quests themselves, and one for the achievements
 * that each location must have. Within a rule, Refers checks that fields name existing things, and
 * Each runs hand-written checks on every row. Demand reports and goes on, so one row can yield
 * several messages, and a check that makes no sense after a failure has to return by itself. In
 * the messages {0} is the row's own uid, and the arguments given start at {1}.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Map.h"
#include "config/tables/QuestTypes.h"
#include "config/tables/Quests.h"
#include "config/tables/System.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk {

using FBConfig::QuestObjectiveConfig;

// These two belong to no place, and their objectives are ranks, which follow no rule of their own.
static bool IsExemptQuest(const QuestConfig& quest) {
    return quest.Uid == "elder_achievement" || quest.Uid == "travel_badge";
}

// True for the "WL" quest with the lowest Priority in its location: of 1, 2 and 3 only the first.
// Two that share the lowest both count as the start, and FindRival reports them for the clash.
// Each call walks the whole quest table.
static bool StartsChainOfWonders(const IConfig& tables, const QuestConfig& quest) {
    return quest.Category == "WL" && std::ranges::none_of(tables.Get<QuestConfig>(), [&](const auto& entry) {
               const QuestConfig& other = *entry.second;
               return other.Category == "WL" && other.Location == quest.Location && other.Priority < quest.Priority;
           });
}

// Another quest in the same place of the same list.
static const std::string* FindRival(const IConfig& tables, const QuestConfig& quest) {
    // Both quests of a clashing pair are reported, each naming the other. The pointer returned is
    // to a key in the table, so it must not outlive the table.
    for (const auto& [uid, other] : tables.Get<QuestConfig>()) {
        if (uid != quest.Uid && other->Location == quest.Location && other->Category == quest.Category &&
            other->Priority == quest.Priority) {
            return &uid;
        }
    }
    return nullptr;
}

static void CheckObjectiveActions(const QuestObjectiveConfig& objective, const std::string& field, RowCheck& row) {
    // Nothing runs them, so an objective can do without.
    if (objective.Actions.empty()) row.Warn(field, "Actions are not set for QuestConfig " + objective.Uid);
    for (const auto& action : objective.Actions) {
        row.Demand(!action.ActionParams.empty(), field, "ActionParams in {1} are not set for QuestObjectiveConfig {2}",
                   action.Uid, objective.Uid);
        // Only the presence of dialogUid is checked here, not whether such a dialog exists.
        row.Demand(action.ActionName != "ShowDialog" || action.ActionParams.contains("dialogUid"), field,
                   "Couldn't find dialog uid for {0}, {1}, {2}", objective.Uid, action.Uid);
        // Three parameter names have a known meaning and their values must exist as a text, a view
        // or a motion; other keys pass unchecked.
        for (const auto& [key, value] : action.ActionParams) {
            if (key == "message") row.Names(Named::Text, value, field);
            if (key == "character") row.Names(Named::View, value, field);
            if (key == "anim") row.Names(Named::Motion, value, field);
        }
    }
}

static void CheckObjective(const QuestConfig& quest, const QuestObjectiveConfig& objective, const std::string& field,
                           RowCheck& row) {
    // The first argument is what must be true, while the text describes the fault, so each line
    // below reads as "this holds, or else the objective has that".
    const auto need = [&](bool holds, const std::string& text) {
        row.Demand(holds, field, "Objective {1} has {2}", objective.Uid, text);
    };
    // "LP" quests may keep a CompleteDesc and needn't say where to take the player.
    const bool hasPlace = quest.Category != "LP";
    need(objective.QuestId == quest.Uid,
         fmt::format("incorrect QuestId {}, it should be {}", objective.QuestId, quest.Uid));
    // A parent must be an objective of the same quest, and its uid must occur there exactly once;
    // a duplicated uid fails just as a missing one does.
    need(objective.Parent.empty() ||
             std::ranges::count(quest.ObjectivesFb, objective.Parent, &QuestObjectiveConfig::Uid) == 1,
         "incorrect Parent " + objective.Parent);
    need(!hasPlace || objective.CompleteDesc.empty(),
         "non-empty CompleteDesc. It is not used anymore, should be cleaned up");
    need(!objective.Thumbnail.empty(), "not thumbnail");
    need(objective.MessageFilter.empty(), "MessageFilter parameter, messaging isn't tested and shouldn't be used now");
    need(!objective.CompleteCondition.empty(), "not complete condition");
    // Progress numbers and the formula go together. Without a formula both numbers must be 0; with
    // one they must differ, so 0 and 10 pass while 5 and 5 leave nothing to progress through.
    if (objective.ProgressCondition.empty()) {
        need(objective.StartProgress == 0 && objective.ProgressiveObjective == 0,
             "not ProgressCondition, but Progress number non-zero");
    } else {
        need(objective.StartProgress != objective.ProgressiveObjective,
             "the same StartProgress and ProgressiveObjective");
    }
    need(!objective.Reward.empty(), "not reward");
    // The fields checked with this text must stay empty.
    const std::string retired = " configured, but we don't use them anymore. Should be cleaned up";
    need(objective.CarRewards.empty(), "CarRewards" + retired);
    need(objective.PeopleRewards.empty(), "PeopleRewards" + retired);
    need(objective.DecorationRewards.empty(), "DecorationRewards" + retired);
    need(!objective.ObjectiveCategory.empty(), "not ObjectiveCategory");
    if (hasPlace && objective.ObjectiveCategory != "Building") {
        need(!objective.TakeMeUid.empty(), "not take me uid parameter");
        // Passes when TakeMeUid is empty, because the line above has reported that already; one
        // mistake gives one message.
        need(objective.TakeMeUid.empty() || !objective.TakeMeParam.empty() || !objective.TakeMeParams.empty(),
             "not any type of parameters for " + objective.TakeMeUid);
    }
}

// Where the thumbnail is looked up depends on the category. For "Vip" the name gets a prefix, so
// "Baker" must exist as the view "CharacterBaker"; otherwise it is a view when the category
// parameter is "Spine", and a sprite in all other cases.
static void CheckObjectiveThumbnail(const QuestObjectiveConfig& objective, const std::string& field, RowCheck& row) {
    if (objective.ObjectiveCategory == "Vip") return row.Names(Named::View, "Character" + objective.Thumbnail, field);
    row.Names(objective.ObjectiveCategoryParameter == "Spine" ? Named::View : Named::Sprite, objective.Thumbnail,
              field);
}

// A quest with one objective can't use "Blueprint" or "Building", which are valid only as a pair.
static void CheckOnlyObjective(const QuestObjectiveConfig& only, RowCheck& row) {
    const std::string& category = only.ObjectiveCategory;
    row.Demand(category == "Level" || category == "Vip" || category == "Special", "ObjectivesFb",
               "Objective {1} has incorrect ObjectiveCategory", only.Uid);
    row.Demand(category != "Level" || only.ObjectiveCategoryParameter.empty(), "ObjectivesFb",
               "Objective {1} has not empty ObjectiveCategoryParameter. We don't need to configure it for Levels",
               only.Uid);
}

template <class Row>
static void CheckObjectiveSubject(const QuestObjectiveConfig& objective, RowCheck& row) {
    const std::string& subject = objective.ObjectiveCategoryParameter;
    // One lookup covers both an unset and an unknown subject, and the message tells the two apart.
    // Row decides the table that is searched, and its class name fills {2}.
    row.Demand(row.Exists<Row>(subject), "ObjectivesFb",
               subject.empty() ? "Objective {1} has not ObjectiveCategoryParameter. It should be {2} based"
                               : "Objective {1} has incorrect ObjectiveCategoryParameter. Can't find it in {2}",
               objective.Uid, base::ClassOf<Row>().Name());
}

// The order counts: the blueprint first, then the building with the blueprint as its Parent. Each
// failure ends the check, so that a wrong category or parent isn't followed by messages about
// subjects looked up in the wrong table.
static void CheckPairOfObjectives(const QuestObjectiveConfig& blueprint, const QuestObjectiveConfig& building,
                                  RowCheck& row) {
    const bool isPair = blueprint.ObjectiveCategory == "Blueprint" && building.ObjectiveCategory == "Building";
    row.Demand(
        isPair, "ObjectivesFb",
        "Objectives {1} and {2} have incorrect ObjectiveCategory. It should be a pair of Blueprint and then Building",
        blueprint.Uid, building.Uid);
    if (!isPair) return;
    row.Demand(building.Parent == blueprint.Uid, "ObjectivesFb", "Objective {1} is not parented to {2}", building.Uid,
               blueprint.Uid);
    if (building.Parent != blueprint.Uid) return;
    CheckObjectiveSubject<POIEntityConfig>(blueprint, row);
    CheckObjectiveSubject<MapPlaceableConfig>(building, row);
}

static void CheckQuestObjectives(TablesCheck& check) {
    // These references are checked for all quests, the exempt ones included.
    check.Refers<QuestConfig>({{"ObjectivesFb.Title", Named::Text},
                               {"ObjectivesFb.Desc", Named::Text},
                               {"ObjectivesFb.CompleteCondition", Named::Condition},
                               {"ObjectivesFb.MessageFilter", Named::Condition},
                               {"ObjectivesFb.Actions.Condition", Named::Condition},
                               {"ObjectivesFb.ProgressCondition", Named::Formula},
                               {"ObjectivesFb.Reward", Named::RewardItem},
                               {"ObjectivesFb.ObjectiveCategory", Named::OneOf<ObjectiveConfigCategory>}});
    check.Each<QuestConfig>([](const QuestConfig& quest, RowCheck& row) {
        const auto& objectives = quest.ObjectivesFb;
        for (size_t i = 0; i < objectives.size(); i++) {
            const std::string field = fmt::format("ObjectivesFb[{}]", i);
            CheckObjectiveThumbnail(objectives[i], field, row);
            // An exempt quest may lack actions without a warning, but any that it does have are
            // checked like the rest.
            if (!IsExemptQuest(quest) || !objectives[i].Actions.empty())
                CheckObjectiveActions(objectives[i], field, row);
            if (!IsExemptQuest(quest)) CheckObjective(quest, objectives[i], field, row);
        }
        if (IsExemptQuest(quest)) return;
        row.Demand(!objectives.empty(), "", "Objectives are not set for QuestConfig {0}");
        // With three or more objectives only the number is reported here; neither the single nor
        // the pair check runs, though each objective has been checked in the loop above.
        row.Demand(objectives.size() <= 2, "ObjectivesFb", "QuestConfig {0} has more than 2 objectives");
        if (objectives.size() == 1) CheckOnlyObjective(objectives[0], row);
        if (objectives.size() == 2) CheckPairOfObjectives(objectives[0], objectives[1], row);
    });
}
CONTENT_RULE(CheckQuestObjectives);

static void CheckQuests(TablesCheck& check) {
    check.Refers<QuestConfig>({{"Category", Named::OneOf<QuestCategory>},
                               {"CharacterIcon", Named::Sprite},
                               {"EnableCondition", Named::Condition},
                               {"RewardFb", Named::RewardItem}});
    check.Each<QuestConfig>([&](const QuestConfig& quest, RowCheck& row) {
        row.NeedSet({"Category"});
        row.NeedNotNegative({"Priority"});
        // Found first and reported after, since the message needs the rival's uid.
        if (const std::string* other = FindRival(check.Tables(), quest))
            row.Demand(false, "Priority", "Priority for {0} is in conflict with {1}", *other);
        // "moon" is accepted without a row in LocationConfig. An empty location passes here as
        // well, and is caught further down for the quests that need one.
        row.Demand(quest.Location.empty() || quest.Location == "moon" || row.Exists<LocationConfig>(quest.Location),
                   "Location", "Location {1} of QuestConfig {0} is not found in LocationConfig", quest.Location);
        row.Demand(quest.CharacterText.empty() || row.Exists<TextConfig>(quest.CharacterText), "CharacterText",
                   "Character Text {1} for QuestConfig {0} is not localized", quest.CharacterText);
        row.Demand(quest.QuestSubtitle.empty() || row.Exists<TextConfig>(quest.QuestSubtitle), "QuestSubtitle",
                   "Quest Subtitle {1} for QuestConfig {0} is not localized", quest.QuestSubtitle);
        for (const std::string& needed : quest.Requirements) {
            row.Demand(row.Exists<QuestConfig>(needed), "Requirements",
                       "RequirementUid {1} of QuestConfig {0} is not found in QuestConfig", needed);
        }
        // The exempt quests need an icon too, but neither a location nor a reward.
        if (quest.Category != "LP") row.NeedSet({"CharacterIcon"});
        if (quest.Category != "LP" && !IsExemptQuest(quest)) {
            row.NeedSet({"Location"});
            row.Demand(!quest.RewardFb.empty(), "", "Reward is not set for QuestConfig {0}");
        }
        // The first of a chain has nothing to wait for, so it needs no condition and no
        // requirements. A rule meant for every quest must stand above this return.
        if (StartsChainOfWonders(check.Tables(), quest)) return;
        row.NeedSet({"EnableCondition"});
        if (quest.Category == "WL") row.NeedSet({"Requirements"});
    });
}
CONTENT_RULE(CheckQuests);

static void CheckAchievementsOfLocations(TablesCheck& check) {
    // With no quests loaded at all, each location would report two missing ones.
    if (check.Tables().Get<QuestConfig>().empty()) return;
    check.Each<LocationConfig>([](const LocationConfig& place, RowCheck& row) {
        // A location "rome" needs the quests "rome_map_all_better" and "rome_map_all_best", so a
        // new location can't be added without them.
        for (const std::string& quest : {place.Uid + "_map_all_better", place.Uid + "_map_all_best"}) {
            row.Demand(row.Exists<QuestConfig>(quest), "", "Couldn't find {1} quest in QuestConfig", quest);
        }
    });
}
CONTENT_RULE(CheckAchievementsOfLocations);

}  // namespace Zelk
