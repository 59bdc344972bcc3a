#pragma once

#include "base/Describe.h"
#include "base/Text.h"

// Saves and retired tables both hold it.
namespace Zelk::PBConfig {

struct RewardResource {
    DESCRIBED;
    int Type = 0;
    base::Text Name;
    int64_t Count = 0;
};

}  // namespace Zelk::PBConfig
