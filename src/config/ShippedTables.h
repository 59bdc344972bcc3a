#pragma once

#include "config/IConfig.h"

#include <filesystem>

namespace Zelk {

// The tables as the content compiler has made them, for tools that run no game: read at once, with no cache, no server
// and no overrides. Throws NotFound or BadData.
std::shared_ptr<IConfig> ReadShippedTables(const std::filesystem::path& folder);

}  // namespace Zelk
