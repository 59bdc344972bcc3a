/*
 * Plays the collection windows as a player would: it taps buttons by their path, waits for windows
 * to open or close, and reads the texts on them. Items are granted directly, so that each test
 * starts just before the window it is about. The manager and the saved record are consulted where
 * the screen alone does not prove the result. Waits between steps let animations run, so their
 * order and length belong to the scenario. The last test needs no game and checks only how
 * revealed cards are laid out.
 */
#include "CollectionFixture.h"
#include "backend/transport/ITransport.h"
#include "collection/CollectionResourceManager.h"
#include "collection/packs/CardsRewardScreenController.h"
#include "collection/wild/WildCardWidgets.h"
#include "core/device/Connectivity.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/Folders.h"
#include "hud/badges/GameNotificationManager.h"
#include "ui/modals/IModalsManager.h"

#include <gmock/gmock.h>

namespace Zelk {

class CardWindowsTest : public CollectionFixture {
protected:
    int Badge() { return Service<GameNotificationManager>()->Node("CollectionNotifier").GetStatus(); }
    // An ASSERT in here ends only this helper, not the test that calls it, so a failed opening is
    // followed by failures further down. The wait at the end lets the album settle before the next
    // tap.
    void OpenAlbum() {
        ASSERT_TRUE(Tap("Bar/Cards"));
        ASSERT_TRUE(Opens(ModalsType::CollectionMainModal));
        Wait(0.6);
    }
    // The button must be in the scene, since the found component is used without a check. Its
    // canvas overrides sorting while it is lifted, which lets it be drawn apart from its parent's
    // order.
    bool IsWildCardButtonLifted() {
        return scene.FindComponent<WildCardButtonWidget>()->GetComponent<engine::Canvas>()->overrideSorting;
    }
};

TEST_F(CardWindowsTest, TheFirstTapBringsIntroPackAndAlbumWhoseFirstVisitLeadsIntoTheSet) {
    StartFrom(21);
    Play("push Bar/Cards; wait 1; push Content/Start");
    ASSERT_TRUE(Opens(ModalsType::CardsRewardModal));
    EXPECT_EQ(TextOf("Pack/Count"), "x5");
    ASSERT_TRUE(Tap("CardsRewardScreen/Continue"));
    ASSERT_TRUE(Opens(ModalsType::CollectionMainModal));
    // Each of the pack's five cards is new. Looking at one brings the badge to 4, and closing the
    // set's window clears the rest at once.
    EXPECT_EQ(Badge(), 5);
    Wait(0.6);
    ASSERT_TRUE(Tap("Tutorial/Here"));
    ASSERT_TRUE(Opens(ModalsType::CollectionInfoModal));
    Play("wait 1; push CollectionInfoModal/Panel/Close; wait 0.5; push Tutorial/Here");
    ASSERT_TRUE(Opens(ModalsType::CollectionContentModal));
    Play("wait 1; push Cards/collection_card_1_9; wait 0.5");
    EXPECT_THAT(TextOf("CollectionContentModal/Says/Bubble/Text"), testing::HasSubstr("wild card"));

    // The pack is random, so the card to tap is read from the record.
    const std::string owned = Record().CollectionCards["collection_set_1"][0].Id.Or("");
    Play("wait 4.5; push Cards/" + owned + "; until CardInfo/Words");
    EXPECT_EQ(Badge(), 4);
    Play("wait 0.5; push CardInfo/Back; gone CardInfo/Words; push CollectionContentModal/Panel/Close; wait 0.5");
    EXPECT_EQ(Badge(), 0);
    EXPECT_TRUE(Cards().IsSetStateSeen("collection_set_1"));

    // The pictures are held only while the album is open; closing it must release the bundle.
    EXPECT_TRUE(engine::Bundles::IsInMemory(CollectionResourceManager::CardsBundle));
    Play("push CollectionMainModal/Panel/Close; wait 1");
    EXPECT_FALSE(engine::Bundles::IsInMemory(CollectionResourceManager::CardsBundle));
    OpenAlbum();
    EXPECT_FALSE(IsShown("CollectionMainModal/Tutorial"));
}

TEST_F(CardWindowsTest, ATapOnTheAlbumOpensItAfterThePacksThatWait) {
    StartFrom(22);
    // This puts a pack in waiting without showing it, so the tap on the album has something to
    // reveal first.
    Give("cardpack", 3);
    Play("push Bar/Cards; push CardsRewardScreen/Continue");
    EXPECT_TRUE(Opens(ModalsType::CollectionMainModal));
}

TEST_F(CardWindowsTest, TheLevelThatOpensTheCardsIsFollowedByTheirIntro) {
    StartFrom(20);
    Play("level 20; board; popups on; moves 2; done; play 1; push Go/Next; until CollectionIntroModal; "
         "push Content/Start; push CardsRewardScreen/Continue");
    ASSERT_TRUE(Closes(ModalsType::CardsRewardModal));
    EXPECT_EQ(Badge(), 5);
}

TEST_F(CardWindowsTest, AHardLevelsPackIsRevealedAtHomeAndARewardWindowShowsItsOwn) {
    StartFrom(25);
    Play("level 25; board; popups on; moves 2; done; play 1; push Go/Next");
    // Waits up to 20 instead of the 10 of Opens, as the way home from the level comes first.
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::CardsRewardModal); }, 20));
    Play("popups off");
    ASSERT_TRUE(Tap("CardsRewardScreen/Continue"));
    ASSERT_TRUE(Closes(ModalsType::CardsRewardModal));
    Wait(2);
    Service<IModalsManager>()->HideAllModals();

    Play("reward cardpack=2; wait 2; push Reward/Collect");
    ASSERT_TRUE(Opens(ModalsType::CardsRewardModal));
    // Only the two cards of this reward are counted; the level's pack was revealed above and must
    // not be mixed in.
    EXPECT_EQ(TextOf("Pack/Count"), "x2");
    Wait(1.5);
    // Closes the reveal from outside, without its Continue button. Arrive must still succeed
    // afterwards, so the reveal may not leave anything waiting for that button.
    Service<IModalsManager>()->HideAllModals();
    EXPECT_TRUE(Arrive()) << "a reveal that is swept away holds nothing back";
}

