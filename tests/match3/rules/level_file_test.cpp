/*
 * Checks how levels are read from bytes and from text, written back, and searched for faults.
 * Short hand-made records cover the binary reader, while a text with many sorts of cell goes
 * through ReadLevelText, Serialize and Deserialize and is compared with itself. Mistakes in a text
 * must throw base::BadData with the line at fault; boards that are well formed but cannot be
 * played come back from FindFaults as a list. FaultsOf joins these steps for the tables of cases
 * and returns the fault texts.
 */
#include "match3/rules/BoardText.h"
#include "match3/rules/levels/LevelFile.h"

#include "base/Error.h"

#include <gmock/gmock.h>

#include <iterator>
#include <set>
#include <sstream>

namespace Zelk {
namespace {

using LevelBinarySerializer::Deserialize;
using LevelBinarySerializer::Serialize;

// The string is built from a range, so zero bytes in the middle are kept; built from a plain char
// pointer it would end at the first one.
std::string Bytes(std::initializer_list<int> bytes) { return {bytes.begin(), bytes.end()}; }

TEST(LevelFile, ReadsTheRecords) {
    // One red tile at (4, 2): every other position is a hole.
    const LevelFile level = Deserialize(Bytes({0x0a, 0x0c, 0x0a, 0x0a, 0x08, 4, 0x10, 2, 0x1a, 4, 0x08, 1, 0x10, 4,  //
                                               0x20, 0x45}));
    // The size follows from the furthest cell: one more than its column 4 and its row 2.
    EXPECT_EQ(level.Grid.Width, 5);
    EXPECT_EQ(level.Grid.Height, 3);
    EXPECT_EQ(level.Grid.CellCount(), 1);
    EXPECT_TRUE(level.Grid.IsKindAt({4, 2}, TileKinds::Red));
    EXPECT_EQ(level.UsedKinds, (FixedList<TileKinds, 8>{TileKinds::Green, TileKinds::Blue, TileKinds::White}));
    EXPECT_EQ(level.TileSkinsMap.size(), 7u);
}

TEST(LevelFile, RefusesWhatIsNoBoard) {
    // Empty, cut-off and contradictory input must all end in base::BadData, the same type that a
    // mistake in a text throws.
    const std::string bad[] = {
        "",
        Bytes({0x0a}),                                 // cut off
        Bytes({0x20, 1}),                              // no board
        Bytes({0x0a, 4, 0x0a, 2, 0x08, 11}),           // column 11
        Bytes({0x0a, 4, 0x0a, 0, 0x0a, 0}),            // two cells in one place
        Bytes({0x0a, 4, 0x0a, 2, 0x3a, 0}),            // a teleport without ends
        Bytes({0x0a, 6, 0x0a, 4, 0x9a, 1, 0x00, 0}),   // walls on one side only
        Bytes({0x0a, 6, 0x0a, 4, 0x1a, 2, 0x10, 99}),  // an unknown colour
    };
    for (const auto& bytes : bad) EXPECT_THROW(Deserialize(bytes), base::BadData);
}

// Four rows of five cells, so the first row is y = 3 and the last y = 0. The raw string starts
// with a line break, which the reader has to skip. The line `spawner 2 1,3 2,3` gives the number 2
// to two cells that already carry the mark ^ in the top row.
constexpr const char* text = R"(
# All that a cell can have.
colors r b g
look Slate PurpleWithPattern

-       r^      b^                    DropItem^             g^
g"      r       b(IceLayerCount=2)    Egg(EggLayerCount=1) g/Ivy2
Litter' Bowling r(ChainLayerCount=1)  .          ColorCrate:r
b       .       g                     =          +_

wall 0,2 S E
fence 2,0 3 W
teleport 0,0 4,2
spawner 2 1,3 2,3
tnt 2,1 1x1 12 r
)";

TEST(LevelText, BecomesAFileAndComesBack) {
    const auto stages = ReadLevelText(text, "x.txt");
    // One board in the text still yields three stages. The check is an ASSERT because stages[0] is
    // read right after it.
    ASSERT_EQ(stages.size(), 3u);
    const LevelFile again = Deserialize(Serialize(stages[0]));
    // Tiles get their ids in the order of the file, so only a second round is the same to the last bit.
    EXPECT_EQ(Serialize(again), Serialize(Deserialize(Serialize(again))));
    // The boards are compared as text, because the bytes of the first round may differ in their
    // tile ids.
    EXPECT_EQ(WriteBoard(again.Grid), WriteBoard(stages[0].Grid));
    EXPECT_EQ(again.AssetHash.size(), 32u);
    // The hash depends on the content, so another board must give another one.
    EXPECT_NE(again.AssetHash, Deserialize(Serialize(ReadLevelText("r g", "x.txt")[0])).AssetHash);
    EXPECT_EQ(again.LitterSkin, LitterSkin::PurpleWithPattern);
    EXPECT_EQ(again.Grid.GetCell({1, 3})->SpawnerUid, 2);
    EXPECT_EQ(again.Grid.GetCell({2, 0})->DestructibleWalls.GetCount(CardinalDirections::W), 3);
    EXPECT_TRUE(again.Grid.HasWallBetween({0, 2}, {1, 2}));
    EXPECT_EQ(again.Grid.GetCell({2, 1})->TntCount, 12);
    EXPECT_EQ(Coords(again.Grid.GetCell({0, 0})->Teleport.EndCoords), Coords(4, 2));
}

TEST(LevelText, ACrateWithoutANumberHasOneLayer) {
    const Grid grid = ReadLevelText("colors r g b\nr Sticker Sticker(AdjacentHp=2)", "a")[0].Grid;
    // The plain Sticker counts one and the one with AdjacentHp=2 counts two, together 3.
    EXPECT_EQ(AssistState::GetGridAssistState(grid).Get(GoalType::Stickers), 3);
}

TEST(LevelText, ACapitalStandsForWhatItWasGiven) {
    const auto board = [](const char* level) { return WriteBoard(ReadLevelText(level, "a")[0].Grid); };
    EXPECT_EQ(board("let S Sticker\nlet I (IceLayerCount=2)\nlet X /Ivy\nS^ rI' bX DropItem Safe(SizeX=1,SizeY=1)"),
              board("Sticker^ r(IceLayerCount=2)' b/Ivy DropItem Safe(SizeX=1,SizeY=1)"));
}

TEST(LevelText, TellsTheLineOfAMistake) {
    // Blank lines count, so the wall after an empty line is reported at 3. In the case with
    // `spawner 1` it is the board row after that line which is refused, not the spawner line
    // itself.
    struct {
        const char *text, *line;
    } cases[] = {
        {"colors r q\nr b", "x.txt:1: "},     {"r b\nr Unknown", "x.txt:2: "}, {"r b\n\nwall 7,7 N", "x.txt:3: "},
        {"r b\nfence 0,0 9 N", "x.txt:2: "},  {"r b\nstage 3", "x.txt:2: "},   {"# nothing", "x.txt:1: "},
        {"r b\nspawner 1\nr b", "x.txt:3: "}, {"let r Egg\nr b", "x.txt:1: "}, {"r b g\nr b", "x.txt:2: "},
    };
    for (const auto& [text, line] : cases) {
        try {
            ReadLevelText(text, "x.txt");
            ADD_FAILURE() << text;
        } catch (const base::BadData& error) {
            // The prefix of file name, line and space is nine characters long as long as the line
            // number has one digit; a case with more than nine lines would need another length.
            EXPECT_EQ(std::string(error.what()).substr(0, 9), line) << error.what();
        }
    }
}

// All rows of a level are as long as its first; the cases write only what matters.
std::string FillRows(const std::string& below) {
    // Rows are filled with " -" up to four words, so `r y` becomes `r y - -`. Lines that start
    // with a word from the list below stay as they are; a new directive of fewer than four words
    // has to be added there, or it would be padded like a row. The first word decides, so a line
    // needs at least one.
    std::string filled;
    std::istringstream lines(below);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        const std::vector<std::string> cells{std::istream_iterator<std::string>(words), {}};
        const std::set<std::string> others{"colors", "wall", "fence", "barrier", "teleport", "spawner", "tnt"};
        for (size_t x = cells.size(); x < 4 && !others.contains(cells[0]); ++x) line += " -";
        filled += line + "\n";
    }
    return filled;
}

