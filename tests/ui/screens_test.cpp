/*
 * Switches between screens on a simulated stage and checks what is shown, which views are kept and
 * whether the curtain opens again. Events of the screens service and calls to the test controllers
 * go into one shared list, so their common order can be compared. Much of the rest breaks a switch
 * on purpose, through commands, assets, views, controllers or the player update, and then checks
 * with ExpectBack that the game can go on from a valid screen.
 */
#include "Stage.h"
#include "config/tables/System.h"
#include "core/device/IRestartable.h"
#include "support/ExpectedErrors.h"
#include "ui/screens/PreloadCommands.h"
#include "ui/views/ViewsResources.h"

using namespace Zelk;
using base::ToText;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// What the screens of these tests do, in order.
std::vector<std::string> told;

struct TestScreen : ScreensController {
    void OnScreenCreated() override { told.push_back("created"); }
    void OnTransitionStarted() override { told.push_back("left"); }
    void OnTransitionCompleted() override { told.push_back("arrived"); }
    bool IsInSameGroup(ScreenType type) const override { return HasAny(ScreenType::Levels, type); }
};
// Fails while it is being made, after the switch has begun, so the old screen has to be brought
// back.
struct BrokenScreen : ScreensController {
    void OnScreenCreated() override { throw base::BadCall("no"); }
};
SCREEN(LevelScreen, TestScreen);
SCREEN(MayorLevelScreen, TestScreen);
SCREEN(HelpingHands, BrokenScreen);

struct FailingCommand : CommandBase {
    int runs = 0;
    void CommandExecutionStart(IContext&) override { runs++, SetStatus(CommandStatus::Failure, "no luck"); }
};

// Fails a frame after it was asked, not in the call itself. A failure cancels the switch if the
// resources are required, and is passed over if they are not.
struct Resources : base::Service, ISpecializedResourceManager {
    bool required = true, fails = false;
    base::Async<> TryReload(std::string, ScreenType) override {
        co_await base::NextFrame();
        if (fails) throw base::Unavailable("no network");
    }
    bool IsRequired() const override { return required; }
};

struct Restarts : base::Service, IRestartable {
    int count = 0;
    void Restart() override { count++; }
};

}  // namespace

class Screens : public Stage {
protected:
    // The list mixes these events with the entries of TestScreen, so a test sees both in the order
    // they happen.
    void SetUp() override {
        told.clear();
        Stage::SetUp();
        // The type given here is the screen being left, not the one asked for: a switch from the
        // city to a level tells "start WorldCityScreen".
        screens->OnScreenChangingStarted.Add([](ScreenType type, auto*) { told.push_back("start " + ToText(type)); });
        screens->OnScreenTransitionComplete.Add([](ScreenType type) { told.push_back("complete " + ToText(type)); });
        screens->ScreenCreated.Add([](ScreenType type, auto*) { told.push_back("shown " + ToText(type)); });
        screens->OnScreenChanged.Add([](ScreenType type, auto*) { told.push_back("changed " + ToText(type)); });
        screens->OnFailedScreenTransition.Add([](ScreenType type) { told.push_back("failed " + ToText(type)); });
    }
    // The old screen is there, the curtain is gone, and one can go on.
    void ExpectBack(ScreenType type) {
        EXPECT_FALSE(screens->IsTransitionInProgress());
        EXPECT_FALSE(IsCurtainUp());
        EXPECT_EQ(screens->ShownScreen(), type);
        // A fatal check leaves just this helper, not the test that called it; it keeps the lines
        // below from using a null controller.
        ASSERT_TRUE(screens->ShownController());
        EXPECT_EQ(screens->ShownController()->Type(), type);
        EXPECT_TRUE(screens->ShownController()->GetView()->IsVisible());
        // The proof that switching still works. It also means that a test goes on from
        // EpisodeScreen after this call, not from the given type.
        Go(ScreenType::EpisodeScreen);
        EXPECT_EQ(screens->ShownController()->Type(), ScreenType::EpisodeScreen);
    }
};

