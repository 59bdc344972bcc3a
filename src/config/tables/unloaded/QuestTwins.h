/*
 * Holds quests, their objectives, and the actions and rewards of those as plain values. A quest
 * owns its objectives, and an objective owns its lists of actions and rewards, so a copy of a
 * quest copies the whole tree.
 */
#pragma once

#include "config/tables/Records.h"

// The protobuf form of the quests; see Twins.h.
namespace Zelk::PBConfig {

struct ObjectiveAction {
    DESCRIBED;
    base::Text Uid;
    base::Text Condition;
    base::Text ActionName;
    base::OrderedMap<std::string, std::string> ActionParams;
    bool DontSkipIfFail = false;
};

struct ObjectiveReward {
    DESCRIBED;
    base::Text Asset;
    base::Text Name;
};

struct QuestObjectiveConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text QuestId;
    base::Text Title;
    base::Text Desc;
    base::Text CompleteDesc;
    base::Text Thumbnail;
    base::Text Message;
    base::Text CompleteCondition;
    base::Text Parent;
    base::Text MessageFilter;
    base::Text ProgressCondition;
    base::Text TakeMeUid;
    base::Text TakeMeParam;
    int StartProgress = 0;
    std::vector<PBConfig::ObjectiveAction> Actions;
    base::OrderedMap<std::string, std::string> TakeMeParams;
    std::vector<PBConfig::ObjectiveReward> CarRewards;
    std::vector<PBConfig::ObjectiveReward> PeopleRewards;
    std::vector<PBConfig::ObjectiveReward> DecorationRewards;
    base::Text ObjectiveCategory;
    base::Text ObjectiveCategoryParameter;
    base::Text RelatedLevel;
    int Duration = 0;
    int ProgressiveObjective = 0;
    // Amounts are 64-bit here but int in QuestConfig::Reward. Adding an objective's rewards into
    // the quest's map would overflow above 2,147,483,647 where int has 32 bits.
    base::OrderedMap<std::string, int64_t> Reward;
};

struct QuestConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Category;
    base::Text CharacterIcon;
    int Priority = 0;
    base::Text EnableCondition;
    std::vector<std::string> Requirements;
    // Whole records, not ids: a change to an equal objective held elsewhere does not reach this
    // copy.
    std::vector<PBConfig::QuestObjectiveConfig> Objectives;
    std::vector<int> WonderGoalLevelRangeReward;
    base::Text Location;
    base::OrderedMap<std::string, int> Reward;
    base::Text CharacterText;
    base::Text QuestSubtitle;
};

}  // namespace Zelk::PBConfig
