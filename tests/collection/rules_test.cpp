/*
 * Tests the rules of cards, packs, wild cards and set rewards through the collection manager,
 * mostly without touching a window. Each test starts a player at a chosen level, grants items or
 * plays commands, and then compares the manager's answers with the inventory and the saved record.
 * The end of the file hands two reward flows to the shared PaidOnce suite, which gets a function
 * for each that reads from the collection whether the reward has arrived.
 */
#include "CollectionFixture.h"
#include "config/Config.h"
#include "support/ExpectedErrors.h"
#include "support/HeardEvents.h"
#include "support/game/PaidOnce.h"

#include <gmock/gmock.h>

#include <set>

namespace Zelk {

using CardRulesTest = CollectionFixture;

TEST_F(CardRulesTest, RewardsWaitWhileItIsLockedAndComeInSilenceAfterTheFirstPack) {
    StartFrom(20);
    Give("cardpack", 3);
    Give("wildcard", 1);
    // Before the unlock the items stay in the inventory, and neither an intro nor a pack is
    // announced.
    EXPECT_EQ(Things().GetItemCount("cardpack"), 3);
    EXPECT_FALSE(Cards().ShouldShowIntro() || Cards().HasUnrevealedPack());

    Play("level 20; board; moves 2; done; play 1; until Go/Next");
    EXPECT_TRUE(Cards().CanUnlockSet("collection_set_1"));
    EXPECT_FALSE(Cards().CanUnlockSet("collection_set_2") || Cards().CanUnlockSet("collection_set_5"));
    ASSERT_TRUE(Cards().ShouldShowIntro());
    Cards().OnIntroModalClosed();
    // The second call must change nothing: the pack taken next still has five cards, not ten.
    Cards().OnIntroModalClosed();
    EXPECT_EQ(Cards().TakeUnrevealedPack().size(), 5u);
    // The three waiting packs' cards are already owned by now, but they leave no pack to reveal.
    // That is the silence of the test's name.
    EXPECT_FALSE(Cards().HasUnrevealedPack());
    EXPECT_GT(Owned(1), 5) << "the waiting three avoid the five of the pack, though not each other";
    EXPECT_FALSE(Things().HasItem("cardpack") || Things().HasItem("wildcard"));
    EXPECT_EQ(Cards().WildCards(), 1);
}

// Eight different cards is the most a pack can show here, as the ninth of the set is epic. Size 8
// therefore brings each once, and size 9 must repeat one. Size 12 is cut to 9 and logs an error.
TEST_F(CardRulesTest, APackRepeatsACardOnlyWhenItHoldsAllAndNeverBringsAnEpicOne) {
    StartFrom(22);
    for (const int size : {8, 8, 8, 9, 12}) {
        // The error has to be announced before the grant that causes it.
        if (size > 9) support::ExpectError("more than 9 collection cards");
        const int tokensBefore = Cards().WildCardTokenAmount(), ownedBefore = Owned(1);
        Give("cardpack", size);
        const CardPack pack = Cards().TakeUnrevealedPack();
        std::set<std::string> different;
        int tokens = 0, fresh = 0;
        for (const AwardedCard& awarded : pack) {
            EXPECT_NE(RarityOf(*awarded.card), CollectionCardRarity::Epic);
            different.insert(awarded.card->Uid);
            // A repeated card pays tokens instead: 25 for rarity 0 and 60 for a higher one. A card
            // can be a duplicate because it was owned before or because it came earlier in the
            // same pack.
            tokens += !awarded.isDuplicate ? 0 : awarded.card->Rarity == 0 ? 25 : 60;
            fresh += !awarded.isDuplicate;
        }
        EXPECT_EQ(int(pack.size()), std::min(size, 9));
        EXPECT_EQ(different.size(), 8u);
        EXPECT_EQ(Owned(1), ownedBefore + fresh);
        EXPECT_EQ(Cards().WildCardTokenAmount(), tokensBefore + tokens);
        EXPECT_FALSE(Things().HasItem("cardpack"));
    }
    EXPECT_EQ(Record().CollectionCards["collection_set_1"].size(), 8u);
}

TEST_F(CardRulesTest, TokensMakeWildCardsWhichBringOnlyMissingCardsOfOpenSets) {
    StartFrom(22);
    Give("wildcardtoken", 190);
    // A wild card costs 200 tokens, so 190 are not enough.
    EXPECT_FALSE(Cards().UseWildCard("collection_card_1_9"));

    support::HeardEvents heard;
    Give("wildcardtoken", 420);
    Give("wildcard", 2);
    // Wild cards count as 200 tokens each: 190 + 420 + 2 * 200 = 1010. The delta leaves the two
    // granted cards out and stays at 610.
    EXPECT_EQ(Cards().WildCardTokenAmount(), 1010);
    EXPECT_EQ(Cards().WildCardTokenAmountDelta(), 610);
    // There are tokens for five wild cards, so these refusals come from the card asked for and not
    // from the price.
    for (const char* refused : {"collection_card_1_5", "collection_card_2_9", "no_card"})
        EXPECT_FALSE(Cards().UseWildCard(refused)) << refused;
    EXPECT_TRUE(Cards().UseWildCard("collection_card_1_9"));
    EXPECT_FALSE(Cards().UseWildCard("collection_card_1_9"));
    EXPECT_EQ(Cards().WildCardTokenAmount(), 810);
    EXPECT_THAT(
        heard.Values("currency_flow", "family"),
        testing::ElementsAre("token_redemption", "token_redemption", "wild_card_redemption", "wild_card_redemption"));
    // The 610 tokens hold three whole wild cards, so 600 are redeemed in one event and 10 remain.
    EXPECT_THAT(heard.Lines("currency_flow")[0], testing::HasSubstr("600"));
}

TEST_F(CardRulesTest, OnlyAFullSetIsClaimedOnceAndByItsIdWhateverElseTheSaveHolds) {
    StartFrom(30);
    // With the saved sets in reverse order, a lookup by position would claim the wrong one.
    std::ranges::reverse(Record().CollectionSets);
    Play("cards 1 8");
    // Eight real cards and this unknown one make nine entries, the size of a full set. The claim
    // below must still fail, so entries cannot simply be counted.
    Record().CollectionCards["collection_set_1"].push_back({.Id = "withdrawn", .SetId = "collection_set_1"});
    const int64_t coins = Coins();
    EXPECT_FALSE(Cards().Claim("collection_set_1") || Cards().Claim("collection_set_5") || Cards().Claim("none"));
    EXPECT_EQ(Cards().GetCompletedSetsCount(), 0);

    Play("cards 1 9");
    EXPECT_FALSE(Cards().IsSetStateSeen("collection_set_1"));
    EXPECT_EQ(Cards().GetCompletedSetsCount(), 1);
    EXPECT_GT(Cards().CountNewCardsInSet("collection_set_1"), 0);
    EXPECT_TRUE(Cards().Claim("collection_set_1"));
    EXPECT_EQ(Cards().CountNewCardsInSet("collection_set_1"), 0);
    EXPECT_FALSE(Cards().Claim("collection_set_1"));
    // Coins were read before the first attempt, so a single payment of 1000 shows that neither the
    // early claim nor the repeated one paid.
    EXPECT_EQ(Coins(), coins + 1000);
    EXPECT_FALSE(Cards().IsClaimed("collection_set_2"));
}

TEST_F(CardRulesTest, NewerTablesHoldAtOnceAndAPackWaitsWhileNoSetIsOpen) {
    StartFrom(22);
    auto& config = dynamic_cast<Config&>(*Service<IConfig>().Get());
    ConfigDict<CollectionSetConfig>::Rows sets;
    // Each call publishes the whole table gathered so far, and a known uid replaces its row. The
    // update is triggered after the rows are set, so listeners find the new ones.
    const auto addSet = [&](const std::string& uid, int order, const std::string& level) {
        sets[uid] = std::make_shared<CollectionSetConfig>(
            CollectionSetConfig{.Uid = uid, .Order = order, .UnlockLevel = level});
        config.SetRows<CollectionSetConfig>(sets);
        config.TriggerOnConfigUpdated();
    };
    addSet("collection_set_3", 2, "Level70");
    addSet("collection_set_2", 3, "level2");
    EXPECT_EQ(Cards().Catalog().GetSetUnlockLevel("collection_set_3"), "70");
    Give("cardpack", 1);
    EXPECT_EQ(Things().GetItemCount("cardpack"), 1) << "the second set stays locked behind the third";

    // Moving the second set from order 3 to order 1 puts it ahead of the set that needs level 70.
    // The waiting pack then opens during the update itself, with no further grant.
    addSet("collection_set_2", 1, "level2");
    EXPECT_EQ(Owned(2), 1);
    EXPECT_FALSE(Things().HasItem("cardpack") || Cards().HasUnrevealedPack());
}

static bool HasClaimedTheFirstSet(IContext& context) {
    return context.Resolve<CollectionManager>()->IsClaimed("collection_set_1");
}

// Looks at the card and not at the wild card count, so it is true only once the trade has
// delivered. The catalogue must know the card, as the result of the search is dereferenced.
static bool HasTradedTheWildCard(IContext& context) {
    const auto cards = context.Resolve<CollectionManager>();
    return cards->IsCollected(*cards->Catalog().FindCard("collection_card_1_9"));
}

INSTANTIATE_TEST_SUITE_P(
    Collection, PaidOnce,
    testing::Values(RewardFlow{.name = "SetReward",
                               .setUp = "from 22; cards 1 9; wait 1",
                               .steps = "push Bar/Cards; push Plate/Claim; wait 1; push Content/Collect; wait 2; "
                                        "push Reward/Collect; wait 2",
                               .isCollected = HasClaimedTheFirstSet},
                    RewardFlow{.name = "WildCard",
                               .setUp = "from 22; give wildcard=1; wait 1",
                               .steps = "push Bar/Cards; wait 1; push WildCards/Button; wait 1; "
                                        "push Cards/collection_card_1_9; push Content/Use; wait 1",
                               .isCollected = HasTradedTheWildCard}),
    PaidOnce::NameOf);

}  // namespace Zelk
