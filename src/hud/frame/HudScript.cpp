/*
 * Adds two steps to the play scripts when the PlayerReady hook runs, both of which change the
 * player's wallet through the game's services.
 */
#include "core/context/GameHooks.h"
#include "core/formats/RewardsUtility.h"
#include "engine/app/PlayScript.h"
#include "hud/rewards/IRewardPresenter.h"
#include "player/ILivesManager.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

// Steps for play scripts: "reward regular=250,bomb=2" grants that and shows it, "lives 0" sets the hearts.
static void AddHudSteps(IContext& game) {
    // The steps outlive this call, so they hold the context themselves and resolve the services at
    // each run.
    const base::Ref context = &game;
    engine::PlayScript::Add("reward", [context](engine::App&, const std::string& things) {
        const auto amounts = RewardsUtility::RewardStringToDict(things);
        if (!amounts) throw base::BadData("this is no reward");
        context->Resolve<IRewardPresenter>()->Show(context->Resolve<Rewards>()->Grant(*amounts, TransactionTag::Gift));
    });
    engine::PlayScript::Add("lives", [context](engine::App&, const std::string& count) {
        // The wallet takes differences, not targets: with 5 lives, "lives 2" gives -3 and spends
        // 3, while "lives 7" earns 2. Text without a leading number counts as 0.
        const int more = std::atoi(count.c_str()) - context->Resolve<ILivesManager>()->NumberOfLives();
        Transaction change;
        more < 0 ? change.Spend("life", -more) : change.Earn("life", more);
        context->Resolve<IWalletManager>()->MakeTransaction(change.SetIsHidden(true));
    });
}
GAME_HOOK(PlayerReady, Features, AddHudSteps);

}  // namespace Zelk
