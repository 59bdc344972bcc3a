/*
 * Guards the ordered steps that build a server's tables: the recorded ones must keep their text,
 * and numbered ones must run in the order of their numbers.
 */
#include "base/File.h"
#include "base/Hash.h"
#include "server/Handlers.h"

#include <gtest/gtest.h>

namespace Zelk::server {

// The three steps form a chain from `former` over `later` to `latest`. Sorted as text, 10 would
// come before 2 and rename a column that does not exist yet.
SERVER_TABLES("test steps", "CREATE TABLE test_steps (former TEXT)");
SERVER_TABLES("test steps 2", "ALTER TABLE test_steps RENAME former TO later");
SERVER_TABLES("test steps 10", "ALTER TABLE test_steps RENAME later TO latest");

// A file that has been through a step never sees what becomes of its text afterwards.
TEST(ServerTables, AStepThatHasLandedIsNeverChanged) {
    std::string steps;
    for (const auto& [name, order, tables] : base::Registry<Tables>::All()) {
        if (!name.starts_with("test")) steps += fmt::format("{} {}\n", base::Hash(tables.sql.text), name);
    }
    const auto landed = base::ReadFile("tests/server/landed_tables.txt");
    ASSERT_TRUE(landed);
    EXPECT_EQ(steps, landed->substr(landed->find("\n\n") + 2));
}

TEST(ServerTables, TheTenthStepComesAfterTheSecond) {
    Server({.dataFolder = "build/data"}).Do(base::Clock::Now(), [](Call& call) {
        EXPECT_FALSE(call.db.First("SELECT latest FROM test_steps"));
    });
}

}  // namespace Zelk::server
