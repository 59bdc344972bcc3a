#pragma once

#include "server/Call.h"

// A player has sessions on each device, and they outlive the server's process. Only their hashes are stored.
namespace Zelk::server::Sessions {

// The new session's id. One that comes with the request is an earlier one of the same device, and goes on beside it.
std::string Begin(Call& call, const std::string& profileId);
void EndAll(Call& call, const std::string& profileId);

// 32 hexadecimal digits that nobody can guess.
std::string NewSecret();

}  // namespace Zelk::server::Sessions
