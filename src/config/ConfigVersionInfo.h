#pragma once

#include "base/Describe.h"

namespace Zelk::RPC {

// One table as the game server sends it.
struct ConfigVersionInfo {
    DESCRIBED;
    base::Text Filename, Hash, Name;
    std::vector<uint8_t> Data;
};

}  // namespace Zelk::RPC
