/*
 * Strikes single tiles of many kinds and checks how each one loses layers, shrinks, changes
 * colour, rides on or leaves something behind. Nearly all tests build a HitTurn from a text board,
 * play hits with Land, and read the tile's parameters after each one. Some change the goals, the
 * settings or the colours in use before striking, because the result depends on them. The gondola
 * tests also read the recorded actions, since the order and speed of a ride show only there.
 */
#include "match3/rules/HitTurn.h"
#include "match3/rules/kinds/TileHit.h"

#include <gmock/gmock.h>

using namespace Zelk;
using testing::ElementsAre;
using testing::ElementsAreArray;
using P = TileParamEnum;

// Marks a blow after which the tile is no longer there. Zero would not do, as a golden scarab can
// stand with 0 layers.
static constexpr int Gone = -1;

// What each blow leaves of the layers, up to the one that kills.
TEST(Kinds, LayersGoOneByOne) {
    // The length of left is also the number of blows. Rows that do not end in Gone show a tile
    // that such a hit cannot harm: the safe stays at 2 however often it is struck from beside.
    const struct {
        const char* board;
        DamageSource source;
        std::vector<int> left;
    } cases[] = {
        {"Litter(AdjacentHp=2) .", DamageSource::Adjacent, {1, Gone}},
        {"Bush(AdjacentHp=3) .", DamageSource::Adjacent, {2, 1, Gone}},
        {"Bowling(AdjacentHp=2) .", DamageSource::Adjacent, {2, 1, Gone}},  // the first one opens it
        {"FireWorks(AdjacentHp=2) .", DamageSource::Bomb, {1, Gone}},
        {"Shelf(AdjacentHp=4,SizeX=2,SizeY=1) .", DamageSource::Adjacent, {2, Gone}},  // two for each mug
        {"JellyFish(AdjacentHp=4,JellyFishColor=1) .", DamageSource::Bomb, {2, Gone}},
        {"GoldenScarab(AdjacentHp=2,GoldenScarabCount=1) .", DamageSource::Bomb, {1, 0, Gone}},  // stays empty
        {"GoldenScarab(AdjacentHp=2,GoldenScarabCount=0) .", DamageSource::Bomb, {1, Gone}},
        {"SlotMachine(AdjacentHp=4,SlotMachineOutcome=4) .", DamageSource::Bomb, {3, 2, 1, Gone}},
        {"SlotMachine(AdjacentHp=4,SlotMachineOutcome=4) .", DamageSource::Adjacent, {4, 4}},  // nobody started it
        {"Sheep .", DamageSource::Adjacent, {2, 1, Gone}},
        {"Safe(AdjacentHp=2) .", DamageSource::Adjacent, {2, 2}},
        {"TukTuk(AdjacentHp=1,TukTukCount=0) .", DamageSource::Bomb, {1, 1}},
        {"TukTuk(AdjacentHp=1,TukTukCount=0) .", DamageSource::TukTuk, {Gone}},
    };
    for (const auto& [board, source, left] : cases) {
        HitTurn turn(board);
        // Both cells get a mug, one for each half of the shelf. This is done by hand, so the
        // starting board is copied again.
        turn.turn.grid.GetCell({0, 0})->ShelfMugCount = turn.turn.grid.GetCell({1, 0})->ShelfMugCount = 1;
        turn.before = turn.turn.grid;
        GoalState goals;
        goals.AddNewGoal(GoalType::GoldenScarab, 2);
        turn.level.goals.RefreshForLevel(goals);
        std::vector<int> found;
        for (int blow = 0; blow < static_cast<int>(left.size()); ++blow) {
            // A tile with a SizeX above 1 is struck one cell further with each blow, so the shelf
            // loses the mug at x 0 and then the one at x 1: 4, 2, gone. The others are struck at x
            // 0 each time.
            turn.Land({turn.Param(0, 0, P::SizeX) > 1 ? blow : 0, 0}, source);
            found.push_back(turn.At(0, 0).HasTile() ? turn.Param(0, 0, P::AdjacentHp) : Gone);
        }
        EXPECT_THAT(found, ElementsAreArray(left)) << board;
    }
}

