/*
 * Checks small pieces of the events without a running game: moves between leagues in the stored
 * player state, the random scores, and the recognition of bot ids. Each test builds the data it
 * needs.
 */
#include "events/core/GameEventBase.h"
#include "events/core/GameEventScoreRandomGen.h"
#include "player/Player.h"
#include "support/ExpectedErrors.h"

#include <gtest/gtest.h>

namespace Zelk {

TEST(GameEventStateProxy, MovesBetweenLeaguesWithinTheirEnds) {
    const Player player(std::make_shared<PBGame::PBPlayer>());
    GameEventStateProxy proxy(player.PlayerDO());
    // Nothing is stored yet, and going down must not lead below the start at -1. Three promotions
    // from there give 2, which is Fire.
    proxy.DemoteCurrentLeauge("fair");
    proxy.GoToStartLeague("fair");
    EXPECT_EQ(proxy.GetPersistentInteger("Current_League_fair"), -1);
    for (int i = 0; i < 3; i++) proxy.PromoteCurrentLeague("fair");
    EXPECT_EQ(proxy.GetCurrentLeague("fair"), League::Fire);
    proxy.SetBestLeague("fair", League::Fire);
    // A lower league after a higher one leaves the best at 2.
    proxy.SetBestLeague("fair", League::Golden);
    EXPECT_EQ(proxy.GetPersistentInteger("Best_League_fair"), 2);
}

TEST(GameEventScoreRandomGen, HelpsThoseWhoAreBehindTheClock) {
    PBConfig::GameEventRandomGenConfig generator;
    generator.AvgResultOffset = 0.2f;
    base::Random random(1);
    // The middle of 10 to 30 is 20; the mean lies 4 above it with help and 4 below without. The
    // fixed seed makes the sums repeatable.
    for (const auto& [assist, mean] : {std::pair{true, 24}, {false, 16}}) {
        double sum = 0;
        for (int i = 0; i < 4000; i++)
            sum += GameEventScoreRandomGen::SpecialRandomGen(generator, 10, 30, assist, random);
        EXPECT_NEAR(sum / 4000, mean, 0.4);
    }
}

TEST(GameEventScoreRandomGen, RoundsHalvesToEvenAndGivesNothingWithoutAMultiplier) {
    GameEventMetaConfig meta;
    meta.GameEventRandomGenConfig.emplace();
    meta.StageScoreMultipliers["Good"] = 0.5f;
    // Equal ends leave nothing to chance: 25 * 0.5 = 12.5 gives 12, and 27 * 0.5 = 13.5 gives 14.
    EXPECT_EQ(GameEventScoreRandomGen::GenerateForCompletionEvent("a", meta, Stage::Good, {25, 25}, 0, 0), 12);
    EXPECT_EQ(GameEventScoreRandomGen::GenerateForCompletionEvent("a", meta, Stage::Good, {27, 27}, 0, 0), 14);
    support::ExpectError("Multiplier not found for Complete");
    EXPECT_EQ(GameEventScoreRandomGen::GenerateForCompletionEvent("a", meta, Stage::Complete, {27, 27}, 0, 0), 0);
}

TEST(GameEventBase, KnowsBotsByTheirIds) {
    // The two ids differ in a single digit of the first group, b against a.
    EXPECT_TRUE(GameEventBase::IsBot("000000b0-00b0-0b0-0b0-0000000000b0"));
    EXPECT_FALSE(GameEventBase::IsBot("000000a0-00b0-0b0-0b0-0000000000b0"));
}

}  // namespace Zelk