// Below two rows of plain tiles with spawners.
std::string FaultsOf(const std::string& below, const base::OrderedMap<GoalType, int>& goals = {}) {
    const TileSpawnSettings any{.Kind = TileKinds::Undefined}, white{.Kind = TileKinds::White},
        red{.Kind = TileKinds::Red};
    const TileSpawnSettings item{.Asset = TileAsset::DropItem, .SpawnUntilGoalReached = true};
    // Uid 1 can supply drop items besides plain tiles, uid 2 only white, which is not among the
    // colours r b g, and uid 3 only red. There is no uid 9, and one of the cases relies on that.
    const SpawnerSettings spawners[] = {{.Uid = 0, .TilesSettings = {any}},
                                        {.Uid = 1, .TilesSettings = {any, item}},
                                        {.Uid = 2, .TilesSettings = {white}},
                                        {.Uid = 3, .TilesSettings = {red}}};
    // Coordinates count from the bottom, so the rows in `below` come first. With one such row the
    // plain tiles are at y = 1 and the spawner cells at y = 2, which is why the cases write
    // `spawner 1 0,2`.
    const LevelFile text = ReadLevelText("colors r b g\n?^ ?^ ?^ ?^\n? ? ? ?\n" + FillRows(below), "x.txt")[0];
    std::string all;
    // The level goes through its bytes first, so a fault is found only if the binary form keeps
    // what it depends on.
    for (const auto& fault : FindFaults(Deserialize(Serialize(text)), goals, spawners)) all += fault.Text + "\n";
    return all;
}

