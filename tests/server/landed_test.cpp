#include "base/File.h"
#include "base/Hash.h"
#include "server/Handlers.h"

#include <gtest/gtest.h>

namespace Zelk::server {

// A file that has been through a step never sees what becomes of its text afterwards.
TEST(ServerTables, AStepThatHasLandedIsNeverChanged) {
    std::string steps;
    for (const auto& [name, order, tables] : base::Registry<Tables>::All())
        steps += fmt::format("{} {}\n", base::Hash(tables.sql.text), name);
    const auto landed = base::ReadFile("tests/server/landed_tables.txt");
    ASSERT_TRUE(landed);
    EXPECT_EQ(steps, landed->substr(landed->find("\n\n") + 2));
}

}  // namespace Zelk::server
