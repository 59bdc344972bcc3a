#include "player/IPlayerManager.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/WalletCurrencies.h"

// Boosters, the item "star" and the minutes of everything endless need no kind: the transaction puts them into the
// inventory, where their managers take them up before the save.
namespace Zelk {

// A star that a level names by its difficulty is a star like any other.
static void GiveStars(IContext& context, const std::string& id, int64_t amount) {
    if (!WalletResources::IsStarCurrency(id) || id == WalletResources::PopupCityClassicCurrency) return;
    context.Resolve<IPlayerManager>()->AddStar(int(std::clamp<int64_t>(amount, 0, INT_MAX)));
}
REGISTER(RewardKind, "stars", {GiveStars});

}  // namespace Zelk
