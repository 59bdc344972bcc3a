/*
 * Launches flying icons, overlay effects, dropped coins, popups and timed texts on the widget
 * stage and checks where things are and what was told after set amounts of simulated time. Flight
 * supplies common settings whose callbacks write to one story: an index on arrival, "r" on release
 * and "end" at the end. The reference to the newest item lets tests look at a position in
 * mid-flight. Expected errors are announced before the code that logs them.
 */
#include "WidgetStage.h"
#include "core/messages/MessageDispatcher.h"
#include "support/ExpectedErrors.h"
#include "ui/effects/AnimationRelays.h"
#include "ui/effects/CurrencyAnimationHelper.h"
#include "ui/effects/FadedTemporaryText.h"
#include "ui/effects/GenericCurrencyDropable.h"
#include "ui/effects/GoalIconFlyAnimator.h"
#include "ui/effects/OverlayEffectRenderer.h"
#include "ui/effects/PathFactory.h"
#include "ui/effects/TransformDrivenPaths.h"
#include "ui/effects/TransformFollower.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/themes/ThemeablePlacement.h"
#include "ui/views/PopupManager.h"

using namespace Zelk;
using engine::SceneObject;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Flights : public WidgetStage {
protected:
    // The route goes up from (100, 100) to (100, 500) and then right to (900, 500), one second for
    // each part. Tests change single fields of the returned copy.
    GoalIconFlySettings Flight() {
        GoalIconFlySettings how;
        how.fromPos = {100, 100};
        how.midPos = {100, 500};
        how.toPos = {900, 500};
        how.startDelay = 0;
        how.flightDurationFirstSegment = how.flightDurationSecondSegment = 1;
        how.motionFirstSegment = engine::Ease::Linear;
        // Each new item replaces the remembered one, so in a burst the position checks concern the
        // latest.
        how.factoryMethod = [this] { return (item = &SceneObject::Create("Item")).Get(); };
        how.onTargetReachedCallback = [this](int index) { story += std::to_string(index); };
        how.releaseMethod = [this](SceneObject&) { story += "r"; };
        how.onEndCallback = [this] { story += "end"; };
        return how;
    }
    // Forty pixels are 0.05 seconds of the second part, which covers 800 in one second, so small
    // differences in timing pass.
    bool IsNear(float x, float y) const { return (item->Position().Xy() - engine::Vec2{x, y}).Length() < 40; }

    base::Ref<SceneObject> item;
    std::string story;
};

TEST_F(Flights, BurstsCountTheirArrivalsAndCanBeStopped) {
    DoFlySettings how = Flight();
    how.stepsCount = 3;
    how.startSoundUid = "Whoosh";
    DoFlyAnimator::Instance().Launch(how);
    Play(1.3);
    // Each item tells its arrival and then its release. For the last one the end comes between the
    // two.
    EXPECT_EQ(std::exchange(story, {}), "0r1r2endr");
    EXPECT_THAT(item->Position(), IsAt(900, 500));
    // The start sound is played once for each of the three items, not once for the burst.
    EXPECT_EQ(sounds.played.size(), 3);

    auto burst = DoFlyAnimator::Instance().Launch(how);
    Play(0.15);
    burst.Stop();
    Play(2);
    // Two items were under way at 0.15 seconds. Stopping releases both without arrivals or an end,
    // and the third does not start.
    EXPECT_EQ(story, "rr");
    EXPECT_FALSE(IsNear(900, 500));
}

