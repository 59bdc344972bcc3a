#pragma once

#include "protocol/backend/Entities.h"
#include "server/Call.h"

// What waits for a real player until the game has applied and deleted it: a team mate's help, a theft.
namespace Zelk::server::Entities {

// The oldest first.
std::vector<BCEntity> Of(Call& call, const std::string& profileId, BCEntityTypes type);

// Nothing happens for a player who has no account, such as a made-up one.
void Leave(Call& call, const std::string& profileId, const BCGiftEntityData& gift);
void Leave(Call& call, const std::string& profileId, const BCStealEntityData& steal,
           std::optional<int64_t> happenedAt = {});  // Unix milliseconds, if it was earlier

}  // namespace Zelk::server::Entities
