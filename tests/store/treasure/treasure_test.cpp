/*
 * Walks the endless treasure, a chain of free and bought steps that are claimed strictly in order.
 * Progress is kept for each chain as the uid of the step last claimed, so some tests jump along
 * the chain by writing that uid into the player's record. Both the windows and the manager are
 * driven, and PaidOnce is given one free and one bought step.
 */
#include "backend/transport/ITransport.h"
#include "logic/bindings/LuaManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/platform/PlatformFixture.h"
#include "store/treasure/EndlessTreasureManager.h"
#include "store/wheels/GachaManager.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

// Both scripts end in a separator, so that the next one can follow directly. The second needs
// step1 to be claimed, as step2 is locked until then.
static const std::string openTreasure = "pushmessage promo action=open_treasure; ";
static const std::string takeFirstChest = "push step2/Free; until Reward/Collect; wait 1; push Reward/Collect; ";

static std::string LastTreasure(IContext& context) {
    return context.Resolve<EndlessTreasureManager>()->GetLastClaimed("default");
}

class Treasure : public OnTheDevice {
protected:
    std::string Last() { return Service<EndlessTreasureManager>()->GetLastClaimed("default"); }
};

TEST_F(Treasure, StepsAreTakenInOrderAndAFailedPurchaseLeavesItsStepOpen) {
    StartFrom(27);
    const int64_t before = Coins();
    Play(openTreasure + "push step2/Free; wait 0.5");
    EXPECT_EQ(Last(), "") << "it is locked";
    // Three steps are on show at a time: step5 appears once step2 is claimed, step6 after step3.
    EXPECT_FALSE(IsShown("step4"));

    Play("push step1/Free; wait 1.5; " + takeFirstChest + "until step5; wait 1.5");
    Play("push step3/Buy; push Decline; push Done; until step3/Buy");
    EXPECT_EQ(Last(), "step2");
    Play("push step3/Buy; push Accept; push Done; until step6");
    EXPECT_EQ(Last(), "step3");
    EXPECT_EQ(Coins() - before, 30 + 500);
}

TEST_F(Treasure, TheLastStepEndsTheChainAndNoStepIsPaidTwice) {
    StartFrom(27);
    const auto treasures = Service<EndlessTreasureManager>();
    const auto first = treasures->GetCurrentEndlessTreasureItem("default");
    EXPECT_TRUE(treasures->TakeFree(*first));
    // The item was fetched before the claim and is no longer the current step, so it is refused.
    EXPECT_FALSE(treasures->TakeFree(*first));

    Service<IPlayerManager>()->Player()->PlayerDO().EndlessTreasureProgress["default"] = "step11";
    // Two entries are in the window though a single claim ends the chain, so its size is not the
    // number of steps left.
    EXPECT_EQ(treasures->GetWindow("default", true).size(), 2u);
    const std::string canBeShown = "endless_treasure:CanBeShown(\"default\")";
    EXPECT_TRUE(Service<LuaManager>()->CachedEvaluateExpression(canBeShown));
    treasures->TakeFree(*treasures->GetCurrentEndlessTreasureItem("default"));
    EXPECT_FALSE(Service<LuaManager>()->CachedEvaluateExpression(canBeShown));
    EXPECT_FALSE(treasures->GetCurrentEndlessTreasureItem("default"));
    EXPECT_TRUE(treasures->ShowModal("default").IsDone());
}

TEST_F(Treasure, AStepThatIsPaidLateBringsWhatItAlwaysDoes) {
    StartFrom(27);
    Service<IPlayerManager>()->Player()->PlayerDO().EndlessTreasureProgress["default"] = "step2";
    support::AllowError("");
    // The payment is accepted but its check gets no answer, so the game stops with the purchase
    // pending. The network is put right before the restart, after which the purchase can be
    // finished.
    Play(openTreasure + "push step3/Buy; until Accept; unanswered VerifyPurchase; push Accept; until Pending/Done 20");
    Network::Reset();
    Restart();
    Play("push Content/Claim; wait 1");
    EXPECT_EQ(Last(), "step3");
    EXPECT_EQ(Service<GachaManager>()->NextOwedSpin(), "") << "a spin follows what the shop sells";
}

TEST_F(Treasure, BadRowsStillMakeAChain) {
    StartFrom(27);
    support::ExpectError("Unknown visual of an endless treasure item: Marble");
    support::ExpectError("Reward is missing for endless treasure item: poor");
    support::ExpectError("Couldn't find gone in endless treasure list of odd");
    // The rows stand out of order and with gaps: SortOrder puts poor first, its missing reward
    // becomes 100 regular, and Marble falls back to no visual. Progress that names an unknown step
    // starts the chain from its first.
    Override("EndlessTreasureConfig", R"({"none": {}, "odd": {"TreasuresList": [
        {"Uid": "last", "SortOrder": 2, "Reward": "regular=5", "Visual": "Marble"}, {"Uid": "poor", "SortOrder": 1}]}})");
    const auto treasures = Service<EndlessTreasureManager>();
    EXPECT_FALSE(treasures->CanBeShown("none") || treasures->GetCurrentEndlessTreasureItem("none"));
    Service<IPlayerManager>()->Player()->PlayerDO().EndlessTreasureProgress["odd"] = "gone";
    const auto first = treasures->GetCurrentEndlessTreasureItem("odd");
    ASSERT_TRUE(first && first->Uid == "poor");
    EXPECT_EQ(first->Reward, (RewardDict{{"regular", 100}}));
    EXPECT_TRUE(treasures->TakeFree(*first));
    EXPECT_EQ(treasures->GetCurrentEndlessTreasureItem("odd")->VisualType, VisualType::None);
}

// Each setUp claims what comes before the step in question and closes the window, so that the
// steps only have to open it again and claim once.
INSTANTIATE_TEST_SUITE_P(
    Treasure, PaidOnce,
    testing::Values(RewardFlow{.name = "Chest",
                               .setUp = "from 27; " + openTreasure + "push step1/Free; wait 2; back; wait 1",
                               .steps = openTreasure + takeFirstChest + "wait 1",
                               .isCollected = [](IContext& game) { return LastTreasure(game) == "step2"; }},
                    RewardFlow{.name = "Bought",
                               .setUp = "from 27; " + openTreasure + "push step1/Free; wait 1.5; " + takeFirstChest +
                                        "until step5; wait 1; back; wait 1",
                               .steps = openTreasure + "push step3/Buy; push Accept; push Done",
                               .isCollected = [](IContext& game) { return LastTreasure(game) == "step3"; },
                               .alsoWatched = {"platform/store.json"}}),
    PaidOnce::NameOf);

}  // namespace Zelk