TEST_F(Screens, OneSwitchTellsItsStory) {
    Go(ScreenType::WorldCityScreen);
    told.clear();
    std::string own;
    screens->ShowScreen(ScreenType::LevelScreen, [&](ScreenType type) {
        own = ToText(type);
        EXPECT_EQ(screens->ShownController()->Type(), type);
    });
    Play(0.1);
    EXPECT_TRUE(IsCurtainUp());
    // The old view stays active while the curtain comes down.
    EXPECT_TRUE(View("Screens/CityScreen")->Active());
    engine::Application::BackPressed();  // would ask for another screen, and cost this one its handler
    Arrive();
    // The controller is created before the service reports the screen, and "changed" closes the
    // story. No "left" appears, as the city screen is not a TestScreen.
    EXPECT_THAT(told, ElementsAre("start WorldCityScreen", "created", "complete LevelScreen", "shown LevelScreen",
                                  "arrived", "changed LevelScreen"));
    EXPECT_EQ(own, "LevelScreen");
    EXPECT_FALSE(IsCurtainUp());
    EXPECT_TRUE(View("Screens/LevelCanvas")->Active());
    EXPECT_FALSE(View("Screens/CityScreen"));  // not one of those that are kept
    EXPECT_EQ(screens->GetVisitsCountPerSession(ScreenType::LevelScreen), 1);
    EXPECT_FLOAT_EQ(screens->TransitionProgress(), 1);

    Go(ScreenType::EpisodeScreen);
    EXPECT_EQ(screens->LeftScreen(), ScreenType::LevelScreen);
    ASSERT_TRUE(View("Screens/LevelCanvas"));  // one that is
    EXPECT_FALSE(View("Screens/LevelCanvas")->Active());
    EXPECT_THAT(errors, ElementsAre());
}

TEST_F(Screens, ThoseThatShareAViewNeverBlankIt) {
    Go(ScreenType::LevelScreen);
    auto* view = View("Screens/LevelCanvas");
    Go(ScreenType::MayorLevelScreen);
    // The same object, not a new one of the same name: the view passes from one screen to the
    // other without being made again.
    EXPECT_EQ(View("Screens/LevelCanvas"), view);
    EXPECT_TRUE(view->Active());
    engine::Application::LowMemory();  // frees the one that was left, not its view
    EXPECT_TRUE(view->Active());
    Go(ScreenType::SideMapScreen);
    Go(ScreenType::MayorScreen);
    EXPECT_TRUE(View("Screens/SideMapScreen")->Active());
    engine::Application::LowMemory();
    EXPECT_TRUE(View("Screens/SideMapScreen")->Active());
    // By now no shown screen uses this view, so low memory may take it.
    EXPECT_FALSE(View("Screens/LevelCanvas"));
}

TEST_F(Screens, AnyFailureOpensTheCurtainAgain) {
    support::ExpectError("Composite command status: Composite command status: no luck");
    support::ExpectError("the screen PassportScreen: its commands fail");
    support::ExpectError("the screen HelpingHands: no");
    support::ExpectError("the assets of PassportScreen: no network");
    support::ExpectError("ShowScreenRoutine: Resources failure handled, canceling");
    support::ExpectError("the screen PassportScreen: its assets cannot be had");
    auto resources = std::make_shared<Resources>();
    // The service gets a plain pointer, so the shared pointer above has to stay alive for as long
    // as switches are made.
    screens->AddResourceManager(resources.get());
    Go(ScreenType::WorldCityScreen);

    auto command = std::make_shared<FailingCommand>();
    told.clear();
    screens->ShowScreen(ScreenType::PassportScreen, command);
    Arrive();
    EXPECT_THAT(told, ElementsAre("start WorldCityScreen", "changed WorldCityScreen", "failed PassportScreen"));
    // A failing command is run once and not tried again within the switch.
    EXPECT_EQ(command->runs, 1);
    ExpectBack(ScreenType::WorldCityScreen);

    Go(ScreenType::HelpingHands);  // throws when it is made
    // EpisodeScreen, because the ExpectBack before this had already moved on there.
    ExpectBack(ScreenType::EpisodeScreen);

    Go(ScreenType::WorldCityScreen);
    resources->fails = true;
    Go(ScreenType::PassportScreen);
    // Mended before ExpectBack, whose own switch to EpisodeScreen would ask for the assets as
    // well.
    resources->fails = false;
    ExpectBack(ScreenType::WorldCityScreen);

    resources->fails = true;
    // The same failure, but now the switch goes through and PassportScreen is shown.
    resources->required = false;
    Go(ScreenType::PassportScreen);
    EXPECT_EQ(screens->ShownController()->Type(), ScreenType::PassportScreen);
}

