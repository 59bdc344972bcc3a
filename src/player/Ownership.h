#pragma once

#include "base/OrderedMap.h"

#include <string>

namespace Zelk {

class Preferences;
namespace PBGame {
struct PBPlayer;
}

// Whose is what the save holds? Here are the lists. What none of them names belongs to the device that wrote the save,
// or passes by itself, so a new field needs no line unless it holds a new kind of thing.

// The player's: what he would miss, and how much of it there is. The mark of a payment goes with the goods, and
// progress in an event with a won level, so neither is named.
using Belongings = base::OrderedMap<std::string, int64_t>;
Belongings BelongingsOf(const PBGame::PBPlayer& player);
// Of a save as in Game.bin. It takes a while, on any thread.
Belongings BelongingsOf(std::string_view save);
// More of anything. What somebody has less of, he has spent.
bool HasMore(const Belongings& belongings, const Belongings& than);

// A device's: what is open on it, such as a board in the middle of a level. Whoever takes up another one's save lays
// that aside in it, and the other finds it again. `device` is SaveMemory's.
void HandOver(PBGame::PBPlayer& player, int device);
// How many saves of that device are this one's past. Older saves tell of none.
int& SavesOfDevice(PBGame::PBPlayer& player, int device);
// How often a save has followed something that the player did, on whatever device. Such a one is news for his others,
// and one that only time has changed is not.
int& DeedsOf(PBGame::PBPlayer& player);

// A server's: what it decides, and what this device remembers of it. In hand is that of the server which has answered
// last. That of the others lies aside under their ids, in the save and in the preferences, until they are back. What
// has no id yet belongs to the first one that tells its own. Servers of the first release tell none and share a name,
// until their next release is installed: then they are new here.
inline constexpr const char* namelessServer = "nameless";
void TurnToServer(PBGame::PBPlayer& player, const std::string& serverId);
void TurnToServer(Preferences& preferences, const std::string& serverId);
// `player` takes the place of `former`, which may have been at those other servers later.
void KeepLaterStates(PBGame::PBPlayer& player, const PBGame::PBPlayer& former);

}  // namespace Zelk
