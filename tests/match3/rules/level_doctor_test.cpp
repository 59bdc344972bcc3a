/*
 * Builds small boards from text, hands them to the checks of LevelIssuesDoctor and compares the
 * wording of what comes back. Examined turns text, goals and spawners into an ExaminedLevel, Told
 * joins the resulting issues into one string, and Tells makes the matcher for it. The tables put
 * faulty boards next to near neighbours that pass, so a check that reports too much fails as well
 * as one that reports too little. In coordinates x runs to the right and y upwards, so the last
 * row of a text is y = 0.
 */
#include "match3/rules/levels/LevelIssuesDoctor.h"

#include <gmock/gmock.h>

namespace Zelk {
namespace {

using testing::HasSubstr, testing::IsEmpty;
using enum GoalType;

// A spawner of `any` can supply the colours of the level, here r b g, but not white: in the TNT
// cases it covers a missing red and leaves a white one missing.
const TileSpawnSettings any{.Kind = TileKinds::Undefined}, green{.Kind = TileKinds::Green};
const SpawnerSettings spawnsAll[] = {{.TilesSettings = {any}}}, spawnsGreen[] = {{.TilesSettings = {green}}},
                      spawnsLitter[] = {{.TilesSettings = {any, {.Asset = TileAsset::Litter}}}};

// The goals go in twice, into the configured table and into the running state, so the two agree
// until a test alters one of them. The colours are fixed to r b g, and only the first stage that
// the text yields is used.
ExaminedLevel Examined(const std::string& text, base::OrderedMap<GoalType, int> goals = {{Score, 1}},
                       std::span<const SpawnerSettings> spawners = spawnsAll) {
    ExaminedLevel level{.Uid = "paris7", .File = ReadLevelText("colors r b g\n" + text, "x.txt")[0]};
    level.File.Grid.RefreshMultiSizeMarks();
    level.TileKindGoals = std::move(goals);
    for (const auto& [goal, count] : level.TileKindGoals) level.Goals.AddNewGoal(goal, count);
    level.Spawners = spawners;
    return level;
}

// Every text is closed with a line break, so an exact comparison with the result must end in one.
std::string Told(const LevelIssues& issues) {
    std::string all;
    for (const LevelIssue& issue : issues) all += issue.Text + "\n";
    return all;
}

// Nothing at all, if the part is empty.
testing::Matcher<std::string> Tells(const std::string& part) {
    // HasSubstr of an empty string matches any text, so without this branch a case that expects
    // silence could not fail.
    if (part.empty()) return IsEmpty();
    return HasSubstr(part);
}

TEST(LevelDoctor, KnowsStatesThatNobodyMeant) {
    const LevelIssues issues =
        LevelIssuesDoctor::CheckInvalidTilesStates(Examined("Skunk(RestoresCount=2) =(IceLayerCount=1) r"));
    ASSERT_EQ(issues.size(), 2u);
    EXPECT_EQ(issues[0].Severity, base::LogLevel::Warning);
    EXPECT_EQ(issues[0].Text, "Level 'paris7' contains Skunk with 2 HP parameter");
    EXPECT_EQ(issues[1].Severity, base::LogLevel::Info);
    EXPECT_EQ(issues[1].Text, "Chained booster found on level 'paris7'");

    ExaminedLevel level = Examined("r b g");
    // A tile with neither kind nor speciality is made by hand, by taking the kind from the b at
    // [1,0].
    level.File.Grid.GetCell({1, 0})->Tile.Kind = TileKinds::None;
    EXPECT_EQ(Told(LevelIssuesDoctor::CheckInvalidTilesStates(level)),
              "Level 'paris7' has wrong tile state at coord [1,0] TileSpeciality=None TileKind=None\n");
}

TEST(LevelDoctor, FindsTeleportsThatFeedThemselves) {
    // Column 0 has a spawner at its top and column 1 has none. A teleport from 1,0 to 1,2
    // therefore feeds column 1 from its own lower end; a wall below 1,1 cuts that ring, and with
    // the two ends exchanged there is none.
    const std::string board = "r^ b\nb g\ng r\n";
    const std::pair<std::string, const char*> cases[] = {
        {board + "teleport 1,0 1,2", "direct loop detected on level 'paris7' Start=[1,0] End=[1,2]"},
        {board + "teleport 1,0 1,2\nwall 1,1 S", ""},
        {board + "teleport 1,0 0,2", "indirect (diagonal) loop"},
        {board + "teleport 0,0 1,2", ""},  // a spawner stands above the entrance
        {board + "teleport 1,2 1,0", ""}};
    for (const auto& [text, issue] : cases) {
        const std::string told = Told(LevelIssuesDoctor::CheckTeleportsInLevel(Examined(text)));
        EXPECT_THAT(told, Tells(issue)) << text;
    }
    ExaminedLevel level = Examined("r b\ng g\nteleport 0,1 1,0");
    // The cell is removed after reading, so that the teleport's end [1,0] points at nothing.
    level.File.Grid.RemoveCell({1, 0});
    EXPECT_EQ(Told(LevelIssuesDoctor::CheckTeleportsInLevel(level)),
              "Level paris7 has TELEPORT with end coord [1,0] but cell does not exist\n");
}

TEST(LevelDoctor, ComparesGoalsWithTheBoard) {
    // The board holds one Litter and two Stickers. Five Litters are wanted in two cases: with
    // spawnsAll the one on the board is too few, with spawnsLitter the missing four can still
    // come.
    const std::string board = "r^ Litter Sticker Sticker";
    const struct {
        base::OrderedMap<GoalType, int> goals;
        std::string issue;
        std::span<const SpawnerSettings> spawners = spawnsAll;
    } cases[] = {
        {{{Red, 9}, {Stickers, 2}}, ""},
        {{{Stickers, 1}}, "Number of 'Stickers' goals is not equal to items on grid. LevelConfig: 1. Grid: 2."},
        {{{Litters, 5}}, "Number of 'Litters'"},
        {{{Litters, 5}}, "", spawnsLitter},
        {{}, "Level 'paris7.1' does not have any goals in remote config!\nLevel 'paris7.1' does not have goals!"},
        {{{Red, 1}, {Blue, 1}, {Green, 1}, {Litters, 1}, {Stickers, 2}},
         "more than 4 goals! (Regular: 5; optional: 0)"},
    };
    for (const auto& [goals, issue, spawners] : cases) {
        const std::string told = Told(LevelIssuesDoctor::CheckGoalsInLevel(Examined(board, goals, spawners)));
        EXPECT_THAT(told, Tells(issue));
    }
    ExaminedLevel level = Examined(board, {{Litters, 5}, {Red, 3}});
    // Now the running goals part from the table: Litters falls from 5 to 1 and is reported as
    // changed, while Red at 0 is reported as removed.
    level.Goals.Reduce(Litters, 4);
    level.Goals.SetGoalValue(Red, 0);
    const std::string told = Told(LevelIssuesDoctor::CheckGoalsInLevel(level));
    EXPECT_THAT(told, HasSubstr("'Litters' goal has remote config value 5\nbut it is changed to 1"));
    EXPECT_THAT(told, HasSubstr("Remote data contains goal Red,but it was removed"));
}

TEST(LevelDoctor, FollowsWhatFallsToItsExit) {
    // In the boards of three rows an item written first stands at [0,2]. The mark _ is a
    // despawner, and a wall or Hive in the way is reported with the cell [0,1] it belongs to.
    const std::pair<const char*, const char*> cases[] = {
        {"DropItem b\nr g\nb_ r", ""},
        {"DropItem b\nr g\nb r", "position [0,2] reached the end of its path at [0,0] without any despawners!"},
        {"DropItem b\nr g\nb_ r\nwall 0,1 S", "cannot reach a despawner due to a Wall at [0,1]!"},
        {"DropItem b\nHive g\nb_ r", "due to a Hive at [0,1]!"},
        {"DropItem b\n- g\nb_ r", ""},                                                   // over a gap
        {"r DropItem b\ng - b\nr_ - g", ""},                                             // round the end of its column
        {"- DropItem -\n- - -", "at [1,1]"},                                             // and no way round
        {"DropItem b\nr g_\nteleport 0,0 1,1", ""},                                      // through a teleport
        {"r b\nDropItem g\nteleport 0,0 0,1", "reached the end of its path at [0,0]"}};  // in a ring
    for (const auto& [text, issue] : cases) {
        const std::string told = Told(LevelIssuesDoctor::CheckDropItemsHaveExit(Examined(text), "x"));
        EXPECT_THAT(told, Tells(issue)) << text;
    }
}

TEST(LevelDoctor, CountsWhatTargetsWaitFor) {
    // The default spawner gives only green, so reds must be on the board: r^ r covers two, and a
    // third is missing unless spawnsAll supplies it. The Soda case gets no spawners, because the
    // default one would supply the green it lacks.
    const struct {
        const char *text, *issue;
        std::span<const SpawnerSettings> spawners = spawnsGreen;
    } cases[] = {
        {"r^ r b\ntnt 0,0 1x1 2 r", ""},
        {"r^ r b\ntnt 0,0 1x1 3 r", "Level paris7.1:\nThere are not enough board tiles or matching spawners for TNT at "
                                    "[0,0](Red)."},
        {"r^ r b\ntnt 0,0 1x1 3 r", "", spawnsAll},
        {"r^ r b\ntnt 0,0 1x1 3 w", "(White)", spawnsAll},
        {"r^ Litter b\ntnt 0,0 1x1 2 Litter", "for TNT"},
        {"r^ Litter b\ntnt 0,0 1x1 2 Litter", "", spawnsLitter},
        {"r^ r b\ntnt 0,0 1x1 2 BoosterAny", ""},
        {"r^ r b ColorCrate:b", ""},
        {"r^ r b Soda(SodaColors=rg)", "for Soda at [3,0](Green)", {}},
        {"r^ r b TukTuk(TukTukColor=r,TukTukCount=3)", "for TukTuk at [3,0](Red)"},
        {"r^ r b Squid(SquidsState=w)", "for Squid at [3,0](White)", spawnsAll},
    };
    for (const auto& [text, issue, spawners] : cases) {
        const ExaminedLevel level = Examined(text, {}, spawners);
        // The texts of both checks are joined, so where nothing is expected both have to stay
        // silent.
        const std::string told =
            Told(LevelIssuesDoctor::CheckTntTargets(level)) + Told(LevelIssuesDoctor::CheckForColoredTargets(level));
        EXPECT_THAT(told, Tells(issue)) << text;
    }
}

}  // namespace
}  // namespace Zelk
