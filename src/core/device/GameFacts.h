#pragma once

#include "base/Object.h"
#include "core/device/BuildFlags.h"

#include <filesystem>

namespace Zelk {

// What was settled before the first service was made. Every context has it.
struct GameFacts : base::Service {
    BuildFlags flags;
    EnvType environment = EnvType::Prod;
    std::filesystem::path writableFolder;  // where the saves and caches lie
};

}  // namespace Zelk