TEST_F(Flights, GoalsFlyByTheirMiddleOrTheirWaypoints) {
    GoalIconFlyAnimator::Instance().Launch(Flight());
    Play(0.5);
    // Half a second is half of the first part. At 1.5 seconds the item is half through the second,
    // at (500, 500).
    EXPECT_TRUE(IsNear(100, 300));
    Play(1);
    EXPECT_TRUE(IsNear(500, 500));
    Play(0.6);
    // This animator leaves the end callback alone, unlike the burst above.
    EXPECT_EQ(std::exchange(story, {}), "0r");

    auto how = Flight();
    how.toPos = how.fromPos;
    how.additionalPerTileDelay = 0.25f;
    how.relativeWaypointsPrefab = &Add(R"({"children": [{"position": [300, 0, 0]}]})");
    WaypointFlyAnimator::Instance().Launch(how, 2, middle);
    // Place 2 times 0.25 delays the start by 0.5 seconds, so at 0.45 the item has not moved.
    Play(0.45);
    EXPECT_THAT(item->Position(), IsAt(100, 100));
    Play(0.55);
    // Halfway through the flight it is at the waypoint, whose offset of 300 is turned round: 100 -
    // 300 = -200.
    EXPECT_TRUE(IsNear(-200, 100));  // mirrored
    // Destroying the item in mid-flight must end the flight quietly, with no arrival, release or
    // error.
    item->DestroyNow();

    // With nothing to fly, both launches count as finished at once, even for a place of -1.
    how.factoryMethod = [] { return nullptr; };
    EXPECT_TRUE(GoalIconFlyAnimator::Instance().Launch(how).Succeeded());
    EXPECT_TRUE(WaypointFlyAnimator::Instance().Launch(how, -1, middle).Succeeded());
    Play(1);
    EXPECT_EQ(story, "");
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST(Paths, BendToTheLeftOfTheirWay) {
    // The points lie at a quarter and three quarters of the way, moved aside by 0.1 of its length
    // of 100, and then comes the goal. The start itself is not in the list.
    EXPECT_THAT(PathFactory::GetPathForBoost({0, 0}, {100, 0}, 0.1f, -1),
                ElementsAre(IsAt(25, -10), IsAt(75, -10), IsAt(100, 0)));
    const auto circle = PathFactory::GetCircPath({0, 0}, {100, 0}, 1);
    ASSERT_EQ(circle.size(), 20);
    for (const auto& point : circle) EXPECT_NEAR((point.Xy() - engine::Vec2{50, 0}).Length(), 50, 0.01);
    // The way is the diameter, so the centre is (50, 0) and the radius 50. The tenth of twenty
    // points is at the top, which fits half a circle.
    EXPECT_THAT(circle[9], IsAt(50, 50));
    // A way of no length must give the place itself and not divide by zero.
    EXPECT_THAT(PathFactory::GetCircPath({7, 7}, {7, 7}, 1), testing::Each(IsAt(7, 7)));
}

TEST_F(Flights, TheLatestPathOfAnIdAnswersUntilAnyOfThemGoes) {
    support::ExpectError("TransformDrivenPathHolder was not found for coins");
    using Register = TransformDrivenPathsRegister;
    const std::string view =
        R"({"TransformDrivenPathHolder": {"_transformDrivenPathUid": "coins", "_waypointTransforms": ["@A", "@B"]},
                                 "children": [{"name": "A"}, {"name": "B", "position": [10, 0, 0]}]})";
    auto &first = Add<TransformDrivenPathHolder>(view), &second = Add<TransformDrivenPathHolder>(view);
    // Only the first holder is blocked, but the second was added later and answers for the id.
    first.Init([] { return true; });
    EXPECT_FALSE(Register::IsBlocked("coins"));
    second.Owner().Find("A")->DestroyNow();
    // The destroyed waypoint is left out. The other is 10 to the right of its view in the middle,
    // at 540 + 10.
    EXPECT_THAT(Register::GetPositions("coins"), ElementsAre(IsAt(550, 960)));
    // Adding the first holder again makes it the latest, so now its block counts.
    Register::Add(first);
    EXPECT_TRUE(Register::IsBlocked("coins"));
    // This holder is no longer the latest, yet its end removes the id altogether. The lookup after
    // it finds nothing and logs the one expected error.
    second.Owner().DestroyNow();
    EXPECT_FALSE(Register::GetPathHolder("coins"));
    EXPECT_THAT(errors, ElementsAre("TransformDrivenPathHolder was not found for coins"));
}