TEST_F(CardWindowsTest, TheBarGivesEachWildCardThatItsTokensMakeAndGoesOnWithTheRest) {
    StartFrom(22);
    Give("wildcardtoken", 30);
    // Marks the first 30 tokens as already shown, so that the bar has only the next 420 to play.
    Cards().ResetWildCardTokenDelta();
    Give("wildcardtoken", 420);
    OpenAlbum();
    // The 450 tokens make two wild cards with 50 left over. The bar stops for each of them, and
    // the badge counts only those already handed over: it says 1 while the second is being shown.
    // The bar stands at 0/200 after each stop and reaches 50/200 at the end.
    for (const char* counted : {"", "1"}) {
        ASSERT_TRUE(Opens(ModalsType::WildCardRewardModal));
        EXPECT_EQ(TextOf("WildCards/Button/Badge/Dot/Text"), counted);
        ASSERT_TRUE(Tap("WildCardRewardScreen/Continue"));
        EXPECT_EQ(TextOf("Tokens/Bar/Text"), "0/200");
        ASSERT_TRUE(Closes(ModalsType::WildCardRewardModal));
    }
    Wait(1.5);
    EXPECT_EQ(TextOf("Tokens/Bar/Text"), "50/200");
    EXPECT_EQ(TextOf("WildCards/Button/Badge/Dot/Text"), "2");
    EXPECT_TRUE(IsShown("Tokens/Wild"));

    // Two cards are tapped in turn, and Use takes the last one chosen, card 9.
    Play("push WildCards/Button; wait 1; push Cards/collection_card_1_6; push Cards/collection_card_1_9; push "
         "Content/Use");
    ASSERT_TRUE(Opens(ModalsType::WildCardTransformModal));
    // The trade is already under way, but the plate behind the window keeps the old count until
    // the window has closed.
    EXPECT_EQ(TextOf("collection_set_1/Plate/Progress/Text"), "4/9") << "until the card has landed";
    ASSERT_TRUE(Closes(ModalsType::WildCardTransformModal));
    EXPECT_EQ(TextOf("collection_set_1/Plate/Progress/Text"), "5/9");
    EXPECT_TRUE(Cards().IsCollected(*Cards().Catalog().FindCard("collection_card_1_9")));
    // One trade costs 200 of the 450 tokens, and the 250 left are worth one wild card.
    EXPECT_EQ(TextOf("WildCards/Button/Badge/Dot/Text"), "1");
}