TEST(LevelText, FindsWhatNobodyCouldPlay) {
    using enum GoalType;
    // A goal of 0 takes its number from the board: Hive' r' g' has three marked cells, so
    // Backgrounds wants 3. A board may have several faults; a case asks only that the named one is
    // among them.
    const struct {
        const char *below, *fault;
        base::OrderedMap<GoalType, int> goals = {};
    } cases[] = {
        {"r y", "the tile at 1,0 has a colour that the level does not use"},
        {"Soda(SodaColors=rgbw)", "has a colour"},
        {"r\ncolors r g", "fewer than three colours"},
        {"DropItem", "no way out"},
        {"r\nspawner 1 0,2", "no way out"},
        {"r\nspawner 2 0,2", "runs dry"},
        {"r\nspawner 9 0,2", "no such one"},
        {"r\nspawner 3 0,2 1,2 2,2 3,2", "never comes to rest"},  // though it begins well
        {"r/IsCracked", "gone with the first move"},
        {"- - - Safe(SizeX=2,SizeY=1)", "beyond the board"},
        {"Safe(SizeX=2,SizeY=1) r", "shares a cell"},
        {"ColorCrate", "needs a colour"},
        {"Soda", "needs SodaColors"},
        {"DynamiteBox(DynamiteBoxColors=rg,AdjacentHp=3)", "as many"},
        {"Squid(SizeX=2,SizeY=1,SquidsState=r) .", "each of its cells"},
        {"IceBar(SizeX=2,SizeY=1,AdjacentHp=3) .", "would grow"},
        {"Shelf(SizeX=2,SizeY=1,AdjacentHp=5) .", "would stay"},
        {"TukTuk(TukTukColor=r)", "needs TukTukCount"},
        {"Monkey", "needs RestoresCount"},
        {"SlotMachine(SlotMachineOutcome=0)", "never spins"},
        {"Gondola(SizeX=2,SizeY=1)/Water ./Water ./Water", "leads to a flag"},
        {"Safe r\ntnt 1,0 1x1 1 Safe", "never comes"},
        {"r\ntnt 0,0 1x1 5 w", "never comes"},
        {"r\ntnt 0,0 2x1 5 r", "beyond the board"},
        {"r", "the goal Purple is a colour", {{Purple, 3}}},
        {"r'", "the goal Backgrounds wants 2, and the board has 1", {{Backgrounds, 2}}},
        {"r", "wants 5", {{Petal, 5}}},
        {"MagicHat", "nothing on the board counts for the goal MagicHat", {{MagicHat, 0}}},
        {"r", "nothing on the board counts for the goal Sand", {{Sand, 0}}},
        {"Skunk r Skunk", "the goal Skunk wants 2, and 2 can never be had", {{Skunk, 0}}},
        {"Hive' r' g' -", "the goal Backgrounds wants 3, and 1 can never be had", {{Backgrounds, 0}}},
        {"MagicHat/Petal", "the goal Petal wants 1"},                   // whether the table asks for it or not
        {"Bush'", "wants 2, and the board has 1", {{Backgrounds, 2}}},  // what grows is wanted besides
        {"Hen(AdjacentHp=1)&Animal", "the goal Animal wants 1", {{Animal, 0}}},
    };
    for (const auto& [below, fault, goals] : cases)
        EXPECT_THAT(FaultsOf(below, goals), testing::HasSubstr(fault)) << below;

    // Two cells are too few for a match, so this board is read without the rows that FaultsOf
    // would add. ElementsAre with a single matcher also demands that no other fault is reported.
    const SpawnerSettings plain{.TilesSettings = {{.Kind = TileKinds::Undefined}}};
    EXPECT_THAT(FindFaults(ReadLevelText("colors r b g\n?^ ?^", "x.txt")[0], {}, std::span(&plain, 1)),
                testing::ElementsAre(testing::Field(&LevelFault::Text, testing::HasSubstr("without a move"))));
}