TEST_F(Screens, CommandsThatFailTwiceRestartTheGame) {
    support::ExpectError("Composite command status: Composite command status: no luck");
    support::ExpectError("the screen PassportScreen: its commands fail");
    Go(ScreenType::WorldCityScreen);
    auto restarts = std::make_shared<Restarts>();
    context.AddServiceToRegister<IRestartable>(restarts);
    context.RegisterContext();
    // Repeated so that the screens can find the restart service that was registered just now.
    screens->InitializeByContext(context);
    screens->ShowScreen(ScreenType::PassportScreen, std::make_shared<FailingCommand>());
    Play(2);
    EXPECT_EQ(restarts->count, 1);
    // After a request for a restart the curtain stays closed, since the restart should take over.
    // The one in this test merely counts, so in the end the old screen has to come back.
    EXPECT_TRUE(IsCurtainUp());
    Arrive();  // it never came
    ExpectBack(ScreenType::WorldCityScreen);

    // The restart is kept for the next switch, which then restarts instead of showing its screen:
    // the count rises to 2 and EpisodeScreen stays.
    screens->RequestRestart();
    Go(ScreenType::PassportScreen);
    EXPECT_EQ(restarts->count, 2);
    EXPECT_EQ(screens->ShownController()->Type(), ScreenType::EpisodeScreen);
}

TEST_F(Screens, ARestartLetsAllGoAtAnyMoment) {
    // Restarts in steps of 3 frames, from 0 to 69, or up to 1.15 seconds, so that it strikes at
    // many different points of the switch.
    for (int frames = 0; frames < 70; frames += 3) {
        Go(ScreenType::EpisodeScreen);
        screens->ShowScreen(ScreenType::LevelScreen);
        Play(frames / 60.0);
        screens->Restart();
        EXPECT_FALSE(screens->IsScreenCached(ScreenType::EpisodeScreen));
        // Both views have to be gone as soon as Restart returns; only the curtain is given time to
        // open.
        EXPECT_FALSE(View("Screens/EpisodeScreen") || View("Screens/LevelCanvas"));
        Play(0.6);
        EXPECT_FALSE(IsCurtainUp()) << frames;
    }
}

TEST_F(Screens, AFailedOneGivesTheSharedViewBack) {
    support::ExpectError("the screen HelpingHands: no");
    Go(ScreenType::LevelScreen);
    // The view was already handed over when the new screen threw. It must go back to LevelScreen
    // and be visible, which ExpectBack checks.
    Go(ScreenType::HelpingHands);  // the same view, and it throws
    ExpectBack(ScreenType::LevelScreen);
}

TEST_F(Screens, ASharedViewHasTheServicesOfTheScreenThatShowsIt) {
    // The third step returns to a screen that was shown before: it has to take the view over
    // again, not rely on having had it once.
    for (auto type : {ScreenType::SideMapScreen, ScreenType::MayorScreen, ScreenType::SideMapScreen}) {
        Go(type);
        EXPECT_TRUE(screens->ShownController()->OwnsView());
    }
}

TEST_F(Screens, APlayerWhoCannotBeUpdatedFailsTheSwitchAtOnce) {
    support::ExpectError("Failed to prepare the screen PassportScreen, attempt");
    support::ExpectError("the screen PassportScreen: its commands fail");
    struct Account : base::Service, IPlayerUpdater {
        base::Async<> TryUpdatePlayer() override {
            // No coroutine itself, so the exception leaves the call directly and not through the
            // result. Otherwise a coroutine that ends at once is returned.
            return isBroken ? throw base::BadData("half a player") : []() -> base::Async<> { co_return; }();
        }
        base::Async<bool> HasNewerPlayer() override { co_return false; }
        bool isBroken = false;
    };
    const auto account = std::make_shared<Account>();
    context.AddServiceToRegister<IPlayerUpdater>(account);
    context.RegisterContext();
    Go(ScreenType::WorldCityScreen);
    account->isBroken = true;
    screens->ShowScreen(ScreenType::PassportScreen);
    Play(2);
    // Mended first, because ExpectBack makes another switch that needs the player.
    account->isBroken = false;
    EXPECT_THAT(errors, Contains(HasSubstr("half a player")));
    ExpectBack(ScreenType::WorldCityScreen);
}

TEST_F(Screens, WhatComesAndGoesKnowsHowFarItIs) {
    auto& tips = *View("Curtains/Safe/Tips")->GetComponent<AnimatorShowable>();
    // The comma lets the time pass first and reads the state afterwards.
    const auto after = [&](double seconds) { return Play(seconds), ToText(tips.GetVisibility()); };
    tips.Show();
    EXPECT_EQ(after(0.1), "TurningVisible");
    EXPECT_EQ(after(0.5), "Visible");
    tips.Hide();
    EXPECT_EQ(after(0.05), "TurningHidden");
    EXPECT_EQ(after(0.5), "Hidden");
    // Shown without a transition: it is visible though no time has passed.
    tips.Show(true);
    EXPECT_EQ(after(0), "Visible");
    EXPECT_THAT(errors, ElementsAre());
}

