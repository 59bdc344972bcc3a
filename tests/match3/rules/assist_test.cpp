/*
 * Tests the help the game gives with colours: the bag they are drawn from, the filling of
 * undefined tiles, the shuffle, and the choice among candidate boards. The board tests call the
 * assist system directly on a HitTurn without running its loop. Many then replay the recorded
 * actions on the snapshot in before, to show that the record tells the same story as the live
 * board. Rules about random outcomes are repeated over many seeds.
 */
#include "match3/rules/HitTurn.h"

#include "match3/rules/assist/TileKindsBag.h"

#include <gmock/gmock.h>

#include <map>

using namespace Zelk;
using enum TileKinds;

namespace {

// Every row ends in a line break, the last one too.
std::string Repeat(const std::string& row, int times) {
    std::string board;
    while (times-- > 0) board += row + "\n";
    return board;
}

// Where every tile is, by id.
std::map<int, TileKinds> Tiles(const Grid& grid) {
    std::map<int, TileKinds> tiles;
    for (const Cell& cell : grid.Cells()) tiles[cell.Tile.Id] = cell.Tile.Kind;
    return tiles;
}

}  // namespace

TEST(TileKindsBag, TheLastColourNeedsNoDraw) {
    RandomSystem random(1);
    // A copy of the generator's state; finding it unchanged later proves that no number was drawn.
    const auto words = random.GetRandomGenerationValues();
    TileKindsBag bag;
    bag.SetupUsed({Red, Blue, Green});
    bag.Remove(static_cast<int>(Red));
    // White isn't among the colours in use, so removing it must leave the others as they were.
    bag.Remove(static_cast<int>(White));
    bag.Remove(static_cast<int>(Green));
    EXPECT_EQ(bag.GetRandomKind(random), Blue);
    EXPECT_EQ(bag.GetRandomKindByDensity(random, {}), Blue);
    EXPECT_EQ(random.GetRandomGenerationValues(), words);
    bag.Remove(static_cast<int>(Blue));
    EXPECT_TRUE(bag.IsEmpty());
    EXPECT_NE(bag.GetRandomKind(random), None) << "then any of them";
    EXPECT_NE(random.GetRandomGenerationValues(), words);
}

TEST(TileKindsBag, RareColoursAreLikelier) {
    RandomSystem random(1);
    TileKindsBag bag;
    bag.SetupUsed({Red, Blue, Green});
    KindCounts density{}, drawn{};
    density[static_cast<size_t>(Red)] = 5;
    density[static_cast<size_t>(Blue)] = 2;
    for (int i = 0; i < 11000; ++i) ++drawn[static_cast<size_t>(bag.GetRandomKindByDensity(random, density))];
    // The shares follow the highest density minus a colour's own, plus 1: red 5 - 5 + 1 = 1, blue
    // 5 - 2 + 1 = 4, green 5 - 0 + 1 = 6. Of 11 parts in 11000 draws that makes 1000, 4000 and
    // 6000.
    EXPECT_NEAR(drawn[static_cast<size_t>(Red)], 1000, 150);
    EXPECT_NEAR(drawn[static_cast<size_t>(Blue)], 4000, 300);
    EXPECT_NEAR(drawn[static_cast<size_t>(Green)], 6000, 300);
}

TEST(Assist, ANewBoardHasMovesAndNoMatches) {
    for (uint32_t seed = 1; seed <= 100; ++seed) {
        HitTurn play(Repeat("? ? ? ? ? ? ?", 7), seed);
        play.turn.isInitialLoop = true;
        play.turn.assist.DefineTiles(play.turn, nullptr, 0);
        EXPECT_FALSE(play.level.grid.HasAnyUndefinedTile());
        EXPECT_TRUE(SearchMatchesSystem::AreNoMatches(play.level.grid));
        EXPECT_TRUE(SearchMatchesSystem::SearchForAnyPossibleMove(play.level.grid, true));
    }
}

TEST(Assist, ATntWithoutColourGetsOne) {
    HitTurn play("r r\nr r");
    Cell& tnt = *play.level.grid.GetCell({0, 0});
    tnt.Add(CellState::Tnt);
    tnt.TntCount = 3;
    // The TNT was added after the constructor took its snapshot, so the snapshot is renewed;
    // otherwise the replay would start from a board without it.
    play.before = play.level.grid;
    play.turn.assist.DefineTiles(play.turn, nullptr, 0);
    EXPECT_TRUE(play.params.UsedKinds.Contains(tnt.TntKind));
    play.record.Apply(play.before);
    EXPECT_EQ(play.before.FirstDifference(play.level.grid), "");
}

TEST(Assist, AShuffleKeepsAllTilesAndMakesAMove) {
    // No move, with a special and ice that stay.
    const char* board = "r g b y r g\nb y r g b y\nr g b y r(IceLayerCount=1) g\nb y r g b y";
    for (uint32_t seed = 1; seed <= 50; ++seed) {
        HitTurn play(board, seed);
        ASSERT_FALSE(SearchMatchesSystem::SearchForAnyPossibleMove(play.level.grid, false));
        // Leaves something pending at turn 5, so the shuffle has to let time pass before it moves
        // any tile.
        play.turn.AddActionWithDelay(ActionRemoveCrackedState{}, 5);
        ASSERT_TRUE(play.turn.assist.Shuffle(play.turn, false));
        EXPECT_GT(play.turn.currentTurn, 5) << "what was on its way comes first";
        // Compared by id, so tiles may change places, but none may vanish, appear or change
        // colour.
        EXPECT_EQ(Tiles(play.level.grid), Tiles(play.before));
        // Rows count from the bottom, so the iced tile in the third line of four is at y = 1.
        EXPECT_TRUE(play.At(4, 1).Tile.IsAnyOf(TileState::IceCubeMod));
        EXPECT_TRUE(SearchMatchesSystem::AreNoMatches(play.level.grid));
        EXPECT_TRUE(SearchMatchesSystem::SearchForAnyPossibleMove(play.level.grid, true));
        play.record.Apply(play.before);
        EXPECT_EQ(play.before.FirstDifference(play.level.grid), "");
    }
}

