/*
 * Compares random draws with fixed values for fixed seeds and counts how many draws the calls use
 * up.
 */
#include "match3/rules/Random.h"

#include <gmock/gmock.h>

using namespace Zelk;

TEST(Random, GivesTheSameSequenceEverywhere) {
    XorShiftRandom generator(1);
    EXPECT_EQ(generator.NextUInt32(), 88677267u);
    EXPECT_EQ(generator.NextUInt32(), 3267056546u);

    RandomSystem random(12345);
    std::vector<int> draws;
    for (int i = 0; i < 5; ++i) draws.push_back(random.Next(0, 10));
    EXPECT_THAT(draws, testing::ElementsAre(0, 5, 5, 1, 5));
}

TEST(Random, CountsItsDraws) {
    RandomSystem random(7);
    // The copy starts in the same state. PlaceIn(0) returns -1 without a draw; the calls after it
    // use five in all, so five draws on the copy bring both level again.
    RandomSystem other = random;
    EXPECT_EQ(random.PlaceIn(0), -1);
    EXPECT_EQ(random.GetRandomGenerationValues(), other.GetRandomGenerationValues());
    EXPECT_EQ(random.PlaceIn(1), 0);
    EXPECT_EQ(random.Next(5, 5), 5);
    int three[] = {1, 2, 3};
    random.DeterministicShuffle(three, 3);
    for (int i = 0; i < 5; ++i) other.Next(2);
    EXPECT_EQ(random.GetRandomGenerationValues(), other.GetRandomGenerationValues());
}