TEST_F(Screens, TheFallbackComesOnce) {
    support::ExpectError("Composite command status: Composite command status: no luck");
    support::ExpectError("the screen PassportScreen: its commands fail");
    support::ExpectError("the screen HelpingHands: no");
    Go(ScreenType::WorldCityScreen);
    // The last argument is the screen to show if the switch fails.
    screens->ShowScreen(ScreenType::PassportScreen, std::make_shared<FailingCommand>(), ScreenType::EpisodeScreen);
    Arrive();
    EXPECT_EQ(screens->ShownController()->Type(), ScreenType::EpisodeScreen);
    // Here the fallback fails too. There is no second fallback: the screen that was shown before,
    // EpisodeScreen, comes back.
    screens->ShowScreen(ScreenType::PassportScreen, std::make_shared<FailingCommand>(), ScreenType::HelpingHands);
    Arrive();
    ExpectBack(ScreenType::EpisodeScreen);
}

TEST_F(Screens, EveryNameOpens) {
    base::OrderedSet<std::string> names;
    for (auto type : base::ValuesOf<ScreenType>()) {
        // None is sorted out before the lookup of a name, and types without a view are left out as
        // well.
        const bool hasView = type != ScreenType::None && !ViewsResources::GetPrefabName(type).IsEmpty();
        if (!hasView || type == ScreenType::HelpingHands) continue;  // that one is broken here
        Go(type);
        ASSERT_EQ(screens->ShownController()->Type(), type);
        names.insert(screens->ShownController()->GetView()->Name());
    }
    // Counts different views, so that a loop that skipped nearly everything would not pass.
    EXPECT_GE(names.size(), 11u);
    EXPECT_THAT(errors, ElementsAre());
}

TEST_F(Screens, OneAtATime) {
    // A counter that hides the list of the same name in this test.
    int told = 0;
    screens->ShowScreen(ScreenType::WorldCityScreen, [&](ScreenType) { told++; });
    Play(0.05);
    // Refused, since a switch is running: the target stays WorldCityScreen. The request still has
    // an effect, as it drops the handler of the first one, and neither is ever called.
    screens->ShowScreen(ScreenType::PassportScreen, [&](ScreenType) { told++; });
    EXPECT_EQ(screens->TargetScreen(), ScreenType::WorldCityScreen);
    Arrive();
    EXPECT_EQ(screens->ShownController()->Type(), ScreenType::WorldCityScreen);
    EXPECT_EQ(told, 0);  // whoever was waiting waits no more
}

TEST_F(Screens, BackAndReload) {
    EXPECT_FALSE(screens->ShowPreviousScreen());
    Go(ScreenType::WorldCityScreen);
    Go(ScreenType::LevelScreen);
    bool other = false;
    // The previous screen is WorldCityScreen, which is not in the list, so the callback runs
    // instead of a switch.
    screens->ShowPreviousIfAnyOf([&] { other = true; }, {ScreenType::EpisodeScreen});
    EXPECT_TRUE(other);
    // Now it is in the list, so the switch is made and the null callback is not needed.
    screens->ShowPreviousIfAnyOf(nullptr, {ScreenType::EpisodeScreen, ScreenType::WorldCityScreen});
    Arrive();
    EXPECT_EQ(screens->ShownController()->Type(), ScreenType::WorldCityScreen);
    auto* view = View("Screens/CityScreen");
    screens->ReloadScreen({});
    Arrive();
    // A reload of the shown screen keeps its view; a new one would have another address.
    EXPECT_EQ(View("Screens/CityScreen"), view);
    EXPECT_TRUE(view->Active());
}

TEST_F(Screens, TheLoadingScreenFadesByItself) {
    Go(ScreenType::LoadingScreen);
    EXPECT_EQ(screens->GetTrackingPreviousScreenType(), "LoadingScreen");
    screens->ShowScreen(ScreenType::EpisodeScreen);
    // Half a second in, the loading view is fading over the new screen and takes the place of the
    // curtain. After the arrival it is removed.
    Play(0.55);
    EXPECT_FALSE(IsCurtainUp());
    auto* loading = View("Screens/LoadingScreen");
    ASSERT_TRUE(loading);
    EXPECT_EQ(loading->SiblingIndex(), 1);  // in front
    EXPECT_LT(loading->GetComponent<engine::CanvasGroup>()->alpha, 1);
    Arrive();
    EXPECT_FALSE(View("Screens/LoadingScreen"));
}