TEST(Assist, AShuffleThatCannotHelpChangesNothing) {
    // One colour alone matches in any order, and the other two boards don't have three tiles of
    // any one colour.
    for (const char* board : {"r r r r\nr r r r", "r g b", "r g b\ny p o"}) {
        HitTurn play(board);
        EXPECT_FALSE(play.turn.assist.Shuffle(play.turn, true));
        EXPECT_EQ(play.level.grid.FirstDifference(play.before), "");
        EXPECT_FALSE(play.record.IsNotEmpty());
    }
}

namespace {

const AimingValues Aim{.WinLossModifier = 1, .AutomatchHelpThreshold = 1, .AutomatchHelpCooldown = 2};

// Which of five choices is taken, the least helpful being 0.
int Choose(const AssistParams& params, AssistMemory& memory) {
    std::vector<GenerateGridInfo> grids(5);
    // The most useful board comes first, with 5 moves down to 1, so the returned value runs from 4
    // for the most helpful to 0 for the least.
    for (int i = 0; i < 5; ++i) grids[i].UsefulMoves = 5 - i;
    const int place = AssistSystem::SelectGrid(grids, params, memory);
    return grids[place].UsefulMoves - 1;
}

}  // namespace

TEST(Assist, HelpsByHowTheLevelStands) {
    // With win minus loss as the balance, 0.7 passes the threshold of 0.5 and gets the least help,
    // while 0.2 falls to the second level, whose index of 0.5 picks the middle of five. That help
    // starts a cooldown of 3, so a balance of -0.2 waits three times. At -0.9, below -0.4, the
    // cooldown is passed over.
    const AssistRules rules{.AimingToWin = Aim,
                            .AimingToLose = Aim,
                            .GridHelpCooldown = 3,
                            .SkipGridHelpCooldownThreshold = -0.4f,
                            .HelpLevels = {{.Threshold = 0.5f, .GridIndex = 0}, {.Threshold = -1, .GridIndex = 0.5f}},
                            .UsefulMovesOnlyThreshold = 1};
    AssistMemory memory;
    EXPECT_EQ(Choose({.Config = &rules, .WinValue = 0.8f, .LossValue = 0.1f}, memory), 0);
    EXPECT_EQ(Choose({.Config = &rules, .WinValue = 0.3f, .LossValue = 0.1f}, memory), 2);
    EXPECT_EQ(memory.GridHelpCoolDown, 3);
    const AssistParams behind{.Config = &rules, .WinValue = 0.1f, .LossValue = 0.3f};
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Choose(behind, memory), 0) << "help has to wait";
    EXPECT_EQ(Choose(behind, memory), 2);
    EXPECT_EQ(Choose({.Config = &rules, .LossValue = 0.9f}, memory), 2) << "but not when it is urgent";
}

TEST(Assist, StagesMatchesWithNewTiles) {
    const AssistRules rules{
        .AimingToWin = Aim, .AimingToLose = Aim, .HelpLevels = {{}}, .MaxAutomatches = 1, .SimulationsToRun = 1};
    const AssistParams params{.Config = &rules, .WinValue = 2.5f};
    for (uint32_t seed = 1; seed <= 20; ++seed) {
        // A new g at the top left or a new b at the top right would each complete a column of
        // three. MaxAutomatches is 1, so exactly one match may come about.
        HitTurn play("? ? ?\ng r b\ng y b\nr b y", seed);
        play.turn.assist.DefineTiles(play.turn, &params, 0);
        SearchMatchesSystem::Matches matches;
        SearchMatchesSystem::FindAllMatches(play.level.grid, matches);
        EXPECT_EQ(matches.size(), 1u);
        EXPECT_FALSE(play.level.grid.HasAnyUndefinedTile());
        play.record.Apply(play.before);
        // The upper old tile of each pair that could match: its state on the replayed board must
        // equal the live one, whichever column was chosen.
        for (const Coords coords : {Coords(0, 2), Coords(2, 2)})
            EXPECT_EQ(play.before.GetCell(coords)->Tile.State, play.At(coords.X, coords.Y).Tile.State);
    }
}

TEST(Assist, CandidatesHaveAMove) {
    // A threshold of -9 is below any balance these values can give, so the one help level applies,
    // now with 40 simulations to choose from.
    const AssistRules rules{
        .AimingToWin = Aim, .AimingToLose = Aim, .HelpLevels = {{.Threshold = -9}}, .SimulationsToRun = 40};
    const AssistParams params{.Config = &rules, .LossValue = 0.1f};
    for (uint32_t seed = 1; seed <= 50; ++seed) {
        HitTurn play("? ? ? ? ? ?\n? ? ? ? ? ?\nr g b y r g\nb y r g b y", seed);
        play.turn.assist.DefineTiles(play.turn, &params, 0);
        EXPECT_TRUE(SearchMatchesSystem::SearchForAnyPossibleMove(play.level.grid, true));
    }
}
