/*
 * Loads a second set of tables beside those of the running game and judges it, either by rules and
 * expressions or by looking for each asset that the tables name. Test fetches the tables and hands
 * them to CheckRules, which runs without a pause, or to CheckResources, which awaits one asset at
 * a time. Both group their findings with ByTable, and its order is the order of the log and of the
 * progress. An ordinary exception becomes a log entry and the answer false, while a cancellation
 * is passed on to whoever waits.
 */
#include "debug/validator/ConfigTester.h"

#include "config/ConfigTable.h"
#include "config/rules/TablesCheck.h"
#include "debug/data/ConfigLoaderTool.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/assets/Kinds.h"
#include "engine/audio/AudioClip.h"
#include "engine/scene/Template.h"
#include "level/LevelLoader.h"
#include "logic/bindings/LuaManager.h"
#include "logic/check/GameCheck.h"

#include <nlohmann/json.hpp>

#include <map>
#include <set>

namespace Zelk {

namespace {

using FindingsOfTables = std::vector<std::pair<std::string, std::vector<Finding>>>;

// In the order in which the game loads the tables; the texts come last.
FindingsOfTables ByTable(const std::vector<Finding>& findings) {
    // Goes through all findings once for each table, so they keep their order within it. A table
    // without findings still gets an entry, which lets CheckRules report it as checked.
    FindingsOfTables tables;
    const auto add = [&](const base::Type& row) {
        // These references hold only until the next emplace_back, which may move the elements;
        // they are not used after this call.
        auto& [name, itsFindings] = tables.emplace_back(row.described().Name(), std::vector<Finding>());
        for (const Finding& finding : findings)
            if (*finding.row == *row.cpp) itsFindings.push_back(finding);
    };
    for (const ConfigTable& table : ConfigTables()) add(table.Row());
    add(FindConfigTable("FBTextConfig-EN")->Row());
    return tables;
}

// Gives the load of each asset type the same signature, so that one map can hold them all. The
// name comes by value because a coroutine may outlive the caller's string.
template <class T>
base::Async<bool> Loads(std::string name) {
    auto loading = engine::Assets::Load<T>(std::move(name));
    const auto asset = co_await loading;
    co_return asset.IsFound();
}

// Of motions and settings, only the game's code knows what is in them.
const std::map<std::string_view, base::Async<bool> (*)(std::string)> loaders = {{"sprite", Loads<engine::Sprite>},
                                                                                {"view", Loads<engine::Template>},
                                                                                {"sound", Loads<engine::AudioClip>},
                                                                                {"level", Loads<LevelFile>}};

// Asks the list of assets first, which costs no load. A kind without a loader counts as there once
// it is listed; the others must also load.
base::Async<bool> IsThere(std::string kind, std::string name) {
    const base::Json* details = engine::Assets::Details(kind, name);
    // The content compiler draws a placeholder for a picture that nobody has made yet.
    if (!details || details->value("atlas", "") == "placeholders") co_return false;
    const auto loader = loaders.find(kind);
    if (loader == loaders.end()) co_return true;
    try {
        auto loading = loader->second(name);
        co_return co_await loading;
    } catch (const base::Cancelled&) {
        // A cancelled check says nothing about the asset, so it must not be logged as missing.
        throw;
    } catch (const std::exception& error) {
        // A load that throws fails only this asset, and the caller goes on to the next.
        base::LogError("{}", error.what());
        co_return false;
    }
}

// Sound conditions are tried as well, on the player of the running game.
bool CheckFinding(const Finding& finding, LuaManager& expressions) {
    // A warning is logged but does not fail the check; a fault does both. For a condition it only
    // matters that evaluating it gives a value, not which one.
    if (finding.kind == Finding::Kind::Warning) base::LogWarning("{}", finding.text);
    if (finding.kind == Finding::Kind::Fault) base::LogError("{}", finding.text);
    if (finding.namedAs == "condition" && finding.kind == Finding::Kind::OfGame)
        return expressions.EvaluateExpressionTest(finding.text).has_value();
    return finding.kind != Finding::Kind::Fault;
}

bool CheckRules(const IConfig& config, const ConfigTester::Progress& progress, LuaManager& expressions) {
    bool success = true;
    for (const auto& [table, findings] : ByTable(JudgeTables(config))) {
        base::LogWarning("Checking {}", table);
        progress(0, table);
        // With &= each finding is still tried after one has failed, so the log does not stop at
        // the first.
        for (const Finding& finding : findings) success &= CheckFinding(finding, expressions);
    }
    return success;
}

// It ends with the game's context, and with the assets.
base::Async<bool> CheckResources(IContext&, std::shared_ptr<IConfig> config, ConfigTester::Progress progress) {
    bool success = true;
    // Kept across all tables: an asset that two tables name is loaded and reported once, for the
    // first of them.
    std::set<std::pair<std::string, std::string>> tried;
    for (auto& [table, findings] : ByTable(TablesCheck::Run(*config))) {
        // Done before the progress is counted, so that the share is one of assets only: four of
        // them give 0, 0.25, 0.5 and 0.75.
        std::erase_if(findings, [](const Finding& finding) { return finding.kind != Finding::Kind::Asset; });
        if (findings.empty()) continue;
        base::LogWarning("Checking {}", table);
        for (size_t i = 0; i < findings.size(); i++) {
            const auto& [row, place, name, kind, namedAs, uid] = findings[i];
            progress(float(i) / float(findings.size()), table);
            if (!tried.emplace(namedAs, name).second) continue;
            auto looking = IsThere(namedAs, name);
            if (co_await looking) continue;
            success = false;
            // Cuts the uid and one separator from the place. With a uid of 5 characters the first
            // 6 go; if the place has only 5, min leaves an empty field where substr(6) would
            // throw.
            base::LogError("Asset {} is not found for config {} entry {} and field {}", name, table, uid,
                           place.substr(std::min(place.size(), uid.size() + 1)));
        }
        // Once for each table, so that what was loaded for one need not stay in memory through all
        // the others.
        engine::Assets::FreeUnused();
    }
    co_return success;
}

}  // namespace

// With Videos neither check runs, so the answer is true as soon as the tables have loaded.
base::Async<bool> ConfigTester::Test(IContext& game, TestType type, Progress progress) {
    const std::filesystem::path sent = engine::Folders::Writable() / "ConfigTester";
    try {
        std::filesystem::remove_all(sent);  // so that the server sends all that is newer than what was shipped
        auto loading = ConfigLoaderTool::Load(game, {engine::Folders::Data() / "Configs", sent});
        const std::shared_ptr<IConfig> config = co_await loading;
        // Skipped when loading throws; the folder then stays until the next test removes it at its
        // start.
        std::filesystem::remove_all(sent);
        bool success = true;
        if (type == TestType::Synchronous) success = CheckRules(*config, progress, *game.Resolve<LuaManager>());
        if (type == TestType::Asynchronous) {
            // The coroutine gets its own share of the tables, which therefore last as long as it
            // reads them.
            auto checking = CheckResources(game, config, progress);
            success = co_await checking;
        }
        co_return success;
    } catch (const base::Cancelled&) {
        throw;
    } catch (const std::exception& error) {
        base::LogError("The tables could not be tried: {}", error.what());
        co_return false;
    }
}

}  // namespace Zelk