class BrokenViews : public Stage {
protected:
    // Three broken assets of two kinds: two that cannot be parsed, and a Store that is valid JSON
    // but holds nothing except a rect.
    void SetUp() override {
        Open({{"screens/PassportScreen", "{ not json"},
              {"modals/MenuModal", "{ not json"},
              {"modals/StoreModal", R"({"rect": {"anchors": "stretch"}})"}});
    }
};

TEST_F(BrokenViews, FailTheirSwitchAndLeaveTouchAlive) {
    support::ExpectError("Can't find view for");
    support::ExpectError("ctrl:ScreensController");
    support::ExpectError("the screen PassportScreen: it has no view");
    support::ExpectError("the modal Menu cannot open");
    support::ExpectError("the modal Store cannot open");
    Go(ScreenType::WorldCityScreen);
    Go(ScreenType::PassportScreen);
    EXPECT_FALSE(IsCurtainUp());
    EXPECT_EQ(screens->ShownController()->Type(), ScreenType::WorldCityScreen);
    EXPECT_THAT(errors, Contains(HasSubstr("Can't find view for type:")));

    for (auto type : {ModalsType::Menu, ModalsType::Store}) {
        modals->CreateModalView(type).ShowModal();
        Play(0.2);
        // The locker must be released after a failed opening, or it would go on catching touches.
        EXPECT_FALSE(View("Modals/Locker")->Active());
        EXPECT_FALSE(modals->IsShowingAModal(true));
    }
    // A delayed modal with a sound view still gets its turn, so the failures have not blocked the
    // queue.
    modals->CreateModalView(ModalsType::LevelSuccess).ShowModal(ShowMode::Delayed);
    Play(0.2);
    EXPECT_TRUE(modals->IsShowingModal(ModalsType::LevelSuccess, false));
}

TEST_F(BrokenViews, FailTheirPreload) {
    for (const auto& [name, status] : {std::pair("screens/EpisodeScreen", CommandStatus::Success),
                                       {"screens/PassportScreen", CommandStatus::Failure},
                                       {"screens/None", CommandStatus::Failure}}) {
        const auto preload = std::make_shared<PreloadPrefabCommand>(name);
        // The command is executed again every 0.02 seconds until it reports an end, so it has to
        // bear repeated calls while it loads.
        for (; !preload->IsFinished(); Play(0.02)) preload->Execute(context);
        EXPECT_EQ(preload->CurrentStatus(), status) << name;
    }
}

TEST_F(Screens, WhoeverWaitsSeesHowFarItIs) {
    config->SetRows<ScreenConfig>(
        {{"PassportScreen",
          std::make_shared<ScreenConfig>(ScreenConfig{.Uid = "PassportScreen", .Transition = "hintstransition"})},
         {"EpisodeScreen",
          std::make_shared<ScreenConfig>(
              ScreenConfig{.Uid = "EpisodeScreen", .Transition = "DefaultTransition", .TransitionPrefab = "Nonsense"})},
         {"LevelScreen",
          std::make_shared<ScreenConfig>(ScreenConfig{.Uid = "LevelScreen",
                                                      .Transition = "DefaultTransition",
                                                      .TransitionPrefab = "Meadow,Transition_Generic"})}});
    // The new rows are announced before the first switch, so that the screens work with these
    // transitions.
    config->TriggerOnConfigUpdated();
    Go(ScreenType::WorldCityScreen);
    base::Promise<> promise;
    // The switch waits for this future, which keeps the curtain closed for as long as the test
    // likes. The lambda holds a copy of the promise, and resolving the original still releases it.
    screens->AddPreparation([promise] { return promise.Future(); });
    auto* bar = View("Curtains/Safe/ProgressBar");
    screens->ShowScreen(ScreenType::LevelScreen);
    Play(0.4);
    // The bar does not come at once: it is still hidden after 0.4 seconds and there after 2.4.
    EXPECT_FALSE(bar->Active());
    Play(2);
    EXPECT_TRUE(bar->Active());
    EXPECT_TRUE(View("Curtains/Safe/Tips")->GetComponent<AnimatorShowable>()->IsHidden());  // there are none
    float early = bar->GetComponent<ProgressBar>()->Progress();
    EXPECT_GT(early, 0);
    promise.Resolve();
    Play(0.5);
    // Progress must rise once the preparation is done, not merely have been above 0.
    EXPECT_GT(bar->GetComponent<ProgressBar>()->Progress(), early);
    Arrive();
    EXPECT_FALSE(bar->Active());
    EXPECT_EQ(screens->ShownController()->Type(), ScreenType::LevelScreen);
    Go(ScreenType::EpisodeScreen);  // its curtain does not exist: the plain one does
    EXPECT_EQ(screens->ShownController()->Type(), ScreenType::EpisodeScreen);
}
