#include "config/ConfigsLoader.h"

#include "base/Clock.h"
#include "base/File.h"
#include "core/BDebug.h"
#include "core/LanguageHelper.h"

namespace Zelk {

namespace {

constexpr const char* WaitForRPCCallFlag = "WaitForRPCCallFlag";

std::shared_ptr<const void> Read(const ConfigTable& table, std::string_view bytes) {
    try {
        return table.Read(bytes);
    } catch (const base::BadData& error) {
        BDebug::LogError(LogCat::Config, "Error when deserializing {} {}", table.name, error.what());
        return nullptr;
    }
}

// The hash becomes part of a file's name, and it comes from outside.
bool IsPlain(std::string_view hash) {
    return !hash.empty() && hash.find_first_of(std::string_view("/\\\0", 3)) == std::string_view::npos;
}

}  // namespace

// What a worker thread brings back.
struct ConfigsLoader::Load {
    ConfigTable table;
    std::string hash;
    std::shared_ptr<const void> rows;
    std::string problem;
    double seconds = 0;
    bool isKept = true;  // the device has its file
};

std::string ConfigLoadReport::Name() const {
    return problem.empty() ? "config_load_success/" + table : "config_load_fail/" + table + "/" + problem;
}

ConfigsLoader::ConfigsLoader(std::shared_ptr<Config> config, std::shared_ptr<Preferences> preferences,
                             ConfigFolders folders)
    : _config(std::move(config)),
      _preferences(std::move(preferences)),
      _folders(std::move(folders)),
      _manifest(_folders) {}

base::Async<> ConfigsLoader::InitAsync() {
    _manifest.Load();
    std::vector<ConfigTable> tables;
    tables.push_back(*FindConfigTable(TextTable()));  // the first thing that a player sees
    tables.insert(tables.end(), ConfigTables().begin(), ConfigTables().end());
    co_await LoadStored(std::move(tables));
    if (!ShouldWaitForRPCCall()) _config->SetLoaded();
}

base::Async<> ConfigsLoader::LoadTexts() { return LoadStored({*FindConfigTable(TextTable())}); }

base::Async<> ConfigsLoader::LoadStored(std::vector<ConfigTable> tables) {
    std::vector<base::Async<Load>> loads;
    for (const ConfigTable& table : tables) {
        loads.push_back(base::Work([table, hash = _manifest.GetHash(table.name), folders = _folders] {
            return ReadStored(table, hash, folders);
        }));
    }
    for (size_t i = 0; i < loads.size(); i++) {
        Load load = co_await loads[i];
        // A sent table whose file is gone or damaged: the shipped one is older, but whole, and the server will send
        // again.
        if (!load.rows && _manifest.Forget(load.table.name)) {
            load = ReadStored(load.table, _manifest.GetHash(load.table.name), _folders);
        }
        Take(std::move(load), false);
    }
}

ConfigsLoader::Load ConfigsLoader::ReadStored(ConfigTable table, std::optional<std::string> hash,
                                              ConfigFolders folders) {
    double start = base::Clock::Stopwatch();
    Load load{table, hash.value_or(""), nullptr, hash ? "not_exist" : "not_in_manifest"};
    for (const auto& folder : {folders.cache, folders.shipped}) {
        auto bytes = hash ? base::ReadFile(folder / ConfigManifest::FileName(table.name, *hash)) : std::nullopt;
        if (!bytes) continue;
        load.rows = Read(table, *bytes);
        load.problem = load.rows ? "" : "corrupted_file";
        if (load.rows) break;
    }
    load.seconds = base::Clock::Stopwatch() - start;
    return load;
}

ConfigsLoader::Load ConfigsLoader::ReadSent(ConfigTable table, RPC::ConfigVersionInfo sent,
                                            std::filesystem::path cache) {
    double start = base::Clock::Stopwatch();
    std::string_view bytes(reinterpret_cast<const char*>(sent.Data.data()), sent.Data.size());
    Load load{table, sent.Hash.Or("")};
    if (IsPlain(load.hash)) load.rows = Read(table, bytes);
    load.seconds = base::Clock::Stopwatch() - start;
    if (!load.rows) {
        load.problem = "corrupted_data";
        return load;
    }
    try {
        base::WriteFile(cache / ConfigManifest::FileName(table.name, load.hash), bytes);
    } catch (const base::Unavailable& error) {
        // The table serves from memory, and the server is asked for it again next time.
        BDebug::LogError(LogCat::Config, "{}", error.what());
        load.isKept = false;
    }
    return load;
}

void ConfigsLoader::Take(Load load, bool fromServer) {
    if (load.rows) _config->SetTable(load.table, load.rows, load.hash);
    OnReport.Guarded({load.table.name, load.problem, fromServer, load.seconds});
}

base::OrderedMap<std::string, std::string> ConfigsLoader::GetExistingMetaConfigs() const {
    base::OrderedMap<std::string, std::string> hashes;
    for (const ConfigTable& table : ConfigTables()) hashes[table.name] = _manifest.GetHash(table.name).value_or("");
    hashes[TextTable()] = _manifest.GetHash(TextTable()).value_or("");
    return hashes;
}

base::Async<> ConfigsLoader::ProcessServerConfig(base::OrderedMap<std::string, RPC::ConfigVersionInfo> configs) {
    std::vector<base::Async<Load>> loads;
    for (const auto& [name, sent] : configs) {
        auto table = FindConfigTable(name);
        if (!table) continue;  // for a newer game
        loads.push_back(
            base::Work([table = *table, sent = sent, cache = _folders.cache] { return ReadSent(table, sent, cache); }));
    }
    for (size_t i = 0; i < loads.size(); i++) {
        Load load = co_await loads[i];
        if (load.rows && load.isKept) _manifest.UpdateHash(load.table.name, load.hash);
        Take(std::move(load), true);
    }
    if (!loads.empty()) base::Guard([&] { _manifest.Save(); });
    _config->SetLoaded();
}

void ConfigsLoader::OnMessage(const IGameMessage& message) {
    if (auto* answer = dynamic_cast<const ConfigMessage*>(&message)) ProcessServerConfig(answer->configs);
}

void ConfigsLoader::SetWaitForRPCCallFlag(bool waits) {
    _preferences->SetInt(WaitForRPCCallFlag, waits);
    _preferences->Save();
}

bool ConfigsLoader::ShouldWaitForRPCCall() const { return _preferences->GetInt(WaitForRPCCallFlag) == 1; }

std::string ConfigsLoader::TextTable() const { return LanguageHelper::GetSystemLanguageTextConfigName(*_preferences); }

}  // namespace Zelk
