#pragma once

#include "server/Call.h"

// VIP coins buy real things, so the server keeps the books, and its balance overwrites the device's.
namespace Zelk::server::VipLedger {

int BalanceOf(Call& call, const std::string& profileId);
std::vector<std::string> ClaimedLocationsOf(Call& call, const std::string& profileId);

// `kind` and `uid` tell what for: "location", "paris". A negative amount is spent.
void Book(Call& call, const std::string& profileId, std::string_view kind, std::string_view uid, int64_t amount);
bool IsBooked(Call& call, const std::string& profileId, std::string_view kind, std::string_view uid);

}  // namespace Zelk::server::VipLedger
