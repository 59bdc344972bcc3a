/*
 * Brings tables from the device and from the server into the Config and keeps the manifest, which
 * holds the hash of each table's current version, in step with them. Stored tables are read by
 * worker jobs, and their results are taken one after another in the order of loading; what a
 * server sends goes through ConfigFiles::Receive and TakeSent, after which the manifest is saved.
 * The manifest has to be loaded first, since its hashes decide which files are read and what the
 * server is asked for. Init and OnConfigLoaded take the same steps without worker jobs.
 */
#include "config/ConfigsLoader.h"

#include "base/File.h"
#include "base/Record.h"
#include "core/formats/Base64.h"
#include "core/log/BDebug.h"
#include "core/text/LanguageHelper.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

constexpr const char* WaitForRPCCallFlag = "WaitForRPCCallFlag";
constexpr const char* RequiredFilesConfig = "RequiredFilesConfig";

// With an empty code the name is what the text tables of all languages begin with.
bool IsTexts(std::string_view table) { return table.starts_with(LanguageHelper::GetTextConfigName("")); }

// They travel, and are stored, as a record in Base64.
std::vector<std::string> DecodeRequiredFiles(std::string_view text) {
    const auto bytes = FromBase64(text);
    if (!bytes) throw base::BadData("RequiredFilesConfig is no Base64");
    return base::Decode<std::vector<std::string>>(*bytes);
}

}  // namespace

std::string ConfigLoadReport::Name() const {
    return problem.empty() ? "config_load_success/" + table : "config_load_fail/" + table + "/" + problem;
}

ConfigsLoader::ConfigsLoader(std::shared_ptr<Config> config, std::shared_ptr<Preferences> preferences,
                             ConfigFolders folders)
    : _config(std::move(config)), _preferences(std::move(preferences)), _files(folders), _manifest(folders) {}

// --- From the device ---

// What the loading screen needs comes first.
std::vector<ConfigTable> ConfigsLoader::TablesToLoad() const {
    // The order is local tables, texts, then the server's tables. LoadStored both starts and takes
    // them in this order.
    std::vector<ConfigTable> tables = LocalConfigTables();
    tables.push_back(TextTable());
    std::ranges::copy(ServerTables(), std::back_inserter(tables));
    return tables;
}

std::vector<ConfigTable> ConfigsLoader::ServerTables() const {
    std::vector<ConfigTable> tables = ConfigTables();
    // Folders of the older kind have no Flat tables among the server's. As the questions to the
    // server are built from this list too, such tables are neither loaded nor asked for.
    if (_manifest.Folders().isLegacy) {
        std::erase_if(tables, [](const ConfigTable& table) { return table.format == ConfigTable::Format::Flat; });
    }
    return tables;
}

ConfigTable ConfigsLoader::TextTable() const {
    // Worked out from the preferences at each call, so a change of language shows at the next one.
    // A language without a table makes value() throw.
    return FindConfigTable(LanguageHelper::GetSystemLanguageTextConfigName(*_preferences)).value();
}

base::Async<> ConfigsLoader::InitAsync() {
    OnLoadingStarted.Guarded(false);
    // Must come before LoadStored, which takes the hash of each table from the manifest when it
    // starts the jobs.
    _manifest.Load();
    auto loading = LoadStored(TablesToLoad(), false);
    co_await loading;
    OnLoadingEnded.Guarded(false);
    // If the flag is set, this is left to ProcessServerConfig, which calls SetLoaded at its end.
    if (!ShouldWaitForRPCCall()) _config->SetLoaded();
}

base::Async<> ConfigsLoader::LoadTexts() { return LoadStored({TextTable()}, false); }

base::Async<> ConfigsLoader::LoadStored(std::vector<ConfigTable> tables, bool fromServer) {
    std::vector<base::Async<LoadedTable>> loads;
    for (const ConfigTable& table : tables) {
        // The job gets copies of all it needs, the hash included, and so touches nothing of the
        // loader while the main thread goes on.
        loads.push_back(base::Work(
            [files = _files, table, hash = _manifest.GetHash(table.name)] { return files.Read(table, hash); }));
    }
    std::vector<LoadedTable> taken;
    for (auto& load : loads) {
        LoadedTable loaded = co_await load;
        // An answer may have come during the wait. If the reading began with "3fa9" and the
        // manifest says "7c01" by now, the result is dropped, or it would replace newer rows. Two
        // missing hashes count as equal, so an unknown table goes on to TakeStored.
        if (loaded.hash != _manifest.GetHash(loaded.table.name)) continue;  // a server was quicker
        taken.push_back(TakeStored(std::move(loaded)));
        Report(taken.back(), fromServer);
    }
    // Only what came from a shipped file has to be copied to the cache. The job is kept in _copies
    // so that WhenCopied() can wait for it.
    std::erase_if(taken, [](const LoadedTable& loaded) { return loaded.shipped.empty(); });
    if (taken.empty()) co_return;
    _copies.push_back(base::Work([files = _files, taken = std::move(taken)] { files.CopyToCache(taken); }));
}

