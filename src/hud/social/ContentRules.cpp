/*
 * Checks that each row of FakeUsersConfig has a name and an avatar and that what it refers to
 * exists.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"
#include "config/tables/Match3.h"

namespace Zelk {

static void CheckFakeUsers(TablesCheck& check) {
    check.Refers<FakeUsersConfig>({{"HighestPassedLevelId", Named::RowOf<ProgressionLevelConfig>}});
    check.Each<FakeUsersConfig>([](const FakeUsersConfig& user, RowCheck& row) {
        row.NeedSet({"NameLoc", "AvatarUrl"});
        // A name with this prefix is shown literally by FakeUsersManager::GetName, so only others
        // must be text ids.
        if (!user.NameLoc.starts_with("NL_")) row.Names(Named::Text, user.NameLoc, "NameLoc");
        if (!user.AvatarUrl.starts_with("https://")) row.Names(Named::Sprite, user.AvatarUrl, "AvatarUrl");
    });
}
CONTENT_RULE(CheckFakeUsers);

}  // namespace Zelk
