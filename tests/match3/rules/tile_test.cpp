/*
 * Builds single tiles through the factory and checks how hits, deaths, parameters and masks work
 * together. Each test starts from Make, changes the tile by hand if it has to, and reads back its
 * state; there is no board, and the tests share nothing. An ice or chain layer that has to peel
 * off needs both its count as a parameter and its flag through Add.
 */
#include "match3/rules/TileFactory.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/TileRules.h"

#include <gmock/gmock.h>

using namespace Zelk;
using testing::ElementsAre;
using enum TileParamEnum;

// All tiles get the id 1, which does no harm as nothing here looks a tile up by its id.
static Tile Make(TileAsset asset, const Tile::Params& params = {}, TileKinds kind = TileKinds::Red) {
    return TileFactory::CreateTileByAsset(1, asset, {}, kind, params);
}

TEST(Tile, HitsPeelLayersBeforeHitPoints) {
    Tile tile = Make(TileAsset::Simple, {{IceLayerCount, 1}, {ChainLayerCount, 2}});
    tile.Add(TileState::ChainMod);
    tile.Add(TileState::IceCubeMod);
    EXPECT_FALSE(tile.CanBeDamagedBy(DamageSource::Adjacent, TileKinds::Red));
    // The chain goes before the ice. From 2 to 1 it loses no flag and gives None, from 1 to 0 it
    // gives the whole Chained set. With one ice layer and one hit point that makes four calls.
    EXPECT_EQ(tile.ReduceHitPoints(), TileState::None);
    EXPECT_EQ(tile.ReduceHitPoints(), TileState::Chained);
    EXPECT_TRUE(tile.Is(TileState::IceCube)) << "the flags that both layers bring stay with the ice";
    EXPECT_TRUE(tile.CanBeDamagedBy(DamageSource::Adjacent, TileKinds::Red));
    EXPECT_EQ(tile.ReduceHitPoints(), TileState::IceCube);
    EXPECT_EQ(tile.State, TileState::None);
    EXPECT_FALSE(tile.IsDead());
    EXPECT_EQ(tile.ReduceHitPoints(), TileState::None);
    EXPECT_TRUE(tile.IsDead() && tile.OnBeforeDieReaction() && tile.IsDead());
}

TEST(Tile, LastLayerOfAnEggIsTheEgg) {
    Tile egg = Make(TileAsset::Egg, {{EggLayerCount, 1}});
    EXPECT_EQ(egg.ReduceHitPoints(), TileState::Egg);
    EXPECT_TRUE(egg.IsDead());
}

TEST(Tile, SandIsALayerOnATileAndAllOfASandTile) {
    Tile covered = Make(TileAsset::Simple);
    // The result is SandMod for both tiles, so it does not tell whether the tile died; only IsDead
    // does.
    covered.Add(TileState::SandMod);
    EXPECT_EQ(covered.ReduceHitPoints(), TileState::SandMod);
    EXPECT_EQ(covered.State, TileState::None);
    EXPECT_FALSE(covered.IsDead());
    Tile sand = Make(TileAsset::Sand);
    EXPECT_EQ(sand.ReduceHitPoints(), TileState::SandMod);
    EXPECT_TRUE(sand.IsDead());
}

TEST(Tile, SomeKindsHaveSeveralLives) {
    // Counts deaths until the tile stays dead. MarkAsDead has to come first, since the reaction
    // after it may bring the tile back. The limit of 9 ends the loop for a kind that returns each
    // time.
    const auto lives = [](Tile tile) {
        int count = 0;
        do {
            tile.MarkAsDead();
            EXPECT_TRUE(tile.OnBeforeDieReaction());
            ++count;
        } while (!tile.IsDead() && count < 9);
        return count;
    };
    // RestoresCount 3 means three deaths in all, not three more after the first.
    EXPECT_EQ(lives(Make(TileAsset::Monkey, {{RestoresCount, 3}})), 3);
    EXPECT_EQ(lives(Make(TileAsset::TukTuk, {{TukTukCount, 0}})), 1);
    EXPECT_EQ(lives(Make(TileAsset::Toad, {{RestoresCount, 1}})), 9) << "a toad does not count";
    EXPECT_EQ(lives(Make(TileAsset::Sheep)), 1);
}

