#pragma once

#include "server/Call.h"

namespace Zelk::server::Uploads {

// Whether something that this player has uploaded lies there. Others are shown no other address that a player names: it
// would tell whoever owns it that they look.
bool IsOf(Call& call, const std::string& profileId, std::string_view address);

}  // namespace Zelk::server::Uploads
