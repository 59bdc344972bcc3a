/*
 * Pins down board geometry: how coordinates compare, hash and parse, in which order a square and a
 * cell set are walked, and how directions join and measure. North is towards greater y. Comparison
 * goes by row and then column, but GetCoordsAround goes by column first.
 */
#include "match3/rules/CardinalDirections.h"
#include "match3/rules/CellSet.h"

#include <gmock/gmock.h>

using namespace Zelk;
using namespace CardinalDirectionsHelper;
using testing::ElementsAre;

TEST(Coords, OrderHashAndText) {
    EXPECT_LT(Coords(9, 6), Coords(0, 7));
    EXPECT_LT(Coords(2, 7), Coords(5, 7));
    EXPECT_EQ(Coords(0, 0).GetHashCode(), 292984781);
    EXPECT_EQ(Coords(1, 2).GetHashCode(), 276207160);
    // Fractions are cut towards zero: -1.7 becomes -1, where rounding down would give -2.
    EXPECT_EQ(Coords(BoardPoint{2.9f, -1.7f}), Coords(2, -1));

    struct {
        const char* text;
        bool isValid;
        Coords coords;
    } cases[] = {{"[ 3, 5 ]", true, {3, 5}}, {"3,5", true, {3, 5}}, {"[-1,+2]", true, {-1, 2}}, {"[3;5]", false, {}},
                 {"[3,5,1]", false, {}},     {"", false, {}},       {"[,]", false, {}}};
    for (const auto& [text, isValid, coords] : cases) {
        // Starting from 7,7 shows that a failed parse resets the result to the default instead of
        // leaving it alone.
        Coords parsed(7, 7);
        EXPECT_EQ(Coords::StringToCoords(text, parsed), isValid) << text;
        EXPECT_EQ(parsed, coords) << text;
    }
}

TEST(Coords, SquareAroundGoesColumnByColumn) {
    EXPECT_THAT(CoordsHelper::GetCoordsAround({4, 4}, 1, false),
                ElementsAre(Coords(3, 3), Coords(3, 4), Coords(3, 5), Coords(4, 3), Coords(4, 5), Coords(5, 3),
                            Coords(5, 4), Coords(5, 5)));
    EXPECT_TRUE(CoordsHelper::GetCoordsAround({4, 4}, -1, true).IsEmpty());
}

TEST(Directions, TurnJoinAndMeasure) {
    using enum CardinalDirections;
    EXPECT_EQ(Reversed(N), S);
    EXPECT_EQ(Reversed(NE), SW);
    EXPECT_EQ(Reversed(E_W), E_W);
    EXPECT_EQ(Join(E, N), NE);
    EXPECT_EQ(Join(S, W), SW);
    EXPECT_ANY_THROW(Join(N, S));
    EXPECT_EQ(GetCardinalDirectionFromCoords({0, 0}, {5, 1}), NE);
    // A cell compared with itself has no direction, and S is the answer for that case.
    EXPECT_EQ(GetCardinalDirectionInSameLineFromCoords({2, 2}, {2, 2}), S);
    EXPECT_THAT(SplitIntoSingleDirections(N_E_S_W), ElementsAre(N, E, S, W));
    CardinalDirections direction;
    int distance;
    EXPECT_TRUE(GetDistanceAndDirrection({2, 2}, {2, 5}, direction, distance));
    EXPECT_EQ(direction, N);
    EXPECT_EQ(distance, 3);
    // A diagonal is not a single line here, so no distance is found.
    EXPECT_FALSE(GetDistanceAndDirrection({2, 2}, {3, 3}, direction, distance));
}

TEST(CellSet, WalksRowByRowAndIgnoresWhatIsOffTheBoard) {
    CellSet set;
    for (const Coords c : {Coords(10, 10), Coords(0, 6), Coords(9, 5), Coords(10, 0), Coords(-1, 3), Coords(11, 3)})
        set.Add(c);
    EXPECT_EQ(set.Count(), 4);
    std::vector<Coords> walked;
    for (const Coords c : set) walked.push_back(c);
    // x runs from 0 to 10, so -1 and 11 were dropped without an error. The walk goes by y and then
    // x, whatever the order of adding.
    EXPECT_THAT(walked, ElementsAre(Coords(10, 0), Coords(9, 5), Coords(0, 6), Coords(10, 10)));
}