TEST(LevelText, RefusesOnlyThingsThatCanNeverGetOut) {
    // The item stands in the lower right corner, where the edge of the board closes two sides and
    // the walls N and W close the rest. Leaving out one wall, putting a fence in its place or
    // adding a teleport opens a way to the exit at 0,0.
    const std::string shut = "r_ g b DropItem\nwall 3,0 N W";
    const std::pair<std::string, bool> cases[] = {
        {shut, false},
        {"r_ - - -\n- - - -\n- - DropItem g", false},  // nothing falls upwards
        {"r_ g b DropItem\nwall 3,0 W", true},         // it can be swapped round the wall
        {"r_ g b DropItem\nwall 3,0 N\nfence 3,0 2 W", true},
        {shut + "\nteleport 3,0 1,1", true},
        {"DropItem g b r\n- - - -\n- - r_ -", true},
    };
    // Only the phrase about exits is looked for, so other faults of these small boards do not
    // matter here.
    for (const auto& [below, getsOut] : cases)
        EXPECT_EQ(FaultsOf(below).find("never reach an exit") == std::string::npos, getsOut) << below;
}

TEST(LevelText, FillsInWhatFollowsFromATile) {
    using enum GoalType;
    // These boards must pass without a fault. Numbers that are not written follow from the tile:
    // three letters in SodaColors make three bottles, the squids rg and b make three, and a Shelf
    // of three cells holds three mugs, but a MetalBar of four cells is one goal. The five
    // DropItems can only come from spawner 1, as none lies on the board.
    const std::pair<const char*, base::OrderedMap<GoalType, int>> cases[] = {
        {"Soda(SodaColors=rgb)", {{SodaBottle, 3}}},
        {"DynamiteBox(DynamiteBoxColors=rrggbbrr)", {{DynamiteStick, 8}}},
        {"Squid(SizeX=2,SizeY=1,SquidsState=rg) . Squid(SquidsState=b)", {{Squid, 3}}},
        {"Shelf(SizeX=3,SizeY=1) . .", {{ShelfMug, 3}}},
        {"MetalBar(SizeX=4,SizeY=1) . . .", {{MetalBar, 1}}},
        {"GoldenScarab SlotMachine", {{GoldenScarab, 1}, {SlotMachine, 1}}},
        {"Gondola(SizeX=2,SizeY=1)/Water ./Water ./Water ./Water/FlagEnd", {{Gondola, 1}}},
        {"Bush' GiantPinata Pinata Hive", {{Backgrounds, 1}, {Pinata, 1}, {Bee, 30}}},
        {"r_ r\nspawner 1 0,2\nbarrier 1,0 E\ntnt 1,0 1x1 2 DropItem", {{DropItems, 5}}},
        {"r g Toad' b", {{Toad, 3}}},  // gives way to the grass once its own goal is met
        {"r g Tornado' b", {}},
        {"r\ntnt 0,0 1x1 5 BoosterBolt", {{Tnt, 1}}},
    };
    for (const auto& [below, goals] : cases) EXPECT_EQ(FaultsOf(below, goals), "") << below;
}

}  // namespace
}  // namespace Zelk
