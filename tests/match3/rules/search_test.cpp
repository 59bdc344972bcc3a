/*
 * Checks the search for matches on a board and for the moves that would make one. MatchesOf and
 * MovesOf turn the results into short texts, so the expected lists can show content and order
 * together. Matches are rows, columns or squares of one colour; moves are swaps of neighbours or
 * double taps on specials. Since y counts from the bottom, the last row of a text is reported
 * first.
 */
#include "match3/rules/BoardText.h"
#include "match3/rules/search/SearchMatchesSystem.h"

#include <gmock/gmock.h>

using namespace Zelk;
using namespace SearchMatchesSystem;
using testing::ElementsAre;

namespace {

// A text such as E3[0,1] gives direction, length and start; a square has the word in place of the
// direction.
std::vector<std::string> MatchesOf(const Grid& grid) {
    Matches matches;
    FindAllMatches(grid, matches);
    std::vector<std::string> texts;
    for (const Match& match : matches)
        texts.push_back((match.MatchType == MatchType::Square ? "square" : base::ToText(match.Direction)) +
                        std::to_string(match.Length) + match.Start.ToString());
    return texts;
}

// "x,y x,y type" for each.
std::vector<std::string> MovesOf(std::string_view board) {
    Moves moves;
    SearchForAllPossibleMoves(ReadBoard(board), moves);
    std::vector<std::string> texts;
    for (const PossibleMove& move : moves)
        texts.push_back(Coords(move.FirstCell).ToString() + Coords(move.SecondCell).ToString() +
                        base::ToText(move.Type));
    return texts;
}

}  // namespace

TEST(SearchMatches, FindsRowsThenColumnsThenSquares) {
    // Nine equal cells give three rows, three columns and four overlapping squares. In the second
    // board the row and the column share the b at [2,2], and both are reported in full.
    EXPECT_THAT(MatchesOf(ReadBoard("r r r\nr r r\nr r r")),
                ElementsAre("E3[0,0]", "E3[0,1]", "E3[0,2]", "N3[0,0]", "N3[1,0]", "N3[2,0]", "square4[0,0]",
                            "square4[0,1]", "square4[1,0]", "square4[1,1]"));
    EXPECT_THAT(MatchesOf(ReadBoard("r g b g p\nb b b b b\ng r b r g\np g b g r")), ElementsAre("E5[0,2]", "N4[2,0]"));
}

TEST(SearchMatches, WhatBreaksARow) {
    // A chain leaves a tile matchable, whereas Ivy or a vase takes it out of the row. Neither ?
    // nor * matches its own like.
    const struct {
        const char* row;
        bool matches;
    } cases[] = {{"r r r", true},
                 {"r r g r r", false},
                 {"r r - r r", false},
                 {"r r . r r", false},
                 {"r r r/Ivy r", false},
                 {"? ? ?", false},
                 {"* * *", false},
                 {"r r r(ChainLayerCount=1)", true},
                 {"r r r(VaseLayerCount=1)", false}};
    for (const auto& [row, matches] : cases) EXPECT_EQ(!AreNoMatches(ReadBoard(row)), matches) << row;

    Grid moving = ReadBoard("r r r");
    // One tile in transition is enough to break the row, though its colour is unchanged.
    moving.GetCell({1, 0})->Tile.Add(TileState::InTransition);
    EXPECT_TRUE(AreNoMatches(moving));
}

TEST(SearchMatches, MatchesOfOneCellAreThoseOfTheWholeBoard) {
    const Grid grid = ReadBoard("g r b p\nr r r g\ng r r b\nb r g p");
    Matches all, through;
    FindAllMatches(grid, all);
    // The row, the column and the square of reds all pass through [1,1] or [1,2]. Matches that
    // both cells share must be listed once, or the two lists would differ in length.
    FindMatchesForCells(grid, {1, 1}, {1, 2}, through);
    EXPECT_THAT(through, testing::UnorderedElementsAreArray(all));
    through.clear();
    FindMatchForCell(grid, {0, 0}, through);
    EXPECT_TRUE(through.empty());
}