TEST_F(Flights, AnAnimatedPathLeadsAnywhereInAnyTime) {
    auto& path = Add<SpineDrivenPathHolder>("FlightPath");
    Play(0.02);
    path.SetPositions({100, 100}, {100, 600});
    path.OnComplete.Add([&] { story += "done"; });
    const auto way = *path.GetFollowingTransform();
    item = way.Transform;
    // The same path is run twice, and the completion handler hears only of the first run.
    for (const char* told : {"done", ""}) {
        way.Start(2);
        Play(0.9);
        // The curve swings out to the left: after 0.9 of 2 seconds the item is 140 beside the
        // start and 280 above it.
        EXPECT_TRUE(IsNear(100 - 140, 100 + 280));
        Play(1.2);
        EXPECT_TRUE(IsNear(100, 600));
        EXPECT_EQ(std::exchange(story, {}), told);
        way.End();
    }
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(Flights, EffectsAreRationedAndCanBeInterrupted) {
    support::ExpectError("SpawnDelayedEffect: forbidden to use such a small delay");
    using enum OverlayEffect;
    const auto messages = std::make_shared<MessageDispatcher>();
    auto& effects = OverlayEffectRenderer::Instance();
    context.AddServiceToRegister<MessageDispatcher>(messages);
    context.AddServiceToRegister<OverlayEffectRenderer>(&effects);
    // The context was registered once in SetUp; the second call takes in the two services just
    // added.
    context.RegisterContext();
    const auto shown = [&] { return std::ranges::count_if(effects.Owner().Children(), &SceneObject::Active); };

    for (const float x : {1.0f, 1.0f, 2.0f}) effects.SpawnEffect(CurrencyHit, {x, 0});
    // Two hits at the same place count as one, and the one at another place is shown as well.
    EXPECT_EQ(shown(), 2);
    effects.SpawnDelayedEffect(0.3f, IncrementNumberText, {}, IncrementNumberTextParams{"vip", 25});
    Play(0.5);
    // The hits are over after half a second, and only the number that began at 0.3 is left.
    EXPECT_EQ(shown(), 1);
    EXPECT_EQ(effects.GetComponentInChildren<engine::Label>()->text, "+25");
    EXPECT_EQ(effects.GetComponentInChildren<engine::Animator>()->State(), "Long");

    effects.SpawnDelayedEffect(0.1f, CurrencyHit, {});
    messages->TriggerEvent(LevelRewardInterruptionEvent{});
    effects.SpawnEffect(CurrencyHit, {});
    Play(0.25);
    // The interruption also reaches what was already waiting: neither the delayed hit nor the one
    // asked for right after the event is on show.
    EXPECT_EQ(shown(), 0);
    effects.SpawnEffect(CurrencyHit, {});
    effects.SpawnDelayedEffect(0.009f, CurrencyHit, {5, 5});
    Play(0.1);
    // By now effects are shown again. The delay of 0.009 is refused with an error, so only the
    // immediate hit appears.
    EXPECT_EQ(shown(), 1);
    EXPECT_THAT(errors, ElementsAre(HasSubstr("such a small delay: 0.009use")));
}

TEST_F(Flights, DroppedCoinsFinishOnceHoweverTheyEnd) {
    for (const std::string end : {"time", "tap", "hidden"}) {
        const base::Ref coin = &Add<GenericCurrencyDropable>("DroppedCoin");
        coin->StartDrop([&](SceneObject*) { story += end; }, 1, false);
        Play(1.5);
        // The coin began in the middle, at 960, and has fallen by more than 45.
        EXPECT_LT(coin->Owner().LocalPosition().y, 960 - 45);
        if (end == "tap") Press(coin->Owner().Position().Xy());
        if (end == "hidden") coin->Owner().SetActive(false);
        // Left alone, the coin needs longer to end by itself. A tap or hiding ends it within a
        // tenth of a second.
        Play(end == "time" ? 1.2 : 0.1);
        EXPECT_FALSE(coin);
        EXPECT_EQ(std::exchange(story, {}), end);
    }
}

TEST_F(Flights, ClipsAndParticlesAreHeard) {
    const std::string view = R"({"AnimationEventCatcher": {}, "PlaySoundOnTrigger": {"_soundId": "Ding"}})";
    auto& relay = Add<AnimationEventCatcher>(view);
    relay.AnimationEventWithParameter.Add(
        [&](auto& text, float, int number) { story = text + std::to_string(number); });
    // Calls the method by its name with its arguments as JSON, as an event in a clip would.
    engine::NamedCall::Run(relay.Owner(), "OnAnimationEventWithParameter",
                           R"({"stringParameter": "t", "intParameter": 3})");
    engine::NamedCall::Run(relay.Owner(), "PlayTriggeredSound");
    EXPECT_EQ(story, "t3");

    auto& sparks = Add<engine::Particles>(
        R"({"Particles": {"motion": "starburst", "plays": false}, "PlaySoundOnParticlesSpawn": {"_soundId": "Pop"}})");
    for (int i = 1; i < 20; i++) sparks.Emit(10 * i), Play(0.2);
    // Nineteen bursts give only three pops, so the sound is not played once for each burst.
    EXPECT_THAT(sounds.played, ElementsAre("Ding", "Pop", "Pop", "Pop"));

    // Its clip would switch it off.
    auto& silent =
        Add<engine::Animator>(R"({"template": "curtains/VideoLoadingIndicator", "DontFireAnimationEvents": {}})");
    silent.SetTrigger("Outro");
    Play(0.5);
    EXPECT_TRUE(silent.IsActive());
}

TEST_F(Flights, SmallHelpersFollowAndWait) {
    auto& turned = Add(
        R"({"rotation": 30, "Animator": {"motion": "pop"}, "DelayedAnimatorEnabled": {"_animator": "@", "_delay": 1}})");
    auto& follower =
        Add<TransformRotationFollower>(R"({"TransformRotationFollower": {}, "Image": {"color": "#ffffff80"},
                                                        "AnimateMaterialAlpha": {"enabled": false}})");
    auto& image = *follower.GetComponent<engine::Image>();
    const auto shared = image.material = std::make_shared<engine::Material>("shared");
    // Enabled only now, so that it finds the image with its shared material already set.
    follower.GetComponent<AnimateMaterialAlpha>()->SetEnabled(true);
    follower.FollowThis(&turned);
    Play(0.9);
    EXPECT_NEAR(follower.Owner().LocalAngles().z, 30, 0.01);
    // The colour's alpha of hex 80 is 128 of 255, about 0.5. It is written to a material of the
    // image's own, and switching off puts the shared one back.
    EXPECT_NEAR(image.material->GetFloat("_Alpha"), 0.5, 0.01);
    follower.Owner().SetActive(false);
    EXPECT_EQ(image.material, shared);
    // At 0.9 seconds the delay of one second still holds the animator back. By 1.5 its clip has
    // brought the scale to 1.
    EXPECT_FALSE(turned.GetComponent<engine::Animator>()->Enabled());
    Play(0.6);
    EXPECT_THAT(turned.LocalScale(), IsAt(1, 1));
}

