/*
 * Stores one JSON patch for each table name that the operator gives, and sends them all along with
 * the sign-in reply. GameTables reads the same rows, so the server reckons with what the game has
 * been told.
 */
#include "protocol/backend/Accounts.h"
#include "server/Handlers.h"
#include "server/tables/GameTables.h"

namespace Zelk::server {

// Each changes single rows of the table that it is named after, in every game that signs in.
SERVER_TABLES("global properties", "CREATE TABLE global_properties (name TEXT PRIMARY KEY, value TEXT NOT NULL)");

namespace {

void AddGlobalProperties(Call& call, BCAuthData& reply) {
    for (const Row& row : call.db.Rows("SELECT name, value FROM global_properties ORDER BY name")) {
        reply.GlobalProperties[row.Text(0)] = {.Name = row.Text(0), .Value = row.Text(1)};
    }
}

std::string SetGlobalProperty(Call& call, const Words& words) {
    if (words.size() == 1) {
        call.db.Run("DELETE FROM global_properties WHERE name = ?", words[0]);
    } else {
        const auto checked = JsonConvertExtensions::DeserializeObject<RawJson>(words[1]);
        // Both checks come before the write, so that an unknown table, or whatever else throws
        // here, leaves the former value in place.
        ConfigOverrides::Check(GameTables::Named(words[0]), checked.text);
        call.db.Run("INSERT OR REPLACE INTO global_properties (name, value) VALUES (?, ?)", words[0], checked.text);
    }
    return {};
}

}  // namespace

SIGN_IN_ADDITION(AddGlobalProperties);
OPERATOR_COMMAND("property", "TABLE [JSON]", "overrides rows of a table from the next sign-in on, or ends that",
                 SetGlobalProperty);

}  // namespace Zelk::server