TEST(Kinds, BarsShrinkFromTheirFarEnd) {
    const struct {
        const char* bar;
        Coords farEnd;
        P length;
    } cases[] = {
        {"IceBar(AdjacentHp=2,SizeX=3,SizeY=1,IceBarOrientation=0)", {4, 2}, P::SizeX},
        {"IceBar(AdjacentHp=2,SizeX=3,SizeY=1,IceBarOrientation=180)", {0, 2}, P::SizeX},
        {"MetalBar(AdjacentHp=2,SizeX=1,SizeY=3,MetalBarOrientation=90)", {2, 4}, P::SizeY},
        {"MetalBar(AdjacentHp=2,SizeX=1,SizeY=3,MetalBarOrientation=-90)", {2, 0}, P::SizeY},
    };
    for (const auto& [bar, farEnd, length] : cases) {
        // The bar starts in the middle of a 5 by 5 board, so a length of 3 fits in all four
        // directions and its far end is on the edge, two cells away.
        HitTurn turn(". . . . .\n. . . . .\n. . " + std::string(bar) + " . .\n. . . . .\n. . . . .");
        // Without this check the later one, that the far end is free, would also pass for a bar
        // that never reached it.
        EXPECT_TRUE(turn.turn.grid.GetCell(farEnd)->HasMultiSizeCellReference()) << bar;
        turn.Land({2, 2}, DamageSource::Bomb);
        EXPECT_EQ(turn.Param(2, 2, length), 2) << bar;
        EXPECT_FALSE(turn.turn.grid.GetCell(farEnd)->HasMultiSizeCellReference()) << bar;
        turn.Land({2, 2}, DamageSource::Bomb);
        EXPECT_FALSE(turn.At(2, 2).HasTile()) << bar;
        // The cell's own flags must go with the tile, or the cell would still count as part of a
        // bar.
        EXPECT_FALSE(turn.At(2, 2).IsAnyOf(CellState::IceBar | CellState::MetalBar)) << bar;
    }
}

// Builds the packed state from kinds in slot order, the first one in slot 0, so a test can name
// the colours it expects. None stands for an emptied slot.
static int Slots(std::initializer_list<TileKinds> kinds) {
    int state = 0, slot = 0;
    for (const TileKinds kind : kinds) state = ColorSlots::Set(state, slot++, ColorSlots::Encode(kind));
    return state;
}

TEST(Kinds, MatchesTakeThingsOfTheirColour) {
    using enum TileKinds;
    HitTurn turn("DynamiteBox(AdjacentHp=3,DynamiteSticksCount=3,DynamiteBoxColors=" +
                 std::to_string(Slots({Red, Blue, Red})) + ")");
    // Of the two red sticks only the first goes. Yellow finds no stick and leaves the count at 2,
    // the next red takes slot 2, and the bomb takes the blue one without regard to colour, which
    // ends the box.
    turn.Land({0, 0}, DamageSource::Adjacent, Red);
    EXPECT_EQ(turn.Param(0, 0, P::DynamiteBoxColors), Slots({None, Blue, Red}));
    turn.Land({0, 0}, DamageSource::Adjacent, Yellow);
    EXPECT_EQ(turn.Param(0, 0, P::DynamiteSticksCount), 2);
    turn.Land({0, 0}, DamageSource::Adjacent, Red);
    EXPECT_EQ(turn.Param(0, 0, P::DynamiteBoxColors), Slots({None, Blue, None}));
    turn.Land({0, 0}, DamageSource::Bomb);
    EXPECT_FALSE(turn.At(0, 0).HasTile());

    HitTurn crate("ColorCrate:b(AdjacentHp=1)");
    crate.Land({0, 0}, DamageSource::Adjacent, Red);
    EXPECT_TRUE(crate.At(0, 0).HasTile());
    crate.Land({0, 0}, DamageSource::Adjacent, Blue);
    EXPECT_FALSE(crate.At(0, 0).HasTile());
}

