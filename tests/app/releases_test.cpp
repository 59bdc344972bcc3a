// Whoever has played goes on with each later release. `tools/release` keeps a player of this one.
#include "base/File.h"
#include "base/Json.h"
#include "events/race/RaceEventManager.h"
#include "events/team/TeamEventManager.h"
#include "hud/social/ISocialManager.h"
#include "server/Server.h"
#include "support/game/Playing.h"

#include <nlohmann/json.hpp>

#include <set>

namespace Zelk {
namespace {

std::vector<std::string> FormerReleases() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator("tests/releases"))
        names.push_back(file.path().stem().stem());
    return names;
}

// He is in a team, has won three levels in a race and 150 points in a team event, and has paid for coins that have not
// come.
class FormerRelease : public Playing, public testing::WithParamInterface<std::string> {
protected:
    FormerRelease() {
        EXPECT_EQ(
            std::system(fmt::format("tar -xf tests/releases/{}.tar.gz -C {}", GetParam(), folder.string()).c_str()), 0);
        Play("date 2026-12-28T19:11");
    }
};

TEST_P(FormerRelease, ItsPlayerGoesOn) {
    Start();
    Play("push Content/Claim; wait 3; team say Hello; teamevent roadtrip 20; race worldrace 1; wait 3");
    EXPECT_EQ(Coins(), 1300);
    const auto trip = Service<TeamEventManager>()->FindGameEventByUid("roadtrip");
    EXPECT_EQ(trip->GetOwnEntry()->Score, 170);
    EXPECT_EQ(Service<RaceEventManager>()->FindGameEventByUid("worldrace")->CurrentScore(), 4);
    Play("days 1; wait 5; restart; wait 5");
}

// The columns of each table, also of those that this player has not needed yet.
std::set<std::string> ShapeOf(const std::filesystem::path& file) {
    {
        const server::Server opened({.file = file, .dataFolder = "build/data"});
    }
    std::set<std::string> shape;
    for (const server::Row& row :
         server::Database(file).Rows("SELECT one.type, one.name, column.name FROM sqlite_schema AS one LEFT JOIN "
                                     "pragma_table_info(one.name) AS column"))
        shape.insert(row.Text(0) + " " + row.Text(1) + " " + row.Text(2));
    return shape;
}

TEST_P(FormerRelease, ItsServersFileHasAllThatANewOneHas) {
    const auto shape = ShapeOf(folder / "server/Prod.db");
    for (const std::string& part : ShapeOf(folder / "new.db")) EXPECT_TRUE(shape.contains(part)) << part;
}

TEST_P(FormerRelease, ItsPreferencesAreStillAskedFor) {
    const std::set<std::string> replaced{"Save/Deeds"};  // by Save/Belongings
    std::string code;
    for (const auto& file : std::filesystem::recursive_directory_iterator("src"))
        if (file.is_regular_file()) code += base::ReadFile(file.path()).value();
    const base::Json preferences = base::ParseJson(base::ReadFile(folder / "preferences.json").value());
    for (const auto& [key, value] : preferences.items()) {
        const bool endsInUserId = key.starts_with("ThemeLockStatus_");
        EXPECT_TRUE(endsInUserId || replaced.contains(key) || code.find('"' + key + '"') != code.npos) << key;
    }
}

INSTANTIATE_TEST_SUITE_P(Releases, FormerRelease, testing::ValuesIn(FormerReleases()),
                         [](const auto& release) { return release.param; });

}  // namespace
}  // namespace Zelk