TEST(PossibleMoves, SimpleSwaps) {
    EXPECT_THAT(MovesOf("r r g r"), ElementsAre("[2,0][3,0]Simple"));
    // An empty cell can take part in a swap, while Ivy, a chain or water on the g prevents it.
    EXPECT_THAT(MovesOf("r r . r"), ElementsAre("[2,0][3,0]Simple"));
    EXPECT_THAT(MovesOf("r r g/Ivy r"), ElementsAre());
    EXPECT_THAT(MovesOf("r r g(ChainLayerCount=1) r"), ElementsAre());
    EXPECT_THAT(MovesOf("r r g/Water r"), ElementsAre());
    Grid walled = ReadBoard("r r g r");
    walled.AddWallBetween({2, 0}, CardinalDirections::E);
    EXPECT_FALSE(SearchForAnyPossibleMove(walled, false));
}

TEST(PossibleMoves, Specials) {
    // A double tap names the same cell twice, and the swaps are listed before the taps.
    EXPECT_THAT(MovesOf("= g"), ElementsAre("[0,0][1,0]Simple", "[0,0][0,0]DoubleTap"));
    EXPECT_THAT(MovesOf("= *"), ElementsAre("[0,0][1,0]Bomb", "[0,0][0,0]DoubleTap", "[1,0][1,0]DoubleTap"));
    EXPECT_THAT(MovesOf("@ g"), ElementsAre("[0,0][1,0]ColorBomb", "[0,0][0,0]DoubleTap"));
    EXPECT_THAT(MovesOf("* ."), ElementsAre("[0,0][1,0]Simple", "[0,0][0,0]DoubleTap"));
    EXPECT_THAT(MovesOf("+(IceLayerCount=1) g"), ElementsAre());
    EXPECT_TRUE(SearchForAnyPossibleMove(ReadBoard("@ g"), false));
    // With true, neither the swap nor the tap of @ counts as a move.
    EXPECT_FALSE(SearchForAnyPossibleMove(ReadBoard("@ g"), true));

    const PossibleMove tap{.FirstCell = Coords(1, 0), .SecondCell = Coords(1, 0), .Type = PossibleMoveType::DoubleTap};
    EXPECT_EQ(ToPlayerInput(tap), PlayerInputDoubleTap({1, 0}));
}

TEST(PossibleMoves, AddsMatchesOfOneColour) {
    PossibleMove move;
    const Grid grid = ReadBoard("g p b g\np g b p\ng p r g\nr r b r");
    // After the swap row 0 is r r r r, and column 2 has b from y = 1 to 3: two matches with 4 + 3
    // = 7 cells. Their colours differ, so the lengths are not added and the greatest stays 4. The
    // call names [2,1] first, yet the move starts at [2,0].
    ASSERT_TRUE(TryFindPossibleMoveBetweenCells(grid, {2, 1}, {2, 0}, move, false));
    EXPECT_EQ(Coords(move.FirstCell), Coords(2, 0));
    EXPECT_EQ(move.Matches.Count(), 2);
    EXPECT_EQ(move.GetLongestMatchLength(), 4);
    EXPECT_EQ(move.GetMaxEqualMatchesLength(), 4);
    EXPECT_EQ(move.GetAllInvolvedCoords().Count(), 7);
}

TEST(PossibleMove, TellsWhereEachOfItsTilesGoes) {
    // N points towards larger y. A cell outside the move has no direction and throws, and so does
    // a tap, whose two cells are the same.
    const PossibleMove swap{Coords(1, 1), Coords(1, 2)}, tap{Coords(1, 1), Coords(1, 1)};
    EXPECT_EQ(swap.GetMoveDirectionForTile({1, 1}), CardinalDirections::N);
    EXPECT_EQ(swap.GetMoveDirectionForTile({1, 2}), CardinalDirections::S);
    EXPECT_ANY_THROW(swap.GetMoveDirectionForTile({0, 1}));
    EXPECT_ANY_THROW(tap.GetMoveDirectionForTile({1, 1}));
}
