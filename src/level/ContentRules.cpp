/*
 * Checks the game's tables for entries that name something unknown or hold numbers the game can't
 * work with. Each rule is a function handed to CONTENT_RULE; it gets a TablesCheck and states
 * through it which fields must name rows, enum values, boards, texts, sprites or sounds, and what
 * each row must fulfil. The rules share no state, so one can be changed without regard to the
 * others. Sums and groups that span several rows live in local maps of the rule that needs them.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Boosters.h"
#include "config/tables/Levels.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"
#include "match3/rules/GoalType.h"
#include "match3/rules/TileVocabulary.h"
#include "match3/rules/turn/CellLayerAnalyzer.h"
#include "match3/rules/turn/GoalsSystem.h"

#include <fmt/format.h>

namespace Zelk {

// Both ends belong to it. NaN fails, as its comparisons are false.
static bool IsShare(float number) { return number >= 0 && number <= 1; }

// One for each stage, as the game asks for them. Those of the main road stand in folders of fifty.
static std::vector<std::string> BoardsOf(const ProgressionLevelConfig& row) {
    const bool isMain = row.LocationUid.empty();
    // Whole division finds the first level of the folder: 73 gives 72 / 50 * 50 + 1 = 51, so
    // main_51, while 50 still falls into main_1.
    const std::string folder =
        isMain ? fmt::format("main_{}", (int(row.SortOrder) - 1) / 50 * 50 + 1) : row.LocationUid;
    std::vector<std::string> boards;
    for (const std::string& name : row.FileNames) boards.push_back(folder + "/" + name);
    // Names given in the row win. What follows only serves rows that list none.
    if (!boards.empty()) return boards;
    // Off the main road the number is what follows the location in the uid: "moon12" in "moon"
    // gives "12". The min keeps substr from throwing when the uid is the shorter of the two.
    const std::string number =
        isMain ? fmt::format("{}", row.SortOrder) : row.Uid.substr(std::min(row.LocationUid.size(), row.Uid.size()));
    // The number is filled up to two places: level 7 of the main road has main_1/level_07_02.M3L
    // as its second stage, and 120 stays as it is.
    for (const int stage : {1, 2, 3}) boards.push_back(fmt::format("{}/level_{:0>2}_0{}.M3L", folder, number, stage));
    return boards;
}

// It needs two passes, for a level can be compared with the others only once all of them have been
// gathered by sort order.
static void CheckOrderOfLevels(TablesCheck& check) {
    std::map<float, std::vector<std::string>> places;
    check.Each<ProgressionLevelConfig>(
        [&](const ProgressionLevelConfig& level, RowCheck&) { places[level.SortOrder].push_back(level.Uid); });
    check.Each<ProgressionLevelConfig>([&](const ProgressionLevelConfig& level, RowCheck& row) {
        const auto& same = places.at(level.SortOrder);
        // Only the first level of a group fails, so three levels in one place give one message
        // that names all three. The arguments passed here are numbered from {1}.
        row.Demand(same.size() == 1 || same.front() != level.Uid, "SortOrder",
                   "There are multiple levels ({1}) with the same sort order: {2}. Update LevelConfig! Levels:{3}",
                   same.size(), level.SortOrder, fmt::format("{}", fmt::join(same, ", ")));
    });
}
CONTENT_RULE(CheckOrderOfLevels);

static void CheckLevels(TablesCheck& check) {
    check.Refers<ProgressionLevelConfig>({{"AssistSystemUid", Named::RowOf<AssistSystemConfig>},
                                          {"BestExtraGoals", Named::OneOf<GoalType>},
                                          {"BestTileKindGoalsFb", Named::OneOf<GoalType>},
                                          {"BetterExtraGoals", Named::OneOf<GoalType>},
                                          {"BetterTileKindGoalsFb", Named::OneOf<GoalType>},
                                          {"GoodExtraGoals", Named::OneOf<GoalType>},
                                          {"GoodTileKindGoalsFb", Named::OneOf<GoalType>},
                                          {"GoodReward", Named::Reward},
                                          {"BetterReward", Named::Reward},
                                          {"BestReward", Named::Reward},
                                          {"CompleteReward", Named::Reward}});
    const int last = check.Tables().GetDefault<SystemConfig>()->MaxProgressionLevel;
    check.Each<ProgressionLevelConfig>([&](const ProgressionLevelConfig& level, RowCheck& row) {
        // The limit holds for the main road alone, and one below 1 means no limit. With a limit of
        // 300, level 301 of the main road is reported, but a level with a location is not.
        const bool isReached = !level.LocationUid.empty() || last < 1 || level.SortOrder <= float(last);
        row.Demand(isReached, "SortOrder", "nobody reaches level {1}: the MaxProgressionLevel of SystemConfig is {2}",
                   level.SortOrder, last);
        for (const auto* boosts : {&level.StartupBoosts, &level.EligibleBoosts}) {
            for (const std::string& booster : *boosts)
                row.Demand(row.Exists<BoosterConfig>(booster), "", "Booster {1} not found in booster config", booster);
        }
        // The levels of the main road and of side maps lie in no place.
        const std::string& place = level.LocationUid;
        // special0 is let off by its own uid, whatever its location says.
        const bool needsPlace = !place.empty() && place != "sidemap" && place != "moon" && level.Uid != "special0";
        row.Demand(!needsPlace || row.Exists<LocationConfig>(place), "LocationUid",
                   "Location {1} for level {0} not found in LocationConfig", place);
        row.Need(level.GoodTurns > 0, "GoodTurns", "needs at least one move");
        // AttemptAssist compares this rate with a draw of Next(100) and subtracts it from 100 to
        // find the bearable losses, so it must lie on that scale.
        row.Need(level.TargetWinRate >= 0 && level.TargetWinRate <= 100, "TargetWinRate", "needs a percentage");
        // For a row without file names this asks for the built names of all three stages, so none
        // of those boards may be missing.
        for (const std::string& board : BoardsOf(level)) row.Names(Named::Board, board, "FileName");
    });
    check.Refers<LeadLevelConfig>({{"Uid", Named::RowOf<ProgressionLevelConfig>}, {"DropItemSprite", Named::Sprite}});
    check.Each<LeadLevelConfig>([](const LeadLevelConfig&, RowCheck& row) { row.NeedSet({"DropItemSprite"}); });
    check.Refers<LevelBundleConfig>({{"Uid", Named::RowOf<ProgressionLevelConfig>}});
    check.Refers<LevelViewConfig>({{"Uid", Named::RowOf<ProgressionLevelConfig>}});
    check.Refers<HelpingHandsConfig>({{"DropItemOverrideSpriteName", Named::Sprite},
                                      {"FactoidMessage", Named::Text},
                                      {"GrandpaMessage", Named::Text},
                                      {"SpriteName", Named::Sprite}});
    check.Each<HelpingHandsConfig>([](const HelpingHandsConfig& story, RowCheck& row) {
        if (story.Uid == "special0") return;  // it tells no story
        row.Names(Named::Text, story.NameTextId, "NameTextId");
        row.Names(Named::Text, story.DescTextId, "DescTextId");
        row.Names(Named::Text, story.DetailsTextId, "DetailsTextId");
        row.NeedSet({"DropItemOverrideSpriteName"});
    });
}
CONTENT_RULE(CheckLevels);

static void CheckAssist(TablesCheck& check) {
    check.Each<AssistSystemConfig>([](const AssistSystemConfig& assist, RowCheck& row) {
        for (const auto& [name, aim] :
             {std::pair("AimingToWin", assist.AimingToWin), {"AimingToLose", assist.AimingToLose}}) {
            // The test stops at a missing aim before its fields are read. A missing aim and a zero
            // in either field give the same message.
            row.Need(aim && aim->WinLossModifier != 0 && aim->AutomatchHelpThreshold != 0, name,
                     "needs a WinLossModifier and an AutomatchHelpThreshold to divide by");
        }
        row.Need(!assist.HelpLevels.empty(), "HelpLevels", "needs at least one");
        for (size_t i = 0; i < assist.HelpLevels.size(); i++) {
            // The index is part of the field name, so a bad second entry is reported as
            // HelpLevels[1].GridIndex.
            row.Need(IsShare(assist.HelpLevels[i].GridIndex), fmt::format("HelpLevels[{}].GridIndex", i),
                     "needs 0 to 1");
        }
        row.Need(assist.SimulationsToRun >= 1, "SimulationsToRun", "needs at least one");
    });
    check.Each<PlayerSkillConfig>([](const PlayerSkillConfig& skill, RowCheck& row) {
        // A cap is exactly two numbers, the lower one first. Equal ones pass, and a list of any
        // other length fails before its elements are read.
        const auto isRange = [](const std::vector<float>& cap) { return cap.size() == 2 && cap[0] <= cap[1]; };
        row.Need(isRange(skill.WinSkillModifierCap), "WinSkillModifierCap", "needs the lowest and the highest value");
        row.Need(isRange(skill.LoseSkillModifierCap), "LoseSkillModifierCap", "needs the lowest and the highest value");
    });
    // JudgeOf looks the weights up by the uid of the level, so a row under any other uid would
    // never be found there.
    check.Refers<LevelAssistWeightsConfig>(
        {{"GoalAssistWeights", Named::OneOf<GoalType>}, {"Uid", Named::RowOf<ProgressionLevelConfig>}});
    // FindRules takes the default row when this uid has none, so a misspelt one would show only as
    // a different assist in the game.
    check.Refers<SystemConfig>({{"AssistUidAfterIap.AssistUid", Named::RowOf<AssistSystemConfig>}});
    check.Refers<HintSystemConfig>(
        {{"PowerUpHintTimes", Named::RowOf<BoosterConfig>}, {"PowerUpHintMovesLeft", Named::RowOf<BoosterConfig>}});
}
CONTENT_RULE(CheckAssist);

static void CheckScores(TablesCheck& check) {
    check.Refers<GoalScoreConfig>({{"DamageSourceBonusScores", Named::OneOf<DamageSource>},
                                   {"SpecialScores", Named::OneOf<GoalActionType>},
                                   {"TileSpecAdjacentDamage", Named::OneOf<TileSpeciality>},
                                   {"TileSpecDestroyScores", Named::OneOf<TileSpeciality>},
                                   {"TileStateDestroyScores.State", Named::OneOf<TileState>},
                                   {"TileStateHpDecreaseScores.State", Named::OneOf<TileState>}});
    check.Each<GoalScoreConfig>([](const GoalScoreConfig&, RowCheck& row) {
        row.NeedSet({"ScoreMultipliers", "BaseScores", "TileStateHpDecreaseScores.State", "TileStateDestroyScores",
                     "TileStateDestroyScores.State", "TileSpecDestroyScores", "TileSpecAdjacentDamage", "SpecialScores",
                     "DamageSourceBonusScores"});
        // Zero passes. Only the fields listed here are held to this.
        row.NeedNotNegative(
            {"ScoreMultipliers.GoodScoreMult", "ScoreMultipliers.BetterScoreMult", "ScoreMultipliers.BestScoreMult",
             "ScoreMultipliers.ComboMult", "BaseScores.NormalTileScore", "BaseScores.CometBaseScore",
             "BaseScores.BackgroundDamagedScore", "BaseScores.BackgroundRemovedScore",
             "TileStateHpDecreaseScores.Score", "TileStateHpDecreaseScores.Hp", "TileStateDestroyScores.Score"});
    });
    check.Refers<MechanicTargetingConfig>({{"GoalWeightTable", Named::OneOf<GoalType>},
                                           {"Uid", Named::OneOf<DamageSource>},
                                           {"WeightTable", Named::OneOf<GeneralizedLayer>}});
    check.Refers<SlotMachineOutcomeConfig>({{"Uid", Named::OneOf<SlotMachineRewardType>}});
}
CONTENT_RULE(CheckScores);

static void CheckPraise(TablesCheck& check) {
    std::map<int, float> chances;
    check.Each<Match3AwardsConfig>([&](const Match3AwardsConfig& award, RowCheck& row) {
        // A new count starts at 0 and the sum grows row by row. Chances of 0.5, 0.3 and 0.4 for
        // the same count reach 1.2 at the third row, and that is the row reported.
        const float sum = chances[award.MatchesComboCount] += award.ChanceToPlay;
        row.Need(IsShare(award.ChanceToPlay) && sum <= 1, "ChanceToPlay", "those of one count may add up to 1 at most");
    });
    check.Refers<Match3SpecialVoiceoversConfig>({{"SoundIds", Named::Sound}, {"TextIds", Named::Text}});
    check.Each<Match3SpecialVoiceoversConfig>([](const Match3SpecialVoiceoversConfig& voice, RowCheck& row) {
        // This is a closed list: a row with a new uid passes only after the uid has been added
        // here.
        row.NeedOneOf(
            voice.Uid, "",
            {"ThingsLookingUp", "LevelWon", "LevelWonNearLoss", "BoardCleanUp", "BoltBolt", "PowerUpCombine"});
        row.Need(!voice.SoundIds.empty(), "SoundIds", "needs at least one");
        // Texts may be left out altogether. Otherwise 3 sounds with 2 texts fail, and with 3 or 4
        // they pass.
        row.Need(voice.TextIds.empty() || voice.TextIds.size() >= voice.SoundIds.size(), "TextIds",
                 "needs one for each sound");
    });
}
CONTENT_RULE(CheckPraise);

}  // namespace Zelk