TEST(Kinds, SquidsGoFromWhereTheyWereHit) {
    using enum TileKinds;
    // The text has no closing bracket, so that each board below can add more parameters or just
    // close it.
    const std::string squid =
        "Squid(SizeX=2,SizeY=2,SquidsCount=4,SquidsState=" + std::to_string(Slots({Red, Blue, Green, Yellow}));
    HitTurn turn(". .\n" + squid + ") .");
    // The squid covers {0, 0} to {1, 1}. A bomb takes the one in the struck corner, here the last
    // slot, while a match takes the one of its colour wherever it is.
    turn.Land({1, 1}, DamageSource::Bomb);
    EXPECT_EQ(turn.Param(0, 0, P::SquidsState), Slots({Red, Blue, Green, None}));
    turn.Land({0, 1}, DamageSource::Adjacent, Blue);
    EXPECT_EQ(turn.Param(0, 0, P::SquidsState), Slots({Red, None, Green, None}));
    turn.Land({0, 0}, DamageSource::Bomb);
    // Red and green are left, and both bombs land on the same cell. The second must therefore take
    // one from another slot.
    turn.Land({0, 0}, DamageSource::Bomb);
    EXPECT_FALSE(turn.At(0, 0).HasTile());

    // The last layer goes with two of them.
    HitTurn layered(". .\n" + squid + ",AdjacentHp=1) .");
    // One bomb ends the last layer, whose AdjacentHp then reads -1, and takes one squid with it: 4
    // to 3.
    layered.Land({0, 0}, DamageSource::Bomb);
    EXPECT_EQ(layered.Param(0, 0, P::SquidsCount), 3);
    EXPECT_EQ(layered.Param(0, 0, P::AdjacentHp), -1);
}

TEST(Kinds, JellyfishKeepsItsColourWhenThereIsNoOther) {
    HitTurn turn("JellyFish(AdjacentHp=5,JellyFishColor=1)");
    // With green as the only colour in use there is nothing to change to, so 1 stays. Adding white
    // leaves one other choice, which makes the result certain without fixing the draw.
    turn.params.UsedKinds = {TileKinds::Green};
    turn.Land({0, 0}, DamageSource::Bomb);
    EXPECT_EQ(turn.Param(0, 0, P::JellyFishColor), 1);
    turn.params.UsedKinds = {TileKinds::Green, TileKinds::White};
    turn.Land({0, 0}, DamageSource::Bomb);
    EXPECT_EQ(turn.Param(0, 0, P::JellyFishColor), 7);
}

TEST(Kinds, GondolaRidesToTheFlag) {
    const char* river = "Gondola(SizeX=2,SizeY=1)/Water ./Water ./Water ./Water/FlagEnd";
    HitTurn turn(river);
    // One hit moves the gondola by one cell, from x 0 to x 1.
    turn.Land({0, 0}, DamageSource::Bomb);
    EXPECT_EQ(turn.At(1, 0).Tile.Speciality, TileSpeciality::Gondola);
    // What flies there gives it a push, which moves it a step later.
    turn.Land({1, 0}, DamageSource::Propeller);
    EXPECT_EQ(turn.turn.grid.CountAllTiles([](const Tile&) { return true; }), 0);

    // Two cells long on a river of two, this gondola covers the flag from the start. One bomb does
    // not take it off the board.
    HitTurn shortWay("Gondola(SizeX=2,SizeY=1)/Water ./Water/FlagEnd");
    shortWay.Land({0, 0}, DamageSource::Bomb);
    EXPECT_TRUE(shortWay.At(0, 0).HasTile());
}

// A whole ride is shown at once, ahead of the turns on its way.
TEST(Kinds, GondolaShownAtABendCoversOnlyWater) {
    HitTurn turn("Gondola(SizeX=2,SizeY=1)/Water ./Water ./Water .\n"
                 "- - ./Water -\n"
                 "- - ./Water/FlagEnd -");
    Grid shown = turn.turn.grid;
    for (const int x : {0, 1}) turn.Land({x, 2}, DamageSource::Bomb);
    // The condition is used for its side effect: it applies each recorded ride to the copy of the
    // starting board. The count of 1 shows that two hits gave a single ride.
    EXPECT_EQ(turn.record.Actions.CountIf<ActionMoveGondola>([&](const auto& ride) {
        ride.Apply(shown);
        return true;
    }),
              1);
    EXPECT_EQ(shown.GetCell({2, 2})->Tile.Speciality, TileSpeciality::Gondola);
    // Drawn eastwards from {2, 2}, the gondola would also cover {3, 2}, which is not water. That
    // cell must stay free.
    EXPECT_TRUE(shown.GetCell({3, 2})->CanAcceptTile());
}

