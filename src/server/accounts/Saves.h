#pragma once

#include "protocol/backend/Accounts.h"
#include "server/Call.h"

// One save for each player. The server alone decides whose wins: the one with the higher MaxLevel, else the later one.
namespace Zelk::server::Saves {

// -1 without a save.
int MaxLevelOf(Call& call, const std::string& profileId);

// How many the stored save has in its inventory; none if it cannot be read. It unpacks the whole save.
int ItemsHeldBy(Call& call, const std::string& profileId, std::string_view itemUid);

// Throws BadData for what nobody can own. The operator may have misspelt it.
void CheckGift(Call& call, const std::string& itemUid);

// Gifts, VIP coins, and the sender's stored save if that is further ahead than the device.
void TellWhatServerKnows(Call& call, int maxLevelOfDevice, BCSaveGameDataResponse& reply);

}  // namespace Zelk::server::Saves
