#pragma once

#include <string>

namespace Zelk {

class Preferences;
namespace PBGame {
struct PBPlayer;
}

// A server's: what it decides, and what this device remembers of it. In hand is that of the server which has answered
// last. That of the others lies aside under their ids, in the save and in the preferences, until they are back. What
// has no id yet belongs to the first one that tells its own.
void TurnToServer(PBGame::PBPlayer& player, const std::string& serverId);
void TurnToServer(Preferences& preferences, const std::string& serverId);
// `player` takes the place of `former`, which may have been at those other servers later.
void KeepLaterStates(PBGame::PBPlayer& player, const PBGame::PBPlayer& former);

}  // namespace Zelk