TEST(Kinds, GondolaHurriesToWhereTheNextFlightLands) {
    HitTurn turn("Gondola(SizeX=2,SizeY=1)/Water ./Water ./Water ./Water ./Water ./Water/FlagEnd");
    for (const int x : {0, 1}) {
        // The flight and the hit carry the same id, which ties the landing to the flight that was
        // announced. The action is added first, so it is in the record when the hit is played.
        const int id = turn.level.TakeEffectId();
        turn.turn.AddAction(ActionPropellerFlight{.PropellerId = id, .TargetCoords = Coords(x, 0)});
        Hit hit = CellHit({x, 0}, DamageSource::Propeller, 1);
        hit.BoostInfo = PropellerInfo(id);
        turn.turn.queue.AppendHit(0, hit);
        turn.Run();
    }
    EXPECT_EQ(turn.CountActions<ActionMoveGondola>(), 2);
    EXPECT_EQ(turn.record.Actions.CountIf<ActionMoveGondola>([](const auto& ride) { return ride.FastSpeed; }), 1);
}

TEST(Kinds, SlotMachineGivesWhatIsLeft) {
    // The settings are taken by value, so moving them into the turn leaves the caller's copy whole
    // for the next spin.
    const auto spin = [](SimulationSettings settings, uint32_t seed) {
        HitTurn turn("SlotMachine(AdjacentHp=4,SlotMachineOutcome=4)", seed);
        turn.params.Settings = std::make_shared<SimulationSettings>(std::move(settings));
        turn.Land({0, 0}, DamageSource::Bomb);
        return static_cast<SlotMachineRewardType>(turn.Param(0, 0, P::SlotMachineOutcome));
    };
    using enum SlotMachineRewardType;
    for (uint32_t seed = 1; seed < 200; ++seed) {
        SimulationSettings settings;
        EXPECT_EQ(spin(settings, seed), None);
        // Nothing without weight is ever given, whatever is drawn.
        settings.SlotMachineRewards = {{Bomb, {1, 0}}, {Propeller, {1, 1}}, {ColorBomb, {1, 0}}};
        EXPECT_EQ(spin(settings, seed), Propeller);
        // With a limit of 0 even the only reward that has a weight may not be given, so None is
        // left.
        settings.SlotMachineMaxSameSpawnsPerLevel = 0;
        EXPECT_EQ(spin(settings, seed), None);
    }
}

TEST(Kinds, DyingTilesLeaveOthers) {
    HitTurn hen("r r r\nr Hen r\nr r r");
    hen.Land({1, 1}, DamageSource::Bomb);
    std::vector<int> skins;
    for (const Cell& cell : hen.turn.grid.Cells())
        if (cell.Tile.Speciality == TileSpeciality::Chicken) skins.push_back(cell.Tile.GetParam(P::Skin));
    // The hen leaves three chickens, each with a skin of its own. Which cell gets which is left
    // open.
    EXPECT_THAT(skins, testing::UnorderedElementsAre(0, 1, 2));

    // Grass spreads from a bush in an order of its own.
    HitTurn bush(". . .\n. . .\nBush(AdjacentHp=1,SizeX=2,SizeY=2) . .");
    bush.Land({0, 0}, DamageSource::Bomb);
    std::vector<Coords> covered;
    for (int place = 0; place < bush.record.Actions.Count(); ++place)
        if (const auto* spread = bush.record.Actions.As<ActionSpawnInCells>(place))
            covered.assign(spread->CoordsList.begin(), spread->CoordsList.end());
    // The bush covers four cells and the grass takes all nine of the board. ElementsAre compares
    // the order too, so another way of walking through the cells would fail here even with the
    // same cells covered.
    EXPECT_THAT(covered, ElementsAre(Coords(0, 1), Coords(1, 0), Coords(1, 1), Coords(0, 0), Coords(2, 1), Coords(2, 0),
                                     Coords(2, 2), Coords(1, 2), Coords(0, 2)));
    EXPECT_EQ(bush.At(2, 2).BackgroundCount, 1);
}
