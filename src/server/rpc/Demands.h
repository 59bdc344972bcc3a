#pragma once

#include "server/Call.h"

// What the operator wants of a player's game. It hears of that once, with its next request.
namespace Zelk::server::Demands {

inline constexpr const char* ForceSync = "sync";
inline constexpr const char* EndSession = "end";

// True if it stood for the sender; it is then done with.
bool Take(Call& call, const char* demand);

}  // namespace Zelk::server::Demands
