// What expressions know as "account".
#include "core/device/IRestartable.h"
#include "logic/bindings/BoundMember.h"
#include "player/IAccountManager.h"

namespace Zelk {

// Registered while statics are initialized, before LuaManager goes through the registry. The names
// in quotes are what expressions write, so changing one breaks those that use it, while the C++
// method behind it can be renamed freely.
BOUND_MEMBER("account.RemoteProgressSelected", &IAccountManager::RemoteProgressSelected);
BOUND_MEMBER("account.IsInTeam", &IAccountManager::IsInTeam);
BOUND_MEMBER("account.VantorBucketId", &IAccountManager::VantorBucketId);
BOUND_MEMBER("account.IsAnyPlatformLoggedIn", &IAccountManager::IsAnyPlatformLoggedIn);
BOUND_MEMBER("account:ChangeNameAndAvatar", &IAccountManager::ChangeNameAndAvatar);
BOUND_MEMBER("account:UpdateRemoteUserProfileIfNeeded", &IAccountManager::UpdateRemoteUserProfileIfNeeded);
BOUND_MEMBER("account:IncrementHelpCount", &IAccountManager::IncrementHelpCount);
BOUND_MEMBER("account:ResetHelpCount", &IAccountManager::ResetHelpCount);
BOUND_MEMBER("account:LoginToPlatforms", &IAccountManager::LoginToPlatforms);
BOUND_MEMBER("account:LogoutFromPlatforms", &IAccountManager::LogoutFromPlatforms);
BOUND_MEMBER("account:ResetProgression", &IAccountManager::ResetProgression);
// Unlike the others this is answered by IRestartable, so the context has to provide that service
// too when the expression runs.
BOUND_MEMBER("account:Restart", &IRestartable::Restart);

}  // namespace Zelk
