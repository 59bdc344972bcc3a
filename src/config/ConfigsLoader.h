#pragma once

#include "base/Async.h"
#include "config/Config.h"
#include "config/ConfigManifest.h"
#include "config/ConfigVersionInfo.h"
#include "core/GameMessenger.h"
#include "core/Preferences.h"

namespace Zelk {

// How the loading of one table went, for whoever measures start-up.
struct ConfigLoadReport {
    std::string table;
    std::string problem;  // empty, "not_in_manifest", "not_exist", "corrupted_file" or "corrupted_data"
    bool fromServer = false;
    double seconds = 0;

    // "config_load_success/BoosterConfig", "config_load_fail/BoosterConfig/not_exist"
    std::string Name() const;
};

// What the server has answered, table by table; empty if all are up to date.
struct ConfigMessage : IGameMessage {
    base::OrderedMap<std::string, RPC::ConfigVersionInfo> configs;
};

// Fills the configuration: from the device at start, later with what the game server sends. One bad table never stops
// the others, and a table that is in use stays until a good one comes.
class ConfigsLoader : public base::Service, public IGameMessageListener {
public:
    ConfigsLoader(std::shared_ptr<Config> config, std::shared_ptr<Preferences> preferences, ConfigFolders folders);

    // Loads all tables and the texts of the player's language. The configuration counts as loaded then, or, if the game
    // was stopped while the server had new tables for it, once the server has answered.
    base::Async<> InitAsync();
    // The texts of another language, once the player has chosen it.
    base::Async<> LoadTexts();

    // Which versions the device has, to ask the server for newer ones: by name, empty for those that it lacks.
    base::OrderedMap<std::string, std::string> GetExistingMetaConfigs() const;
    base::Async<> ProcessServerConfig(base::OrderedMap<std::string, RPC::ConfigVersionInfo> configs);
    void OnMessage(const IGameMessage& message) override;

    // To be set while the first answer after a start is on its way.
    void SetWaitForRPCCallFlag(bool waits);
    bool ShouldWaitForRPCCall() const;

    base::Event<const ConfigLoadReport&> OnReport;

private:
    struct Load;
    static Load ReadStored(ConfigTable table, std::optional<std::string> hash, ConfigFolders folders);
    static Load ReadSent(ConfigTable table, RPC::ConfigVersionInfo sent, std::filesystem::path cache);

    base::Async<> LoadStored(std::vector<ConfigTable> tables);
    void Take(Load load, bool fromServer);
    std::string TextTable() const;

    std::shared_ptr<Config> _config;
    std::shared_ptr<Preferences> _preferences;
    ConfigFolders _folders;
    ConfigManifest _manifest;
};

}  // namespace Zelk
