#pragma once

#include "server/Server.h"

// The content compiler makes each bundle anew when its content changes. Whoever plays an earlier build still asks for
// the former one, so a server for several games keeps beside its file what it has handed out.
namespace Zelk::server::KeptBundles {

std::filesystem::path FolderOf(const ServerOptions& options);

// Adds those of this build. The oldest give way once all take more than `most` bytes, or leave less than `free` on the
// disk: the players' saves need that.
void Add(const ServerOptions& options, uintmax_t most = 500 << 20, uintmax_t free = 300 << 20);

}  // namespace Zelk::server::KeptBundles