void ConfigsLoader::Init() {
    _manifest.Load();
    std::vector<LoadedTable> taken;
    for (const ConfigTable& table : TablesToLoad()) {
        // The reference holds only until the next emplace_back, which may move the elements.
        const LoadedTable& loaded = taken.emplace_back(TakeStored(Read(table)));
        // Of the successes, a tool hears only of the first reading of a FlatBuffers table.
        if (!loaded.rows || (table.format == ConfigTable::Format::Flat && !loaded.isCached)) Report(loaded, false);
    }
    _files.CopyToCache(taken);
    if (!ShouldWaitForRPCCall()) _config->SetLoaded();
}

LoadedTable ConfigsLoader::Read(const ConfigTable& table) const {
    return _files.Read(table, _manifest.GetHash(table.name));
}

LoadedTable ConfigsLoader::TakeStored(LoadedTable loaded) {
    const std::string name = loaded.table.name;
    // The file of a sent table is gone or damaged: the shipped one is older, but whole.
    if (!loaded.rows && _manifest.Revert(name)) loaded = Read(loaded.table);
    if (loaded.rows) {
        _config->SetTable(loaded.table, loaded.rows, *loaded.hash);
        return loaded;
    }
    _manifest.Remove(name);  // so that the server is asked for it
    // A table in use stays. Otherwise a text table gets the English rows under its own name, and
    // any other gets null, both with an empty hash. The result still has no rows, so the report
    // tells of the failure.
    if (!_config->HasConfig(name)) {
        const auto english = FindConfigTable(LanguageHelper::GetTextConfigName("EN"));
        _config->SetTable(loaded.table, IsTexts(name) && name != english->name ? Read(*english).rows : nullptr, "");
    }
    return loaded;
}

void ConfigsLoader::Report(const LoadedTable& loaded, bool fromServer) {
    OnReport.Guarded({loaded.table.name, loaded.problem, fromServer, loaded.seconds});
}

// --- From the server ---

base::OrderedMap<std::string, std::string> ConfigsLoader::GetExistingMetaConfigs() const {
    base::OrderedMap<std::string, std::string> hashes;
    for (const ConfigTable& table : ServerTables()) hashes[table.name] = "";
    if (_manifest.Folders().isLegacy) hashes[RequiredFilesConfig] = "";
    hashes[TextTable().name] = "";
    // The names are gathered first and all hashes filled in here; "" stands for a table that the
    // device lacks.
    for (auto& [name, hash] : hashes) hash = _manifest.GetHash(name).value_or("");
    return hashes;
}

base::OrderedMap<std::string, std::string> ConfigsLoader::GetInitialMetaConfigs() const {
    auto hashes = GetExistingMetaConfigs();
    for (const auto& [language, code] : LanguageHelper::GetAGLanguages()) {
        const std::string name = LanguageHelper::GetTextConfigName(code);
        hashes[name] = _manifest.GetHash(name).value_or("");
    }
    return hashes;
}

base::Async<> ConfigsLoader::ProcessServerConfig(base::OrderedMap<std::string, RPC::ConfigVersionInfo> configs) {
    OnLoadingStarted.Guarded(true);
    std::vector<base::Async<LoadedTable>> loads;
    // Goes through what would be asked for, not through what was sent, which is how unasked tables
    // are passed over.
    for (const auto& [name, hash] : GetExistingMetaConfigs()) {
        RPC::ConfigVersionInfo* sent = configs.Find(name);
        if (!sent || name == RequiredFilesConfig) continue;
        // FindConfigTable knows each name that gets here, as RequiredFilesConfig was skipped
        // above. Only the value is moved out of configs: its key stays, and the check for the
        // texts below needs it.
        loads.push_back(base::Work([files = _files, table = *FindConfigTable(name), sent = std::move(*sent)] {
            return files.Receive(table, sent.Hash.Or(""), std::string(sent.Data.begin(), sent.Data.end()));
        }));
    }
    // The player may have chosen another language since the last answer.
    if (const ConfigTable texts = TextTable(); !configs.contains(texts.name)) {
        // These texts come from the device; true only marks their reports as part of this loading.
        auto loading = LoadStored({texts}, true);
        co_await loading;
    }
    for (auto& load : loads) {
        const LoadedTable loaded = co_await load;
        TakeSent(loaded, true);
    }
    // One write for the whole answer, once the new hashes are in the manifest.
    if (!loads.empty()) base::Guard([&] { _manifest.Save(); });
    OnLoadingEnded.Guarded(true);
    // Also reached when nothing was sent, since InitAsync may have left this call to the answer.
    _config->SetLoaded();
}

