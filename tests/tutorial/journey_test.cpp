#include "hud/elements/GenericHudDrivenHudComponent.h"
#include "hud/flow/FlowController.h"
#include "meta/episodes/HomeFixture.h"
#include "services/platform/StandIns.h"
#include "support/game/Ledger.h"
#include "support/game/PlayerHand.h"
#include "tutorial/TutorialPlaybackController.h"

namespace Zelk {

// Somebody who has never played such a game. He does what the tutorial points at; where it is silent he taps the green
// button, and builds when he has a star. Only the levels are won for him. With a number above 0 he is clumsy as well.
class JourneyTest : public HomeFixture, public testing::WithParamInterface<int> {
protected:
    int Won() {
        const auto states = Service<IPlayerManager>()->CurrentLocation()->GetLevelStates();
        return int(std::ranges::count_if(states, [](const auto& state) { return state->Stage > 0; }));
    }
    bool IsFirstSceneBuilt() { return Service<IEpisodeTaskManager>()->IsSceneCompleted("airport"); }

    // Touches anywhere, at any moment.
    void Fumble() {
        for (int touches = dice.Range(0, 4); touches > 0; touches--) {
            const engine::Vec2 screen = engine::Screen::Size();
            Touch(engine::Vec2{float(dice.Range(0, int(screen.x))), float(dice.Range(0, int(screen.y)))});
            Wait(0.1 * dice.Range(0, 10));
        }
        ASSERT_TRUE(Arrive());
    }

    base::Random dice{uint64_t(GetParam())};
    PlayerHand player{app, launcher};
};

TEST_P(JourneyTest, ANewPlayerGetsThroughFifteenLevelsAndTheFirstSceneByWhatTheScreenPointsAt) {
    unasked->stories = true;
    unasked->popups = true;
    unasked->lessons = true;
    StartNew(GetParam() + 1);
    const char* disturbances[] = {"back", "pause; resume", "restart; wait 1", "offline; wait 1; online"};
    int asked = 0, idle = 0, progress = 0;
    while (Won() < 15 || !IsFirstSceneBuilt()) {
        if (player.IsAsked() && ++asked % 3 == 0) {
            Play(disturbances[asked / 3 % 4]);
            ASSERT_TRUE(Arrive());
        }
        if (GetParam() > 0) Fumble();
        player.levelsToWin = 1;
        player.builds = !IsFirstSceneBuilt();
        player.GoOn();
        const int now = Won() + int(Built("airport").size());
        idle = std::exchange(progress, now) == now ? idle + 1 : 0;
        ASSERT_LT(idle, 100) << "stuck after level " << Won() << player.Story();
    }
    EXPECT_GT(player.obeyed, 15);
    EXPECT_GE(asked, 9) << "all disturbances have come but for the Back key";
    ASSERT_TRUE(WaitUntil([&] { return !scene.FindComponent<TutorialOverlay>(); }, 20));
    EXPECT_FALSE(Service<FlowController>()->IsBlockedByTutorial());
}

INSTANTIATE_TEST_SUITE_P(Players, JourneyTest, testing::Range(0, getenv("MOSSGATE_LONG") ? 6 : 1));

// Somebody who plays for a month: levels every day, a look at all that stands beside the scene, now and then at the
// tabs. All is done by taps, and only the levels are won for him.
class WholeJourney : public HomeFixture {
protected:
    void Begin() {
        unasked->stories = unasked->popups = true;
        unasked->foldsIcons = true;
        unasked->lessons = true;
        unasked->startsInLevel = true;
        StandIns::Preset(StandIn::Consent, Outcome::Ask);
        Launch();
        ASSERT_TRUE(Tap("Answers/Accept"));
        ASSERT_TRUE(Arrive());
    }
    void PlayLevels(int count) {
        player.levelsToWin = count;
        ASSERT_TRUE(player.GoHome()) << player.Story();
        player.levelsToWin = 0;
    }
    // And back home, with a round or two where there are some.
    void Visit(const std::string& button) {
        if (!player.Tap(button)) return;
        player.roundsToWin = 2;
        ASSERT_TRUE(player.GoHome()) << button << player.Story();
        player.roundsToWin = 0;
    }
    void VisitIcons(bool buysOffers) {
        for (const std::string& icon : Icons()) {
            if (!player.Find(icon)) Unfold();
            player.thingsToBuy = buysOffers && icon.starts_with("promo_");
            Visit(icon);
        }
        player.thingsToBuy = 0;
        Visit("Episode/Lounge");
    }
    void VisitTabs() {
        for (const char* tab :
             {"Bar/Ranks", "Bar/Team", "Bar/Cards", "Bar/World", "Profile/Body", "Coins/Body", "Menu"})
            Visit(tab);
        for (const char* way : {"Ways/Globe", "Ways/Sights"}) {
            if (player.Tap("Bar/Journal")) Wait(2);
            Visit(way);
        }
    }

