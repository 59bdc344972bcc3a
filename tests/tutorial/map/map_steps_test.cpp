/*
 * Plays the tutorials on the map, where a guide speaks, a tap leads on and windows may open, and
 * checks that each is remembered and leaves the map usable. A test comes home with a certain level
 * next, waits for some words of the guide, taps, and ends with ExpectNothingLeft. What has been
 * learned is kept with the player, so a restart in the middle of a test tells whether a step comes
 * again. Further tests cut in with the back key, a lost connection, a save from the server or a
 * target that is gone.
 */
#include "backend/transport/LocalTransport.h"
#include "hud/flow/FlowController.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "meta/episodes/HomeFixture.h"
#include "player/IAccountManager.h"
#include "player/Player.h"
#include "server/Call.h"
#include "store/promotions/PromotionManager.h"
#include "tutorial/TutorialOverlay.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

class MapSteps : public HomeFixture {
protected:
    // Lessons are switched on before the start, so that the first arrival on the map already finds
    // them. The level is the one that comes next, not the last one passed.
    void ComeHomeAndLearn(int level) {
        unasked->lessons = true;
        StartFrom(level);
    }
    // Empty while the guide is silent; the tests compare with "" to prove that nothing is said.
    std::string Says() { return TextOf("Guide/Words"); }
    // That the guide says something with these words, which a tap then would end.
    bool Says(const std::string& words, double seconds = 20) {
        const bool says = WaitUntil([&] { return Says().find(words) != std::string::npos; }, seconds);
        // Also runs when the words didn't come, so a call that is expected to fail after 3 seconds
        // takes 4.
        Wait(1);
        return says;
    }
    // The middle of the screen, at half its width and height.
    void TapAnywhere() { Touch(engine::Screen::Size() * 0.5f); }
    bool Opens(ModalsType type) {
        return WaitUntil([&] { return IsModalOpen(type); }, 10);
    }
    void CloseAll() {
        Service<IModalsManager>()->HideAllModals();
        Wait(1);
    }
    // Nothing is dimmed, locked or held back, and the level button answers.
    void ExpectNothingLeft() {
        // The overlay and the flow are checked once after a second, while the hud gets up to five
        // more to come back. The last check opens the level window and leaves it open, so whatever
        // follows has to reckon with it.
        Wait(1);
        EXPECT_FALSE(scene.FindComponent<TutorialOverlay>());
        EXPECT_FALSE(Service<FlowController>()->IsBlockedByTutorial());
        EXPECT_TRUE(WaitUntil([&] { return Service<GenericHudManager>()->IsHudVisible(); }, 5));
        Play("push Level/Play");
        EXPECT_TRUE(Opens(ModalsType::LevelStart));
    }
    // Asks the service for the player on each call, so the answer is also right after a restart or
    // a save that replaced the player.
    bool HasLearned(const std::string& step) {
        return Service<IPlayerManager>()->Player()->HasCompletedTutorialStep(step);
    }
};

TEST_F(MapSteps, ALessonWaitsForTheAnswerToAQuestionOfTheDevice) {
    ComeHomeAndLearn(12);
    // The script sets up a question of the device and restarts into it. Four seconds with the
    // question open must pass in silence; only declining it lets the guide speak.
    Play("answer Permission Ask; restart; until Others/Decline; wait 4");
    EXPECT_EQ(Says(), "");
    Play("push Others/Decline");
    EXPECT_TRUE(Says("is a quest"));
}

TEST_F(MapSteps, TapsAnywhereSpendTheFirstStarAndLeadToTheNextLevelOnce) {
    ComeHomeAndLearn(2);
    ASSERT_TRUE(Says("You've won a star"));
    TapAnywhere();
    ASSERT_TRUE(Says("This costs one star"));
    // The first tap only leads to the price. Nothing is built until the second tap, and then
    // exactly the first part of the airport.
    EXPECT_THAT(Built("airport"), IsEmpty());
    TapAnywhere();
    EXPECT_THAT(Built("airport"), ElementsAre("airport_1"));
    // The level window opens by itself, without the button being pushed.
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 20));
    CloseAll();
    Play("restart");
    // The flow has to run to its end first, or the silence could merely mean that the guide hadn't
    // had its turn yet.
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(Says(), "");
    ExpectNothingLeft();
}

