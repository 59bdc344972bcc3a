/*
 * Gives config tests a device made of real files in a temporary folder: shipped tables with their
 * manifest, a cache and saved preferences. A test ships tables, launches or starts the game, and
 * then answers as the server would. Launch builds the objects anew over the same files, so what
 * survives a restart is what was written. Asynchronous work is driven by stepping frames in Run,
 * and the reports and log errors gathered on the way are there to be compared.
 */
#pragma once

#include "base/File.h"
#include "base/Frame.h"
#include "base/Json.h"
#include "config/ConfigsLoader.h"
#include "core/context/IncrementalContext.h"
#include "core/text/LanguageHelper.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <unistd.h>

#include <thread>

namespace Zelk {

// The file of a table with these rows. Those that do not tell their Uid are named after their keys.
inline std::string TableBytes(const std::string& name, const std::string& json) {
    // An unknown table name throws here instead of giving an empty file.
    const ConfigTable table = FindConfigTable(name).value();
    base::Json named = base::ParseJson(json);
    // emplace does not overwrite, so a row that states its own Uid keeps it.
    for (auto& [uid, row] : named.items()) row.emplace("Uid", uid);
    const auto rows = table.MakeRows();
    base::JsonReader reader;
    reader.Read(named, *table.rows, rows.get());
    // Errors in the rows are collected while reading and thrown here, before bytes are written, so
    // a mistyped field fails the test.
    base::ThrowIfAny(reader.Errors());
    return table.Write(rows.get());
}

// A device with a shipped game on it, and a server that the test plays.
class Device : public testing::Test {
protected:
    Device() {
        std::filesystem::remove_all(_folder);
        _listener = base::ListenToLog([this](const base::LogLine& line) { errors.emplace_back(line.text); });
        base::SetLogToConsole(false);
        Ship("BoosterConfig", "b1", R"({"bomb": {"Name": "Bomb"}, "saw": {"Name": "Saw"}})");
        Ship("FBSystemConfig", "s1", R"({"default": {"MaxProgressionLevel": 50}})");
        Ship("FBTextConfig-EN", "t1", R"({"HELLO": {"Text": "Hello"}})");
    }
    ~Device() override {
        // The listener captures this device, so it is removed before anything it writes to goes
        // away. The folder is deleted last, after the loader and preferences that work in it.
        base::StopListening(_listener);
        base::SetLogToConsole(true);
        base::Frame::Reset();
        context.reset();
        loader.reset();
        preferences.reset();
        std::filesystem::remove_all(_folder);
    }

    void Ship(const std::string& name, const std::string& hash, const std::string& json, int type = 0) {
        base::WriteFile(folders.shipped / (name + "-" + hash + ".bin"), TableBytes(name, json));
        // Shipping a name again replaces its manifest entry and moves it to the end, so there is
        // one entry for each name. A file under the old hash stays in the folder: after "b1" and
        // then "b2" both exist, and the manifest names only "b2".
        std::erase_if(shipped.Metadata, [&](auto& table) { return table.Uid == name; });
        shipped.Metadata.push_back({name, hash, type});
        Write(folders.shipped, shipped);
    }
    static void Write(const std::filesystem::path& folder, const ConfigsManifest& manifest) {
        base::WriteFile(folder / "FBConfigManifest.bin", WriteFlat(base::TypeOf<ConfigsManifest>(), &manifest));
    }

    // The process begins anew; the files are as they were.
    void Launch() {
        // Saved first because the next object reads the same file; unsaved values would be lost
        // with the old one.
        if (preferences) preferences->Save();
        preferences = std::make_shared<Preferences>(_folder / "preferences.json");
        preferences->SetInt(LanguageHelper::CurrentLanguageKey, int(language));
        config = std::make_shared<Config>();
        loader = std::make_shared<ConfigsLoader>(config, preferences, folders);
        reports.clear();
        errors.clear();
        loader->OnReport.Add([this](const ConfigLoadReport& report) {
            // Tables missing from the manifest are left out of the reports, since only a few are
            // shipped here and the rest would drown what a test looks for.
            if (report.problem != "not_in_manifest")
                reports.push_back((report.fromServer ? "server " : "") + report.Name());
        });
        context = std::make_shared<IncrementalContext>();
        context->AddServiceToRegister<Preferences>(preferences);
        context->AddServiceToRegister<IConfig>(config);
        context->RegisterContext();
    }
    // Also waits for the copying that follows the load, so that the files can be inspected at
    // once. Launch alone leaves the loading to the test.
    void Start() {
        Launch();
        Run(loader->InitAsync());
        Run(loader->WhenCopied());
    }

    void Run(base::Async<> work) {
        // Each turn advances the game by 0.001 and sleeps briefly in real time, which gives work
        // on other threads a chance to finish. The loop ends only when the work is done.
        for (; !work.IsDone(); base::Frame::Step(0.001)) std::this_thread::sleep_for(std::chrono::microseconds(100));
        // An error kept in the finished work is thrown again, so it reaches the test that called
        // Run.
        if (auto error = work.Error()) std::rethrow_exception(error);
    }

    // The hash is taken as given and not computed from the bytes, so a test can send a pair that
    // does not match.
    static RPC::ConfigVersionInfo Sent(const std::string& hash, const std::string& bytes, const char* file = "x.bin") {
        return {file, hash, {}, {bytes.begin(), bytes.end()}};
    }
    void Answer(base::OrderedMap<std::string, RPC::ConfigVersionInfo> configs) {
        // Leaves only the reports of this answer; errors keep gathering until the next launch.
        reports.clear();
        Run(loader->ProcessServerConfig(std::move(configs)));
        Run(loader->WhenCopied());
    }
    // What the server hears of that table.
    std::string Asked(const std::string& name) const { return loader->GetExistingMetaConfigs()[name]; }

    std::optional<std::string> Cached(const std::string& file) const { return base::ReadFile(folders.cache / file); }
    // Paths are relative to the device's folder and come in no fixed order, so compare them
    // without regard to order.
    std::vector<std::string> AllFiles() const {
        std::vector<std::string> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(_folder)) {
            if (entry.is_regular_file()) files.push_back(entry.path().lexically_relative(_folder));
        }
        return files;
    }

private:
    // The process id keeps test processes that run side by side out of each other's files. This
    // member must stay declared above folders, which is built from it.
    const std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("config_test." + std::to_string(getpid()));
    int _listener;

protected:
    const ConfigFolders folders{_folder / "shipped", _folder / "saved/cache"};
    ConfigsManifest shipped{"1.25.2", {}, 273};
    SystemLanguage language = SystemLanguage::English;

    std::shared_ptr<Preferences> preferences;
    std::shared_ptr<Config> config;
    std::shared_ptr<ConfigsLoader> loader;
    std::shared_ptr<IncrementalContext> context;
    std::vector<std::string> reports, errors;
};

}  // namespace Zelk
