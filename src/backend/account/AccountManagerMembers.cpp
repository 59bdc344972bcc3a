// What expressions know as "account", beyond that which its interface offers (logic/bindings/AccountMembers.cpp).
#include "backend/account/AccountManager.h"
#include "logic/bindings/BoundMember.h"
#include "player/profile/CachedProfile.h"

namespace Zelk {

BOUND_MEMBER("account:LoginQuillon", &AccountManager::ReportLogin);  // whoever evaluates is logged in already
BOUND_MEMBER("account:Logout", &AccountManager::Logout);
BOUND_MEMBER("account:SetTrivia", &AccountManager::SetTrivia);
BOUND_MEMBER("account:DeleteLocalPlayerData", &CachedProfile::Drop);

}  // namespace Zelk