TEST_F(Flights, GainsFlyInTheOrderOfTheirLayer) {
    const auto& helper = Add<CurrencyAnimationHelper>("Flights");
    // A currency without a place of its own sorts below the known ones.
    EXPECT_LT(helper.GetAnimSortOrder("unknown"), helper.GetAnimSortOrder("regular"));
    EXPECT_LT(helper.GetAnimSortOrder("regular"), helper.GetAnimSortOrder("life"));
}

TEST_F(Flights, APopupKeepsItsPlaceWhileACameraShowsIt) {
    auto& popups = *scene.FindComponent<PopupManager>();
    auto& popup = Add(R"({"rect": {"size": [100, 100], "position": [200, 300]}})");
    popup.SetParent(&popups.GetRootTransform());
    const auto place = [&] { return Play(0.05), engine::Canvas::ScreenRect(*popup.Rect()).Centre(); };
    popups.SetCanvasForPostCard(SceneObject::Create("Eye").AddComponent<engine::Camera>());
    // The position counts from the middle of the screen: 540 + 200 and 960 + 300. Going through a
    // camera and back must not shift it.
    EXPECT_THAT(place(), IsAt(740, 1260));
    popups.ResetCanvasCamera();
    EXPECT_THAT(place(), IsAt(740, 1260));
}

TEST_F(Flights, AModalsContentsEnterEachTimeItOpens) {
    auto& modal = Add<ModalsWithIntroAnimViewPresenter>(R"({"active": false,
        "ModalsWithIntroAnimViewPresenter": {"_animator": "@Contents"},
        "children": [{"name": "Contents", "template": "curtains/Meadow"}]})");
    const auto& animator = *modal.Owner().Find("Contents")->GetComponent<engine::Animator>();
    // The second round shows that hiding leaves the contents ready to play their intro from the
    // start.
    for (int time = 0; time < 2; time++) {
        modal.Show();
        Play(0.05);
        EXPECT_EQ(animator.State(), "Intro");
        Play(3);
        modal.ImmediateHide();
    }
}

TEST_F(Flights, ALateTextIsNotBegunAnew) {
    auto& hint =
        Add<FadedTemporaryText>(R"({"active": false, "Label": {}, "FadedTemporaryText": {"TargetText": "@"}})");
    const float& alpha = hint.GetComponent<engine::Label>()->color.a;
    hint.ShowTextWithDelay();
    Play(2.9);
    EXPECT_EQ(alpha, 0);
    Play(0.5);
    hint.ShowTextWithDelay();
    Play(0.5);
    // The wait began with the first call and ends after about 3 seconds. Had the second call at
    // 3.4 begun it anew, the text would still be invisible at 3.9.
    EXPECT_EQ(alpha, 1);
}

}  // namespace