TEST_F(MapSteps, TheBackKeyLeavesTheFirstBuildingWithoutATrace) {
    ComeHomeAndLearn(2);
    ASSERT_TRUE(Says("You've won a star"));
    Play("restart; wait 2");
    ASSERT_TRUE(Says("You've won a star")) << "a tutorial that was cut short comes again";
    TapAnywhere();
    ASSERT_TRUE(Says("This costs one star"));
    Play("back");
    ExpectNothingLeft();
    // The back key at the price is a refusal: the tutorial is gone, and nothing has been built.
    EXPECT_THAT(Built("airport"), IsEmpty());
}

TEST_F(MapSteps, WhoLeavesTheFirstLevelIsShownTheWayBack) {
    ComeHomeAndLearn(1);
    ASSERT_TRUE(Says("Tap here"));
    TapAnywhere();
    EXPECT_TRUE(Opens(ModalsType::LevelStart));
    CloseAll();
    ExpectNothingLeft();
}

// One tutorial of the map. The name is the one it is remembered by and also becomes the name of
// the test, so it may hold only letters, digits and underscores. The words are a part of what the
// guide says, and leadsTo lists the windows in the order in which they open after the tap; empty
// means that the tap ends it.
struct MapStep {
    const char* name;
    int level;  // that comes next
    const char* words;
    std::vector<ModalsType> leadsTo = {};
};

class EachMapStep : public MapSteps, public testing::WithParamInterface<MapStep> {};

TEST_P(EachMapStep, SpeaksOnceLeadsThereAndLeavesNothingBehind) {
    const MapStep& step = GetParam();
    ComeHomeAndLearn(step.level);
    ASSERT_TRUE(Says(step.words));
    // Hearing the words isn't enough to have learned the step, so an interruption at this point
    // would bring it back.
    EXPECT_FALSE(HasLearned(step.name));
    TapAnywhere();
    // Each window gets time to settle, a tap if the guide speaks there too, and then the back key,
    // which has to make way for the next. For GetUsername that is ChangeName first and Passport
    // after it.
    for (const ModalsType type : step.leadsTo) {
        ASSERT_TRUE(Opens(type)) << base::ToText(type);
        Wait(1.5);
        if (Says() != "") TapAnywhere();
        Play("back; wait 0.5");
    }
    ExpectNothingLeft();
    EXPECT_TRUE(HasLearned(step.name));
    // Five seconds after a restart the guide is still silent, so the step was saved and not just
    // ended.
    Play("restart; wait 5");
    EXPECT_EQ(Says(), "");
}

INSTANTIATE_TEST_SUITE_P(
    All, EachMapStep,
    testing::Values(MapStep{"GetUsername", 11, "This is your passport", {ModalsType::ChangeName, ModalsType::Passport}},
                    MapStep{"QuestsIntro", 12, "is a quest"}, MapStep{"MenuIntro", 8, "languages"},
                    MapStep{"TrophiesIntro", 16, "is a trophy"},
                    MapStep{"SocialHudButtonIntro", 19, "find you a team", {ModalsType::Social}},
                    MapStep{"BasketIntro", 26, "A basket", {ModalsType::Basket}}),
    [](const auto& test) { return std::string(test.param.name); });

TEST_F(MapSteps, WithoutAConnectionWhatNeedsTheServerIsLeftOutForGood) {
    for (const auto& [level, name] : {std::pair(11, "GetUsername"), std::pair(19, "SocialHudButtonIntro")}) {
        ComeHomeAndLearn(level);
        Play("offline; restart; wait 8");
        // The step is marked as learned although nobody has seen it. That is why it doesn't come
        // back when the connection does.
        EXPECT_TRUE(HasLearned(name));
        Play("online; wait 5");
        EXPECT_EQ(Says(), "");
    }
}

TEST_F(MapSteps, ALostConnectionInTheMiddleLocksNothing) {
    ComeHomeAndLearn(19);
    ASSERT_TRUE(Says("find you a team"));
    Play("offline");
    TapAnywhere();
    Wait(8);
    // Whether the guide still speaks without a connection is left open; if it does, a tap must be
    // able to end it.
    if (Says() != "") TapAnywhere();
    CloseAll();
    ExpectNothingLeft();
}

