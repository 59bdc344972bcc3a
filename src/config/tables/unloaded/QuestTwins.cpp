/*
 * Ties the members of the quest records to their protobuf field numbers, so that the binary form
 * knows a value by its number and not by its name.
 */
#include "config/tables/unloaded/QuestTwins.h"

namespace Zelk::PBConfig {

DESCRIBE(ObjectiveAction, FIELD(1, Uid), FIELD(2, Condition), FIELD(3, ActionName), FIELD(4, ActionParams),
         FIELD(5, DontSkipIfFail));
DESCRIBE(ObjectiveReward, FIELD(1, Asset), FIELD(2, Name));
// The record sits inside a Row at 169, while its own fields count from 1 within it. Numbers such
// as 7, 12 and 17 have no member here; look at stored files before giving one to a new member, or
// a value held there would land in it.
DESCRIBE(QuestObjectiveConfig, BASE(Row, 169), FIELD(1, Uid), FIELD(2, QuestId), FIELD(3, Title), FIELD(4, Desc),
         FIELD(5, CompleteDesc), FIELD(6, Thumbnail), FIELD(8, Message), FIELD(9, CompleteCondition), FIELD(10, Parent),
         FIELD(11, MessageFilter), FIELD(13, ProgressCondition), FIELD(14, TakeMeUid), FIELD(15, TakeMeParam),
         FIELD(16, StartProgress), FIELD(18, Actions), FIELD(19, TakeMeParams), FIELD(23, CarRewards),
         FIELD(24, PeopleRewards), FIELD(25, DecorationRewards), FIELD(26, ObjectiveCategory),
         FIELD(27, ObjectiveCategoryParameter), FIELD(28, RelatedLevel), FIELD(30, Duration),
         FIELD(32, ProgressiveObjective), FIELD(35, Reward));
DESCRIBE(QuestConfig, BASE(Row, 110), FIELD(1, Uid), FIELD(2, Category), FIELD(3, CharacterIcon), FIELD(4, Priority),
         FIELD(6, EnableCondition), FIELD(7, Requirements), FIELD(8, Objectives), FIELD(17, WonderGoalLevelRangeReward),
         FIELD(30, Location), FIELD(45, Reward), FIELD(46, CharacterText), FIELD(47, QuestSubtitle));

}  // namespace Zelk::PBConfig