void ConfigsLoader::OnConfigLoaded(const base::Json& result) {
    for (const auto& [name, entry] : result.items()) {
        if (name == RequiredFilesConfig && _manifest.Folders().isLegacy) {
            base::Guard([&, &entry = entry] { KeepRequiredFiles(entry); });
        }
        const auto table = FindConfigTable(name);
        // Unlike ProcessServerConfig, this takes the texts of every language, as
        // GetInitialMetaConfigs asks for them.
        if (!table || !(IsTexts(name) || GetExistingMetaConfigs().contains(name))) continue;
        base::Guard([&, &entry = entry] {
            const std::string hash = entry.at("hash"), data = entry.at("data");
            const auto bytes = FromBase64(data);
            TakeSent(bytes ? _files.Receive(*table, hash, *bytes)
                           : LoadedTable{*table, hash, nullptr, "corrupted_data"},
                     false);
        });
    }
    base::Guard([&] { _manifest.Save(); });
}

void ConfigsLoader::KeepRequiredFiles(const base::Json& entry) {
    const std::string hash = entry.at("hash"), data = entry.at("data");
    // The hash becomes part of a file name, so it is checked before a path is built from it.
    if (!ConfigManifest::IsPlain(hash)) throw base::BadData("the hash of RequiredFilesConfig names another folder");
    DecodeRequiredFiles(data);  // what cannot be read replaces nothing
    base::WriteFile(_manifest.Folders().cache / ConfigManifest::FileName(RequiredFilesConfig, hash), data);
    // Comes after the writing, so that the manifest does not name a file that is yet to be
    // written.
    _manifest.UpdateHash(RequiredFilesConfig, hash);
}

std::vector<std::string> ConfigsLoader::GetRequiredFiles() const {
    const auto hash = _manifest.GetHash(RequiredFilesConfig);
    if (!hash) return {};
    // The cache goes first. If its text is missing or cannot be decoded, the shipped file of the
    // same hash is tried, and an empty list is the last resort.
    for (const auto& folder : {_manifest.Folders().cache, _manifest.Folders().shipped}) {
        const auto text = base::ReadFile(folder / ConfigManifest::FileName(RequiredFilesConfig, *hash));
        try {
            if (text) return DecodeRequiredFiles(*text);
        } catch (const base::BadData& error) {
            BDebug::LogError(LogCat::Config, "{}", error.what());
        }
    }
    return {};
}

// A table that is not in the cache serves from memory; the server hears the old hash, and sends it again next time.
void ConfigsLoader::TakeSent(const LoadedTable& loaded, bool fromServer) {
    Report(loaded, fromServer);
    if (loaded.isCached) _manifest.UpdateHash(loaded.table.name, *loaded.hash);
    // Without rows nothing is set, so the table in use stays. Rows come with a hash, which is read
    // here unchecked.
    if (loaded.rows) _config->SetTable(loaded.table, loaded.rows, *loaded.hash);
}

void ConfigsLoader::OnMessage(const IGameMessage& message) {
    // The tables are copied into the coroutine, which may run on after this returns and so must
    // not depend on the message. Other messages are passed over.
    if (auto* answer = dynamic_cast<const ConfigMessage*>(&message)) _processing = ProcessServerConfig(answer->configs);
}

void ConfigsLoader::SetWaitForRPCCallFlag(bool waits) {
    _preferences->SetInt(WaitForRPCCallFlag, waits);
    // Saved at once, because the flag has to outlive a game that is stopped before the answer
    // comes.
    _preferences->Save();
}

bool ConfigsLoader::ShouldWaitForRPCCall() const { return _preferences->GetInt(WaitForRPCCallFlag) == 1; }

}  // namespace Zelk