TEST_F(MapSteps, ASaveFromTheServerReplacesThePlayerInTheMiddle) {
    ComeHomeAndLearn(8);
    ASSERT_TRUE(Says("languages"));
    // Puts the player's current state on the server, so that there is a row to change below.
    Service<IPlayerManager>()->ForceSave();
    Wait(1);
    auto& server = static_cast<LocalTransport&>(*Service<ITransport>()).Server();
    server.Do(base::Clock::Now(),
              [](auto& call) { call.db.Run("UPDATE saves SET max_level = max_level + 1, data = data || ' '"); });
    Service<IPlayerManager>()->ForceSave();
    ASSERT_TRUE(WaitUntil([&] { return Service<IAccountManager>()->RemoteProgressSelected(); }, 5));
    // Showing the map again takes over the selected progress, after which the flag is down. The
    // level on the server is then set back by the same one.
    Screens().ShowScreen(ScreenType::EpisodeScreen);
    ASSERT_TRUE(Arrive());
    EXPECT_FALSE(Service<IAccountManager>()->RemoteProgressSelected());
    server.Do(base::Clock::Now(), [](auto& call) { call.db.Run("UPDATE saves SET max_level = max_level - 1"); });
    ASSERT_TRUE(Says("languages")) << "it is shown again on the new screen";
    TapAnywhere();
    ExpectNothingLeft();
}

TEST_F(MapSteps, APayerIsShownHisOwnBasket) {
    // Starts without lessons, so the purchase total can be set and saved first. Only after the
    // restart do the tutorials run, and they meet a player who has already paid.
    StartFrom(26);
    Service<IPlayerManager>()->Player()->PlayerDO().TotalIAPUSD = 5;
    Service<IPlayerManager>()->ForceSave();
    Play("wait 1; tutorial on; restart; wait 1");
    ASSERT_TRUE(Says("A basket"));
    EXPECT_FALSE(Service<PromotionManager>()->FindActive("promo_baskets_nonpayer"));
    TapAnywhere();
    EXPECT_TRUE(Opens(ModalsType::Basket));
}

TEST_F(MapSteps, WhereNothingStandsToPointAtTheStepEndsAndIsNotTriedAgain) {
    support::ExpectError("Couldn't find tutorial element of type: hud_menu");
    support::ExpectError("the tutorial MenuIntro");
    ComeHomeAndLearn(8);
    const auto menus = [] { return TutorialElementsHighlighter::GetElementsOfType("hud_menu"); };
    // The menu has to exist before it can be renamed. Once its type is "gone", the step looks for
    // hud_menu and finds none, which logs the two errors announced above.
    ASSERT_TRUE(WaitUntil([&] { return !menus().empty(); }, 20));
    for (auto* menu : menus()) menu->SetElementType("gone");
    // Counts as learned although it failed; otherwise it would be tried again at each start.
    ASSERT_TRUE(WaitUntil([&] { return HasLearned("MenuIntro"); }, 20));
    ExpectNothingLeft();
}

TEST_F(MapSteps, ALockedCityOnTheGlobeLeadsHomeWhereItIsExplained) {
    ComeHomeAndLearn(20);
    Play("push Bar/Journal; push Ways/Globe; wait 4");
    Play("push mountains/Pin; wait 3; push mountains/Pin");
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Safe/Exit"); }, 20));
    // Where the pin has led, the guide must stay silent for three seconds; the explanation comes
    // only after leaving through the exit.
    EXPECT_FALSE(Says("isn't open yet", 3));
    Play("push Safe/Exit");
    ASSERT_TRUE(Says("isn't open yet"));
    TapAnywhere();
    ExpectNothingLeft();
}

TEST_F(MapSteps, AHandPointsAtTheVipOfferUntilItIsClosed) {
    ComeHomeAndLearn(56);
    ASSERT_TRUE(FlowEnds());
    Service<PromotionManager>()->ShowPromotionModal("vip_intro");
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Front/Hand"); }, 10));
    Play("back");
    ExpectNothingLeft();
    // Remembered as a visit and not as a completed step, so HasLearned isn't the question here.
    EXPECT_TRUE(Service<IPlayerManager>()->Player()->IsVisited("VIP_Intro"));
}

TEST_F(MapSteps, TheCardsIntroduceThemselvesInTheFlowAtHome) {
    ComeHomeAndLearn(20);
    Play("popups on; level 20; board; done; play 1; push Go/Next");
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::CollectionIntroModal); }, 20));
    // Learned as soon as the window is open, without a tap.
    EXPECT_TRUE(HasLearned("CollectionIntro"));
}

TEST_F(MapSteps, AfterALevelThatWasWonBeforeAHandShowsTheWayOn) {
    ComeHomeAndLearn(30);
    Play("level 27; board; done; play 1");
    // Level 27 is replayed while 30 comes next. The words get 40 seconds instead of 20, as the
    // level has to be finished first.
    ASSERT_TRUE(Says("Won once more", 40));
    Play("push Go/Next");
    ASSERT_TRUE(FlowEnds());
    ExpectNothingLeft();
}

}  // namespace Zelk