TEST(Tile, KindsCompleteTheirParameters) {
    // The factory caps at 3 and leaves less alone: 5 becomes 3, 2 stays 2.
    EXPECT_EQ(Make(TileAsset::Sheep, {{AdjacentHp, 5}}).GetParam(AdjacentHp), 3);
    EXPECT_EQ(Make(TileAsset::Sheep, {{AdjacentHp, 2}}).GetParam(AdjacentHp), 2);
    EXPECT_EQ(Make(TileAsset::Hen, {{TileToSpawnFromReaction, 31}}).GetParam(TileToSpawnFromReaction), 29);
    // Make asked for Red, so the bomb has dropped the colour by itself.
    EXPECT_EQ(Make(TileAsset::Bomb).Kind, TileKinds::None);
    Tile sheep = Make(TileAsset::Sheep);
    // SetParam writes past the factory. A plain copy keeps the 0, while Clone puts 3 in its place,
    // so the two are not interchangeable.
    sheep.SetParam(AdjacentHp, 0);
    EXPECT_EQ(Tile(sheep).GetParam(AdjacentHp), 0);
    EXPECT_EQ(sheep.Clone().GetParam(AdjacentHp), 3) << "a clone fills up what its kind needs";
}

TEST(Tile, RemovingNeverTakesWhatTheKindHas) {
    Tile sticker = Make(TileAsset::Sticker);
    // The call is no error; a flag that belongs to the kind simply stays.
    sticker.Remove(TileState::ZeroGravity);
    EXPECT_TRUE(sticker.Is(TileState::ZeroGravity));
}

TEST(Tile, DamageMasksOfTheKinds) {
    // In the order of the specialities; a stored tile gets its masks from here.
    EXPECT_EQ(base::Bits(Make(TileAsset::Squid).AllowedDamageSource()), 0x7E742BC1u);
    EXPECT_EQ(base::Bits(Make(TileAsset::Safe).AllowedDamageSource()), 0x76342BC0u);
    EXPECT_EQ(base::Bits(Make(TileAsset::ColorBomb).AllowedDamageSource()), 0x21800000u);
    EXPECT_EQ(base::Bits(Make(TileAsset::BlinkingTile).AllowedDamageSource()), 0x003003C0u);
    EXPECT_EQ(base::Bits(Make(TileAsset::Propeller).AllowedDamageSource()), 0xF7BC7BC8u);
    EXPECT_EQ(base::Bits(Make(TileAsset::Litter).BoostersApplicability()), 0xC0E2u);
    EXPECT_EQ(base::Bits(Make(TileAsset::Bomb).BoostersApplicability()), 0xFFF7u);
}

TEST(Tile, WhatItCountsForTheAssist) {
    const auto pairsOf = [](const Tile& tile) {
        AssistPairs pairs;
        AddAssistState(tile, pairs);
        return pairs;
    };
    EXPECT_THAT(pairsOf(Make(TileAsset::Hen, {{AdjacentHp, 2}})), ElementsAre(AssistPair{GoalType::Chicken, 5}));
    // One tile may add two pairs for the same goal, and ElementsAre holds them to this order.
    EXPECT_THAT(pairsOf(Make(TileAsset::Bowling, {{AdjacentHp, 3}})),
                ElementsAre(AssistPair{GoalType::BowlingPin, 1}, AssistPair{GoalType::BowlingPin, 3}));
    EXPECT_THAT(pairsOf(Make(TileAsset::Bush, {{AdjacentHp, 3}})),
                ElementsAre(AssistPair{GoalType::Bush, 3}, AssistPair{GoalType::Backgrounds, 16}));
    Tile chained = Make(TileAsset::Simple, {{ChainLayerCount, 2}});
    chained.Add(TileState::ChainMod);
    EXPECT_THAT(pairsOf(chained), ElementsAre(AssistPair{GoalType::Chains, 2}));
}