TEST_F(CardWindowsTest, AWildCardSaysWhatItWaitsForWhenNoCardIsMissing) {
    StartFrom(22);
    // Fills the only open set directly, without a pack, so the wild card made next has no card to
    // bring.
    for (const CardRow& card : Cards().MissingCardsOf("collection_set_1")) Cards().AddCardToPlayer(*card);
    Give("wildcardtoken", 200);
    OpenAlbum();
    ASSERT_TRUE(Opens(ModalsType::WildCardRewardModal));
    EXPECT_EQ(TextOf("Stage/Subtitle"), "Open a new set to use your wild card!");
    ASSERT_TRUE(Tap("WildCardRewardScreen/Continue"));
    ASSERT_TRUE(Closes(ModalsType::WildCardRewardModal));
    Play("wait 1; push Content/SetCount; wait 0.5");
    // A full set counts as complete before its reward is claimed.
    EXPECT_THAT(TextOf("CollectionMainModal/Says/Bubble/Text"), testing::StartsWith("1 of 4 sets complete"))
        << "its prize is not taken yet";
}

TEST_F(CardWindowsTest, TheWildCardButtonGoesBackOnEveryWayOut) {
    StartFrom(22);
    OpenAlbum();
    // With no wild card the button opens WildCardModal, and with one it opens WildCardUseModal.
    // Both lift the button, so both ways of closing are tried: the button itself, and
    // HideAllModals from outside.
    Play("push WildCards/Button; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::WildCardModal) && IsWildCardButtonLifted());
    Play("push WildCards/Button; wait 0.5");
    EXPECT_FALSE(IsModalOpen(ModalsType::WildCardModal) || IsWildCardButtonLifted());

    Give("wildcard", 1);
    Play("push WildCards/Button; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::WildCardUseModal) && IsWildCardButtonLifted());
    Service<IModalsManager>()->HideAllModals();
    // Completing the set leaves nothing to trade for, so the same button now answers with a
    // floating text instead of a window.
    Play("wait 1; cards 1 9");
    OpenAlbum();
    EXPECT_FALSE(IsWildCardButtonLifted());
    Play("push WildCards/Button; wait 0.3");
    EXPECT_FALSE(IsModalOpen(ModalsType::WildCardUseModal));
    EXPECT_THAT(TextOf("FloatingText/Body/Text"), testing::HasSubstr("new set"));
}

TEST_F(CardWindowsTest, WithoutItsPicturesAPackStillOpensAndTheAlbumWaitsForThem) {
    // Has to come before StartFrom, so that the game starts without the pictures in its assets.
    engine::Assets::Open(engine::Folders::Data());  // as on a device, where they are a download
    Network::IsOnline = false;
    StartFrom(22);
    Play("reward cardpack=3; wait 2; push Reward/Collect; push CardsRewardScreen/Continue; wait 4; push Bar/Cards");
    ASSERT_TRUE(Opens(ModalsType::NoConnectionModal));
    Play("push Panel/Close; wait 1.5; online");
    // The connection is noticed some time after it returns, and a tap before that could still meet
    // the offline window.
    ASSERT_TRUE(WaitUntil([] { return Connectivity::Reachable; }));

    Play("tap Bar/Cards");
    ASSERT_TRUE(Opens(ModalsType::AssetsLoadingModal));
    ASSERT_TRUE(WaitUntil([&] { return TextOf("Content/Bar/Text") == "100%"; }, 10));
    ASSERT_TRUE(Tap("Content/Go"));
    EXPECT_TRUE(Opens(ModalsType::CollectionMainModal));
}

TEST(CardSlots, RowsAreAsEvenAsTheyCanBe) {
    // Indexed by count - 1. Rows differ by at most one card and the longer comes first: 5 gives 3
    // and 2, 7 gives 4 and 3.
    const std::vector<int> rowsByCount[] = {{1}, {2}, {3}, {2, 2}, {3, 2}, {3, 3}, {4, 3}, {4, 4}, {3, 3, 3}};
    for (int count = 1; count <= 9; count++) {
        std::vector<int> rows;
        // Must differ from the height of the first slot, since that difference opens the first
        // row; otherwise rows.back() would be called on an empty list.
        float y = 100;
        for (const engine::Vec2 slot : CardsRewardScreenViewPresenter::Slots(count)) {
            // The exchange stores the new height and returns the previous one, so a change of
            // height starts a row. This relies on slots coming row by row with exactly equal
            // heights.
            if (std::exchange(y, slot.y) != slot.y) rows.push_back(0);
            rows.back()++;
        }
        EXPECT_EQ(rows, rowsByCount[count - 1]) << count;
    }
}

}  // namespace Zelk
