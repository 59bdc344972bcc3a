/*
 * Pins the numbers behind the shared enums and the small functions that lead from one enum to
 * another. All of it is constants and lookups without a board, so each line stands alone and their
 * order is free. Sets of flags are compared as raw bits, so that a changed member shows even where
 * the name stays.
 */
#include "match3/rules/CellTypes.h"
#include "match3/rules/GoalType.h"
#include "match3/rules/TileMapper.h"

#include <gmock/gmock.h>

using namespace Zelk;

// Level files, tables and saves hold these numbers.
TEST(Vocabulary, StoredNumbersStay) {
    EXPECT_EQ(base::Bits(TileState::ArmorMod), 0x93u);
    // Some names stand for several flags: 0x3C001 is bit 0 with bits 14 to 17. Having one of these
    // bits is not yet being Chained.
    EXPECT_EQ(base::Bits(TileState::Chained), 0x3C001u);
    EXPECT_EQ(base::Bits(TileState::Sticker), 0x7C000u);
    EXPECT_EQ(base::Bits(TileState::ColorBomb), 0x2000068000u);
    EXPECT_EQ(base::Bits(TileState::Sand), 0x8007C010u);
    EXPECT_EQ(base::Bits(TileState::Tornado), 0x27C000u);
    EXPECT_EQ(base::Bits(TileState::FlowerPot), 0x80000068000u);
    EXPECT_EQ(base::Bits(TileState::SlotMachine), 0x4000000007C000u);
    EXPECT_EQ(base::Bits(DamageSource::PowerUp), 0x723020C0u);
    EXPECT_EQ(base::Bits(DamageSource::AllBase), 0xF63C7BC8u);
    // This is PowerUp with bits 18 and 24 added. Bit 24 is not in AllBase, so the base set does
    // not cover it.
    EXPECT_EQ(base::Bits(DamageSource::AddsToSuperBoost), 0x733420C0u);
    EXPECT_EQ(base::Bits(DamageSource::ForceSkipDestroyAnim), 0x83804000u);
    EXPECT_EQ(base::Bits(DamageSource::TargetingMechanicsWithGondola), 0x60000304u);
    EXPECT_EQ(base::Bits(GoalType::AssistRedefinedTypes), 0x0065FBDC93DE00FA);
    // Negative because the high bits are set: all 64 except bit 0 and bits 10 to 16.
    EXPECT_EQ(base::Bits(GoalType::GridBasedTypes), -130050);
    EXPECT_EQ(base::Bits(GoalType::StrictGridGoal), 0x0065FA5CC006007E);
    EXPECT_EQ(base::Bits(GoalType::AdjacentGoalTypes), 0x006D80BDF7FC03B8);
    // The same name has the number 53 here, 51 as a speciality and 37 as a target, so a cast
    // between these enums gives the wrong one.
    EXPECT_EQ(static_cast<int>(TileAsset::SlotMachine), 53);
    EXPECT_EQ(static_cast<int>(TileSpeciality::SlotMachine), 51);
    EXPECT_EQ(static_cast<int>(TileParamEnum::TileCreateCountForReaction), 36);
    EXPECT_EQ(static_cast<int>(TntTargetType::SlotMachine), 37);
}

TEST(Vocabulary, AssetsFindTheirSpecialityByName) {
    EXPECT_EQ(TileMapper::GetAssetDefaultSpeciality(TileAsset::Pinata), TileSpeciality::Pinata);
    EXPECT_EQ(TileMapper::GetAssetDefaultSpeciality(TileAsset::Sticker), TileSpeciality::Sticker);
    // An asset without a namesake gets None, and so does a bare number as in the next line;
    // neither throws.
    EXPECT_EQ(TileMapper::GetAssetDefaultSpeciality(TileAsset::Tnt), TileSpeciality::None);
    EXPECT_EQ(TileMapper::GetAssetDefaultSpeciality(static_cast<TileAsset>(9)), TileSpeciality::None);
}

TEST(Vocabulary, LayersBringTheirFlags) {
    using enum TileState;
    // The egg adds nothing beside the chain: the result is exactly Chained.
    EXPECT_EQ(TileMapper::UnwrapMods(ChainMod | EggMod, false), Chained);
    EXPECT_EQ(TileMapper::UnwrapMods(MoneyBagMod, false), MoneyBag);
    EXPECT_EQ(TileMapper::UnwrapMods(MoneyBagMod, true), None);
    // Sand decides before the chain is looked at.
    EXPECT_EQ(base::Bits(TileMapper::GetTileStateAllowedDamageSource(SandMod | ChainMod)), 0x7E3420C1u);
    EXPECT_EQ(base::Bits(TileMapper::GetTileStateAllowedDamageSource(GondolaMod)), 0x7A3020C5u);
    EXPECT_EQ(base::Bits(TileMapper::GetTileStateAllowedDamageSource(VaseMod)), 0x7E342BC1u);
    // The mask of the vase without bits 0 and 27.
    EXPECT_EQ(base::Bits(TileMapper::GetTileStateAllowedDamageSource(GiantPinataMod)), 0x76342BC0u);
}

TEST(Vocabulary, WhichSpecialLeads) {
    using enum TileSpeciality;
    const auto leads = TileSpecialityHelper::TileSpecialityComparison;
    // Equal ranks lead each other both ways. That is no strict order, so std::sort must not get
    // this function as it is.
    EXPECT_TRUE(leads(RowBreaker, ColumnBreaker) && leads(ColumnBreaker, RowBreaker));
    EXPECT_TRUE(leads(ColorBomb, Bomb) && !leads(Bomb, ColorBomb));
    EXPECT_TRUE(leads(Bomb, RowBreaker) && !leads(RowBreaker, Bomb));
}

TEST(Goals, NamesAndColours) {
    EXPECT_EQ(ToShortString(GoalType::Green), "Gr");
    EXPECT_EQ(ToShortString(GoalType::DestructibleWall), "DW");
    EXPECT_EQ(ToTileKind(GoalType::Red), TileKinds::Red);
    EXPECT_EQ(ToGoalType(TileKinds::White), GoalType::White);
    // The two directions fail differently: a kind without a goal gives None, a goal without a
    // colour throws.
    EXPECT_EQ(ToGoalType(TileKinds::COUNT), GoalType::None);
    EXPECT_ANY_THROW(ToTileKind(GoalType::Score));
    EXPECT_EQ(GetPriority(GoalType::BowlingPin), 25);
    EXPECT_EQ(GetPriority(GoalType::SlotMachine), 41);
    EXPECT_EQ(GetPriority(GoalType::GridBasedTypes), 0);
    EXPECT_EQ(GoalTypeExtensions::GetAllSingularGoals().size(), 56u);
    // The mask has 56 bits set but the list only 47 goals, so do not count bits to get the number
    // of goals.
    EXPECT_EQ(GoalTypeExtensions::GridBasedTypes().size(), 47u);
}
