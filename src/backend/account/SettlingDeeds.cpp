#include "backend/account/AccountManager.h"
#include "core/context/GameHooks.h"
#include "player/OpenDeeds.h"

namespace Zelk {

static void SettleDeeds(IContext& context) {
    for (const auto& settler : base::Registry<DeedSettler>::All()) base::Guard([&] { settler.entry.settle(context); });
}

// With the later of the two: the player's services, and the answer to the sign-in.
static void SettleAfterSignIns(IContext& context) {
    const auto account = context.Resolve<AccountManager>();
    account->Authenticated.Add(account.Get(), [game = &context] { SettleDeeds(*game); });
    if (account->IsSignedIn()) SettleDeeds(context);
}
GAME_HOOK(PlayerReady, Last, SettleAfterSignIns);

}  // namespace Zelk
