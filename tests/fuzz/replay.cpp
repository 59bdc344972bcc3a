/*
 * Checks that compression gives back what it was given, and that a replay can be read, printed and
 * written again whatever its bytes are. Seeds records one short replay and takes the Base64 off
 * it; Feed puts Base64 around the mutated bytes before the replay reads them.
 */
#include "Fuzz.h"

#include "core/formats/Base64.h"
#include "core/formats/Lzf.h"
#include "match3/rules/replay/ReplayLevelSystem.h"

#include <cstdlib>

using namespace Zelk;

// The bytes are the compressed block: Base64 around them would turn most mutations away at the door.
std::vector<std::string> fuzz::Seeds() {
    ReplayLevelSystem replay;
    replay.LevelUId = "level7";
    replay.GameEvent = "race";
    replay.RegisterAppliedAutoBooster("linecrush", Coords(3, 7), true);
    replay.RegisterPlayerMove({1, 2, 3, 4}, PlayerInputSwap({2, 1}, {2, 0}));
    replay.Records.push_back({.PlayerAction = PlayerAction::AddedMoves, .RandomState = {}, .AddedMoves = 5});
    replay.Records.push_back({.PlayerAction = PlayerAction::SuperDiscoBall, .RandomState = {}, .SuperDiscoBall = 2});
    return {*FromBase64(replay.GetReplayDataAsString())};
}

void fuzz::Feed(std::string_view bytes) {
    // Decompress has to be told the length of the original.
    if (Lzf::Decompress(Lzf::Compress(bytes), bytes.size()) != bytes) std::abort();
    ReplayLevelSystem replay;
    replay.SetFromBinaryData(ToBase64(bytes));
    replay.ToString();
    for (size_t turn = 0; turn < replay.Records.size(); turn++) replay.TurnToString(turn);
    // Nothing is compared here; the replay only has to be able to read its own output.
    replay.SetFromBinaryData(replay.GetReplayDataAsString());
}
