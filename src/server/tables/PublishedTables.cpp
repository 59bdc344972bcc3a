// Tables that have changed since the game was made.
#include "base/File.h"
#include "base/Hash.h"
#include "config/ConfigTable.h"
#include "core/formats/Base64.h"
#include "server/rpc/RpcHandlers.h"
#include "server/tables/GameTables.h"

#include <nlohmann/json.hpp>

namespace Zelk::server {

SERVER_TABLES("published tables",
              "CREATE TABLE published_tables (name TEXT PRIMARY KEY, hash TEXT NOT NULL, data TEXT NOT NULL)");

// Three tables tell which bundles there are. Published, they would keep the games of the next build from its own.
SERVER_TABLES("published tables 2", R"(
    ALTER TABLE published_tables ADD bundles TEXT NOT NULL DEFAULT '';
    CREATE VIEW tables_of_bundles (name) AS
        VALUES ('FBBundleInfoConfig'), ('FBBundleIndexConfig'), ('FBSpriteAtlasIndexConfig');
)");

namespace {

using TableHashes = base::OrderedMap<std::string, std::string>;

// Name, hash and bytes of those that the game has asked for and holds in another version.
std::vector<Row> NewerThan(Call& call, const TableHashes& held) {
    GameTables::Of(call);  // ends what a former build has published about its bundles
    std::vector<Row> newer;
    for (const Row& table : call.db.Rows("SELECT name, hash FROM published_tables")) {
        const std::string* hash = held.Find(table.Text(0));
        if (!hash || *hash == table.Text(1)) continue;
        newer.push_back(*call.db.First("SELECT name, hash, data FROM published_tables WHERE name = ?", table.Text(0)));
    }
    return newer;
}

void LoadConfigs(Call& call, RPC::Configs& command) {
    for (const Row& table : NewerThan(call, std::exchange(command.ClientConfigs, {}))) {
        const std::string name = table.Text(0), hash = table.Text(1), bytes = table.Text(2);
        command.ConfigsResponse[name] =
            RPC::ConfigVersionInfo{name + "-" + hash + ".bin", hash, name, {bytes.begin(), bytes.end()}};
    }
}

base::Json LoadConfigsForTools(Call& call, const base::Json& parameters) {
    TableHashes held;
    for (const auto& [name, hash] : parameters.at("client_configs").items()) held[name] = hash.get<std::string>();
    base::Json newer = base::Json::object();
    for (const Row& table : NewerThan(call, held)) {
        newer[table.Text(0)] = {{"hash", table.Text(1)}, {"data", ToBase64(table.Text(2))}};
    }
    return newer;
}

std::string BytesOfRows(const ConfigTable& table, base::Json rows) {
    if (!rows.is_object()) throw base::BadData("the rows must stand under their uids");
    for (auto& [uid, row] : rows.items()) {
        if (row.is_object()) row["Uid"] = uid;
    }
    const auto read = table.MakeRows();
    base::JsonReader reader;
    reader.Read(rows, *table.rows, read.get());
    base::ThrowIfAny(reader.Errors());
    return table.Write(read.get());
}

std::string Publish(Call& call, const Words& words) {
    const ConfigTable table = GameTables::Named(words[0]);
    const auto source = words[1].starts_with('{') ? std::optional(words[1]) : base::ReadFile(words[1]);
    if (!source) throw base::BadData("cannot read " + words[1]);
    const bool isJson = words[1].starts_with('{') || words[1].ends_with(".json");
    const std::string bytes = isJson ? BytesOfRows(table, base::ParseJson(*source)) : *source;
    table.Read(bytes);  // no game gets what it could not read
    call.db.Run("INSERT OR REPLACE INTO published_tables (name, hash, data, bundles) VALUES (?, ?, ?, ?)", table.name,
                base::Hash(bytes), bytes, GameTables::NameOfBundles(call));
    return {};
}

}  // namespace

RPC_COMMAND(RPC::Configs, LoadConfigs);
FORM_REQUEST("config", LoadConfigsForTools);
OPERATOR_COMMAND("publish", "TABLE ROWS", "replaces a table in every game: JSON, a .json file or a compiled table",
                 Publish);

}  // namespace Zelk::server
