#pragma once

#include "base/Async.h"
#include "base/Json.h"
#include "config/Config.h"
#include "config/ConfigFiles.h"
#include "config/ConfigVersionInfo.h"
#include "core/device/Preferences.h"
#include "core/messages/GameMessenger.h"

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
// the others, and a table that is in use stays until a good one comes. Files are read and written on worker threads;
// all else happens on the main thread.
class ConfigsLoader : public base::Service, public IGameMessageListener {
public:
    ConfigsLoader(std::shared_ptr<Config> config, std::shared_ptr<Preferences> preferences, ConfigFolders folders);

    // Loads all tables and the texts of the player's language. The configuration counts as loaded then, or, if the game
    // was stopped while the server had new tables for it, once the server has answered.
    base::Async<> InitAsync();
    // The texts of another language, once the player has chosen it. English stands in for those that the device lacks.
    base::Async<> LoadTexts();
    // Shipped tables are copied to the cache when they are first read, and the game does not wait for that.
    base::Async<> WhenCopied() const { return base::All(_copies); }

    // Which versions the device has, to ask the server for newer ones: by name, empty for those that it lacks.
    base::OrderedMap<std::string, std::string> GetExistingMetaConfigs() const;
    // Takes the tables that were asked for; the rest of the answer is passed over.
    base::Async<> ProcessServerConfig(base::OrderedMap<std::string, RPC::ConfigVersionInfo> configs);
    void OnMessage(const IGameMessage& message) override;
    bool IsProcessingMessage() const { return !_processing.IsDone(); }

    // To be set while the first answer after a start is on its way.
    void SetWaitForRPCCallFlag(bool waits);
    bool ShouldWaitForRPCCall() const;

    // For tools, which have no frames to wait in: InitAsync on this thread …
    void Init();
    // … and an answer in the form that they get, {"BoosterConfig": {"hash": "3fa9", "data": "<Base64>"}}.
    void OnConfigLoaded(const base::Json& result);
    // What a tool asks for that fills a new game's folder: the same with the texts of every language.
    base::OrderedMap<std::string, std::string> GetInitialMetaConfigs() const;
    // The names that a server has sent as "RequiredFilesConfig". Only folders of the older kind ask for them.
    std::vector<std::string> GetRequiredFiles() const;

    base::Event<const ConfigLoadReport&> OnReport;
    // Around the reports of one loading; true for that of the server's answer.
    base::Event<bool> OnLoadingStarted, OnLoadingEnded;

private:
    std::vector<ConfigTable> TablesToLoad() const;
    std::vector<ConfigTable> ServerTables() const;
    ConfigTable TextTable() const;
    void KeepRequiredFiles(const base::Json& entry);

    base::Async<> LoadStored(std::vector<ConfigTable> tables, bool fromServer);
    LoadedTable Read(const ConfigTable& table) const;
    LoadedTable TakeStored(LoadedTable loaded);
    void TakeSent(const LoadedTable& loaded, bool fromServer);
    void Report(const LoadedTable& loaded, bool fromServer);

    std::shared_ptr<Config> _config;
    std::shared_ptr<Preferences> _preferences;
    ConfigFiles _files;
    ConfigManifest _manifest;
    std::vector<base::Async<>> _copies;
    base::Async<> _processing;
};

}  // namespace Zelk