    // Coins and a pack for money, a booster for coins.
    void Shop() {
        for (const char* purchase :
             {"Tabs/regular; push coins_2/Buy; push Accept", "Tabs/regular; push pack_day_trip/Buy; push Accept",
              "Tabs/boosts; push shovel/Offers/Small"}) {
            // Its tabs do not answer while it scrolls to what is ready to be taken.
            Play(fmt::format("push Coins/Body; until Tabs/regular; wait 6; push {}; wait 2", purchase));
            ASSERT_TRUE(player.GoHome()) << purchase << player.Story();
        }
    }
    // He runs out of moves and buys more, then loses until he has no lives left, and buys those.
    void Lose() {
        for (const int losses : {1, 5, 0}) {
            player.levelsToLose = losses;
            player.thingsToBuy = losses == 5 ? 0 : 1;
            PlayLevels(1);
        }
        player.thingsToBuy = 0;
    }

    PlayerHand player{app, launcher};
    Ledger ledger;

private:
    void Unfold() {
        if (player.Tap("More/Body")) Wait(1);
    }
    std::vector<std::string> Icons() {
        Unfold();
        std::vector<std::string> icons;
        scene.Visit([&](engine::SceneObject& object) {
            auto* icon = object.IsActive() ? object.GetComponent<GenericHudDrivenHudComponent>() : nullptr;
            if (icon && icon->IsShown() && object.Name() != "More") icons.push_back(object.Name() + "/Body");
        });
        return icons;
    }
};

TEST_F(WholeJourney, LeadsFromTheConsentWindowToTheEndOfTheContent) {
    const bool isWhole = getenv("MOSSGATE_LONG");
    const char* nights[] = {"days 1", "days 0.7; restart; wait 1; days 0.3", "offline; days 1; wait 2; online",
                            "pause; resume; days 1"};
    ASSERT_NO_FATAL_FAILURE(Begin());
    for (int day = 0; day < (isWhole ? 30 : 2) && !HasFailure(); day++) {
        SCOPED_TRACE(fmt::format("day {}", day));
        PlayLevels(!isWhole ? 4 : day < 4 ? 8 : 3);
        // Not on the last one: the store opens at a gift then, and what he buys lies further down than he looks.
        const bool isPayday = day % 7 == 1 && day < 28;
        if (isPayday) Lose();  // before an offer brings endless lives
        VisitIcons(isPayday);
        if (isPayday) Shop();
        if (day % 3 == 2) VisitTabs();
        EXPECT_EQ(ledger.DifferenceToServer(folder / "server/Prod.db"), "");
        Play(nights[day % 4]);
        ASSERT_TRUE(Arrive());
    }
    EXPECT_THAT(errors, testing::IsEmpty());
    EXPECT_THAT(ledger.UnpaidOrders(), testing::IsEmpty());
    for (const char* window : {"LevelOutOfMoves", "MapNoMoreLives", "Store"})
        EXPECT_TRUE(player.seen.contains(window)) << window;
    if (!isWhole) return;
    EXPECT_GE(player.levelsWon, 80);
    EXPECT_EQ(Service<IEpisodeTaskManager>()->GetCompletedScenesCount(), 5);
    for (const char* place : {"EndOfContentInfo", "PopupCityScreen", "SideMapScreen", "MayorScreen", "EarthScreen",
                              "POIScreen", "Passport", "CollectionMainModal", "DailyTrivia", "RoyaleEventMainModal",
                              "TeamCoopEventMainModal", "FoodEventCompetition", "Steal"})
        EXPECT_TRUE(player.seen.contains(place)) << place;
    for (const char* event : {"collection_red", "cookingfair", "discorush", "ruveduoscars", "mayor_paris"})
        EXPECT_TRUE(ledger.paidBy.contains(event)) << event;
}

}  // namespace Zelk
