/*
 * Fetches the server's current tables into a fresh configuration by driving a loader of its own,
 * and separately shortens file paths for display.
 */
#include "debug/data/ConfigLoaderTool.h"

#include "backend/forms/RPCFactory.h"
#include "config/ConfigsLoader.h"
#include "core/context/Services.h"
#include "engine/assets/Folders.h"

#include <nlohmann/json.hpp>

namespace Zelk::ConfigLoaderTool {

base::Async<std::shared_ptr<IConfig>> Load(IContext& game, ConfigFolders folders) {
    const auto config = std::make_shared<Config>();
    const auto loader = std::make_shared<ConfigsLoader>(config, Share<Preferences>(game), std::move(folders));
    loader->Init();

    base::Json held = base::Json::object();
    // The request carries the hash of each meta config that the loader reports, keyed by its name.
    for (const auto& [name, hash] : loader->GetExistingMetaConfigs()) held[name] = hash;
    auto asking = game.Resolve<RPCService>()->Send(RPCFactory::Config(held));
    const RPCResponse answer = co_await asking;
    // A missing result and one with an "error" key both end here, before the loader takes anything
    // in.
    if (!answer.Result || answer.Result->contains("error")) throw base::Unavailable("the server has sent no tables");
    loader->OnConfigLoaded(*answer.Result);
    co_return config;
}

std::string PrunePath(const std::filesystem::path& path) {
    std::string text = path.string();
    const std::string data = engine::Folders::Data().string();
    if (text.starts_with(data)) text.replace(0, data.size(), "Assets");
    // Slashes are turned last, since the prefix above is compared in the platform's own spelling.
    std::ranges::replace(text, '\\', '/');
    return text;
}

}  // namespace Zelk::ConfigLoaderTool
