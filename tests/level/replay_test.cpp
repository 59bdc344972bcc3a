/*
 * Checks the text form of a replay, from its exact bytes to the refusal of damaged input, and the
 * consequences that GridStats derives from a board. The replay tests build their subject with
 * ShortReplay, write it with GetReplayDataAsString and read it back with SetFromBinaryData. That
 * text is Base64 around LZF-compressed bytes.
 */
#include "base/Error.h"
#include "core/formats/Base64.h"
#include "core/formats/Lzf.h"
#include "match3/rules/balance/GridStats.h"
#include "match3/rules/levels/LevelFile.h"
#include "match3/rules/replay/ReplayLevelSystem.h"

#include <gmock/gmock.h>

namespace Zelk {

static ReplayLevelSystem ShortReplay() {
    ReplayLevelSystem replay;
    replay.RandomSeed = 0x04030201;
    replay.LevelUId = "l7";
    replay.ConfigHash = "AB";
    replay.RegisterAppliedAutoBooster("linecrush", std::nullopt, true);
    replay.RegisterPlayerMove({1, 2, 3, 4}, PlayerInputSwap({3, 7}, {3, 6}));
    replay.InitialSuperDiscoBall = 1;
    return replay;
}

TEST(ReplayText, HasTheLayoutThatItsReadersKnow) {
    using namespace std::string_literals;
    const std::string text = ShortReplay().GetReplayDataAsString();
    // The s suffix keeps the zero bytes, at which a plain literal would end. Integers are
    // little-endian, so the seed 0x04030201 becomes 1 2 3 4. A name follows its length, as in 2
    // and l7, and a cell packs x and y into one byte, so the swap ends in 0x37 0x36.
    EXPECT_EQ(Lzf::Decompress(*FromBase64(text), 1000), "\3\0\1\2\3\4\2l7\0\xAB"s + std::string(19 + 16, 0) +
                                                            "\0\x80\xB5\xF7\xF5\x7F\x9F\x48"s + "\0\1\0\1\1\xFF\1\0"s +
                                                            "\1\0\0\0\2\0\0\0\3\0\0\0\4\0\0\0\2\x37\x36"s +
                                                            std::string(9, 0) + "\0\0\x80\x3F"s);
    ReplayLevelSystem read;
    read.SetFromBinaryData(text);
    EXPECT_EQ(read.GetReplayDataAsString(), text);
    EXPECT_THAT(
        read.ToString(),
        testing::HasSubstr("01/01/1970 00:00:00\nGame Event: '\nApplied boosters: ColumnBreaker at [15,15]; \n"));
}

TEST(ReplayText, ABadOneChangesNothingAndWhatDoesNotFitIsRefused) {
    ReplayLevelSystem replay = ShortReplay();
    const std::string text = replay.GetReplayDataAsString(), bytes = Lzf::Decompress(*FromBase64(text), 1000);
    const std::string bomb = Lzf::Compress(std::string(2'000'000, 3));
    // The bomb is short as text but unpacks to two million bytes, and the last entry lacks only
    // its final byte.
    for (const std::string& bad : {std::string("not Base64!"), ToBase64("\x20\x05"), ToBase64(bomb),
                                   ToBase64(Lzf::Compress(bytes.substr(0, bytes.size() - 1)))}) {
        EXPECT_THROW(replay.SetFromBinaryData(bad), base::BadData);
        EXPECT_EQ(replay.GetReplayDataAsString(), text);
    }
    // The length before the name is a single byte, so 255 is the most it can tell.
    replay.LevelUId.assign(256, 'x');
    EXPECT_THROW(replay.GetReplayDataAsString(), base::BadData);
}

TEST(GridStatistics, ListWhatMovesOnThatBoardCanBringAbout) {
    using enum ConsequenceType;
    const Grid grid =
        ReadLevelText("colors r g b\n\nr(TickingCount=3) Sheep IceBar(SizeX=2,SizeY=1) .\n", "test")[0].Grid;
    EXPECT_THAT(GridStats(grid).GetConsequences(),
                testing::ElementsAre(IceBarGoal, TickingTileDestroy, TickingBombEndangered, ColorBombCreated,
                                     BombCreated, LineBreakerCreated, ColorBombUsed));
}

}  // namespace Zelk
