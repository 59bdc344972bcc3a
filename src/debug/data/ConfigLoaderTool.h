#pragma once

#include "base/Async.h"
#include "config/ConfigManifest.h"
#include "config/IConfig.h"
#include "core/context/IContext.h"

// For tools that look at tables beside the running game.
namespace Zelk::ConfigLoaderTool {

// All tables as the game server has them now, in a configuration of their own; those of the game stay as they are.
// Fails with Unavailable if the server does not answer.
base::Async<std::shared_ptr<IConfig>> Load(IContext& game, ConfigFolders folders);

// A path below the game's data, the same on every machine: "Assets/Configs/…".
std::string PrunePath(const std::filesystem::path& path);

}  // namespace Zelk::ConfigLoaderTool
