#pragma once

#include "server/Call.h"

namespace Zelk::server {

// Uses up one of the sender's purchases of that product. False if each of them has been shared already.
bool SharePurchase(Call& call, const std::string& productId);

}  // namespace Zelk::server
