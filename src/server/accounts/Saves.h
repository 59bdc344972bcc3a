#pragma once

#include "protocol/backend/Accounts.h"
#include "server/Call.h"

// One save for each player. The server alone decides whose wins: the one with the higher MaxLevel, else the later one.
// But a device that has done nothing since a save which was stored here does not compete, and takes the newer one.
namespace Zelk::server::Saves {

// -1 without a save.
int MaxLevelOf(Call& call, const std::string& profileId);

// How many the stored save has in its inventory; none if it cannot be read. It unpacks the whole save.
int ItemsHeldBy(Call& call, const std::string& profileId, std::string_view itemUid);

// How many levels the stored save has won, on the road and elsewhere, and since when it is played. It unpacks it, too.
struct WonLevels {
    int count = 0;
    int onRoad = 0;       // different ones
    int onEventMaps = 0;  // in the runnings in hand, so it falls when a new one begins
    base::Moment since;
};
std::optional<WonLevels> LevelsWonBy(Call& call, const std::string& profileId);

// Throws BadData for what nobody can own. The operator may have misspelt it.
void CheckGift(Call& call, const std::string& itemUid);

// The sender's stored save counts, and not that of the device which is asking.
bool AreAheadOf(Call& call, int maxLevelOfDevice);

// Gifts, VIP coins, and the sender's stored save if that is ahead of the device.
void TellWhatServerKnows(Call& call, int maxLevelOfDevice, BCSaveGameDataResponse& reply);

}  // namespace Zelk::server::Saves
