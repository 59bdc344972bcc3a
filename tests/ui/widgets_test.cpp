#include "WidgetStage.h"
#include "core/device/Connectivity.h"
#include "support/ExpectedErrors.h"
#include "ui/components/PropertySwapper.h"
#include "ui/effects/DoFlyAnimator.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/widgets/amounts/CurrencyVariants.h"
#include "ui/widgets/amounts/UICurrencyInsufficientComponentWithGoal.h"
#include "ui/widgets/amounts/UIPriceComponent.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/clocks/UITimerComponent.h"
#include "ui/widgets/lists/SimpleGOPool.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/progress/ProgressItems.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

using namespace Zelk;
using engine::SceneObject;

namespace {

using WidgetsTest = WidgetStage;

TEST_F(WidgetsTest, CountersCountToWhereTheyBelong) {
    auto& coins = Add<UICurrencyBaseComponent>("Counter");
    const auto shown = [&] { return TextOf(coins, "Number"); };
    coins.SetValue(1234567);
    EXPECT_EQ(shown(), "1 234 567");

    coins.SetValue(0);
    coins.CountTo(1000);
    Play(0.25);
    EXPECT_THAT(std::stoi(shown()), testing::AllOf(testing::Gt(200), testing::Lt(950)));
    coins.CountTo(2000);  // from where it is
    EXPECT_EQ(coins.Value(), 2000);
    Play(0.6);
    EXPECT_EQ(shown(), "2 000");

    coins.SetValue(10);
    coins.CountTo(8);  // two steps take a quarter of the time of eight
    Play(0.15);
    EXPECT_EQ(shown(), "8");

    coins.CountTo(500);
    Play(0.1);
    coins.Owner().SetActive(false);
    EXPECT_EQ(shown(), "500");
    coins.CountTo(600);
    EXPECT_EQ(shown(), "600");
}

TEST_F(WidgetsTest, PricesKnowWhatThePlayerCannotPay) {
    auto& price = *Add("PriceButton").Find("Price")->GetComponent<UIPriceComponent>();
    int64_t gems = 20;
    price.SetupPrice({{"regular", 900}, {"premium", 50}});
    price.Init([&](const std::string& uid) { return uid == "premium" ? gems : 3'000'000'000; });
    const auto parts = price.GetComponentsInChildren<UICurrencyInsufficientComponent>();
    ASSERT_EQ(parts.size(), 2);
    EXPECT_FALSE(parts[0]->IsInsufficient());
    EXPECT_TRUE(parts[1]->IsInsufficient());
    EXPECT_TRUE(price.IsInsufficient());
    gems = 50;
    price.Owner().SetActive(false);
    price.Owner().SetActive(true);
    EXPECT_FALSE(parts[1]->IsInsufficient());

    parts[0]->showsBalance = true;
    parts[0]->SetValue(100);
    EXPECT_EQ(TextOf(*parts[0], "Number"), "100/100");
}

TEST_F(WidgetsTest, MultipliedPrizesCountOnceTheyAreSeen) {
    auto& prize = Add<UICurrencyAnimatedComponent>(
        R"({"template": "widgets/PrizeLook", "active": false, "UICurrencyAnimatedComponent": {"_number": "@Number", "_multiplier": 3}})");
    prize.Setup({}, "10");
    Play(3);
    prize.Owner().SetActive(true);
    Play(0.5);
    EXPECT_EQ(TextOf(prize, "Number"), "3");
    Play(1.15);
    EXPECT_EQ(TextOf(prize, "Number"), "7");
    prize.Setup({}, "1 h");
    Play(3);
    EXPECT_EQ(TextOf(prize, "Number"), "1 h");
}

TEST_F(WidgetsTest, AmountsWithMoreToThem) {
    support::ExpectError("Couldn't find icons for currency: shells");
    const std::string look = R"({"template": "widgets/PrizeLook", "Button": {}, "Animator": {"enabled": false}, )";
    auto& named = Add<UICurrencyBaseComponentWithName>(look + R"("inside": {"Number": {"LocalizedText": {}}},
        "UICurrencyBaseComponentWithName": {"_button": "@", "_textName": "@Number"}})");
    std::string taps;
    named.SetButtonAction([&] { taps += "old"; });
    named.SetButtonAction([&] { taps += "new"; });
    named.SetName("HAT");
    named.GetComponent<engine::Button>()->Click();
    EXPECT_EQ(taps + TextOf(named, "Number"), "newHAT");

    auto& league = Add<UICurrencyComponentLeagueReward>(look + R"("children": [{"name": "Extra", "Label": {}}],
        "UICurrencyComponentLeagueReward": {"_number": "@Number", "_extraNumberText": "@Extra", "_animator": "@", "_animationHolder": "@Icon"}})");
    league.Setup({}, "1 h");
    league.UseCustomLocalization(true);
    league.EnableAnimationWithDelay(1);
    Play(0.9);
    EXPECT_EQ(league.GetComponentInChildren<engine::Label>()->Name() + TextOf(league, "Extra"), "Extra1 h");
    EXPECT_FALSE(league.GetComponent<engine::Animator>()->Enabled());
    Play(0.2);
    EXPECT_TRUE(league.GetComponent<engine::Animator>()->Enabled());

    errors.clear();
    Add<UICurrencyFXedComponent>(R"({"UICurrencyFXedComponent": {}})").Setup("shells", 3);
    EXPECT_THAT(errors, testing::ElementsAre("Couldn't find icons for currency: shells"));
}

TEST_F(WidgetsTest, GoalsCountWhatHasComeOneAfterTheOther) {
    auto& goals = Add<UIPriceComponent>("Goals");
    goals.Init([](const std::string& uid) { return uid == "regular" ? 3'000'000'000 : 4; });
    goals.SetupPreviousBalance([](const std::string&) { return 0; });
    goals.SetupPrice({{"premium", 5}, {"regular", 100}});
    const auto parts = goals.GetComponentsInChildren<UICurrencyInsufficientComponentWithGoal>();
    const auto shown = [&](size_t part) {
        return TextOf(*parts[part], "Line/Number") + TextOf(*parts[part], "Line/Goal") + " " +
               parts[part]->GetComponent<engine::Animator>()->State();
    };
    Play(0.42);
    goals.Refresh();  // does not begin anew
    EXPECT_EQ(shown(0), "0/5 Stop");
    EXPECT_THAT(shown(1), testing::MatchesRegex("5./100 Hit"));
    Play(0.6);  // four steps take half the time of eight or more
    EXPECT_EQ(shown(0), "4/5 Stop");
    EXPECT_EQ(shown(1), "100/100 Completed");
    parts[0]->CheckForInsufficient(9);
    Play(0.05);
    EXPECT_EQ(shown(0), "5/5 CompletedIdle");
}

TEST_F(WidgetsTest, PricesAndPrizesAskThePlayer) {
    auto& price = Add<UIPriceComponent>(
        R"({"UIPriceComponent": {"_uiCurrencyComponent": "widgets/PricePart", "_showOnlyInsufficient": true}})");
    price.SetupPrice({{"regular", 1000}, {"premium", 5}});
    ASSERT_EQ(price.Owner().Children().size(), 1);
    EXPECT_EQ(TextOf(price, "PricePart/Number"), "5");

    auto& prizes = Add<UIRewardComponent>(
        R"({"UIRewardComponent": {"_uiCurrencyComponent": "widgets/Prize", "_plusSign": "widgets/Badge"}})");
    prizes.SetupReward({{"regular", 5}, {"premium", 1}, {"life", 2}, {"bomb", 0}}, {"life", "bomb", "regular"});
    std::string row;
    for (const auto* label : prizes.GetComponentsInChildren<engine::Label>()) row += label->text + " ";
    EXPECT_EQ(row, "x2 1 x5 ");
}

TEST_F(WidgetsTest, ABonusHasTheBarToItself) {
    auto& bar = Add<ProgressBar>("BonusBar");
    bar.SetupProgressBar(10, 100);
    EXPECT_TRUE(bar.SetupProgressBarWithBonusAnimation(11, "+1").IsDone());
    const auto bonus = bar.SetupProgressBarWithBonusAnimation(51, "+40");
    bar.SetupProgressBarWithBonusAnimation(90, "");
    bar.SetupProgressBar(0, 5);
    Play(0.77);
    EXPECT_NEAR(bar.Progress(), 0.31, 0.02);
    EXPECT_FLOAT_EQ(bar.Owner().Find("Room/Bonus")->Rect()->AnchorMax().x, 0.51f);
    bar.Owner().SetActive(false);
    Play(1);
    EXPECT_TRUE(bonus.IsDone());
    EXPECT_EQ(TextOf(bar, "Text"), "51 / 100");

    float told = 0;
    bar.AnimateProgressTo(1, 0.5f, {}, [&](float value) { told = value; });
    EXPECT_EQ(told, 1);
    EXPECT_FLOAT_EQ(bar.Progress(), 0.51f);
}

TEST_F(WidgetsTest, StepsAndStarsAreCounted) {
    auto& steps = Add<UIProgressBarComponent_Items>("Steps");
    for (const auto& [progress, expected] : {std::pair(2, "DDNOOO"), {5, "DDDDD"}}) {
        steps.SetProgress(5, progress);
        std::string row;
        for (const auto* image : steps.Owner().Find("Steps")->GetComponentsInChildren<engine::Image>())
            row += image->Name()[0];
        EXPECT_EQ(row, expected);
    }
    auto& stars = Add<UIQuantityProgressBarComponent>("Stars");
    for (const int count : {5, 3, 0}) {
        stars.SetupProgressQuantity(count);
        EXPECT_EQ(stars.GetComponent<CustomLayoutGroup>()->ActiveLayoutElements().size(), count);
    }
}

TEST_F(WidgetsTest, ClocksSayWhatIsLeftAndThenThatItIsOver) {
    auto& clock = Add<ClockCountdownText>(R"({"Label": {}, "ClockCountdownText": {"_clockText": "@"}})");
    const auto& text = clock.GetComponent<engine::Label>()->text;
    double left = 3599;
    int ends = 0;
    clock.Init([&] { return left; });
    clock.TimerExpired.Add([&] { ends++; });
    EXPECT_EQ(text, "59:59");
    for (const auto& [seconds, shown] :
         {std::pair(90000, "GENERIC_TIME_DH 1 1"), {-7, "FINISHED_LOC"}, {0, "FINISHED_LOC"}}) {
        left = seconds;
        Play(1);
        EXPECT_EQ(text, shown);
    }
    EXPECT_EQ(ends, 2);
    clock.SetFinishedLocUid("");
    clock.SetAsFinished();
    EXPECT_EQ(text, "00:00");
}

TEST_F(WidgetsTest, ThePoolHandsOutWhatCameBack) {
    auto& pool = SimpleGOPool::Instance();
    const auto& prefab = Add("Badge");
    const auto made = [&] { return pool.GetComponentsInChildren<PooledItem>(true).size(); };
    pool.PreWarmPool(prefab, 2);
    auto &first = pool.GetObjectFromPool(prefab), &second = pool.GetObjectFromPool(prefab);
    int released = 0;
    first.GetComponent<PooledItem>()->onReleasedEvent.Add([&] { released++; });
    for (int i = 0; i < 2; i++) {
        SimpleGOPool::ReturnObjectToPool(first);
        EXPECT_EQ(&pool.GetObjectFromPool(prefab), &first);
    }
    EXPECT_EQ(released, 1);
    EXPECT_EQ(made(), 2);
    second.DestroyNow();
    EXPECT_NE(&pool.GetObjectFromPool(prefab), &first);
    EXPECT_EQ(made(), 2);
}

TEST_F(WidgetsTest, SwappedMaterialsComeBack) {
    auto &plain = Add<engine::Image>("Button"), &glowing = Add<engine::Image>("Button");
    const auto own = glowing.material = std::make_shared<engine::Material>("own", "Glow");
    MaterialSwapper swapper;
    swapper._components = {&plain, &glowing};
    swapper._newValue = std::make_shared<engine::Material>("locked", "Grey");
    swapper.SetNewValue();
    swapper.SetNewValue();
    EXPECT_EQ(plain.material, swapper._newValue);
    swapper.SetOriginalValue();
    EXPECT_FALSE(plain.material);
    EXPECT_EQ(glowing.material, own);
}

TEST_F(WidgetsTest, BarsShowSharesAndNumbers) {
    auto& bar = Add<ProgressBar>("ProgressBar");
    const struct {
        std::function<void()> set;
        float share;
        std::string text;
    } cases[] = {
        {[&] { bar.SetupProgressBar(1, 100); }, 0.03f, "1/100"},
        {[&] { bar.SetupProgressBar(0, 100); }, 0, "0/100"},
        {[&] { bar.SetupProgressBar(5, 0); }, 0, "5/0"},
        {[&] { bar.SetupProgressBar(200, 100); }, 1, "200/100"},
        {[&] { bar.SetupProgressBarWithRelative(5, 10, 20); }, 0.5f, "15/20"},
        {[&] { bar.SetupProgressBarWithRelative(0, 20, 20); }, 0, "20/20"},
        {[&] { bar.SetProgressBarInShortForm(1, 100); }, 0.01f, "1"},
    };
    for (const auto& [set, share, text] : cases) {
        set();
        EXPECT_FLOAT_EQ(bar.Progress(), share) << text;
        EXPECT_EQ(TextOf(bar, "Text"), text);
    }
    bar.SetupProgressBarWithAnimation(2, 8, 10, 0.5f);
    Play(0.6);
    EXPECT_FLOAT_EQ(bar.Progress(), 0.8f);
    EXPECT_EQ(TextOf(bar, "Text"), "8/10");
}

TEST_F(WidgetsTest, TimersTickUntilTheyExpire) {
    auto& timer = Add<UITimerComponent>("Timer");
    int ticks = 0, ends = 0;
    timer.Tick.Add([&] { ticks++; });
    timer.TimerExpired.Add([&] { ends++; });
    timer.SetupTime(90);
    EXPECT_EQ(TextOf(timer, "Text"), "01:30");
    timer.SetupTime(3);  // one count, not two
    Play(2.05);
    EXPECT_EQ(ticks, 2);
    EXPECT_EQ(TextOf(timer, "Text"), "00:01");
    Play(3);
    EXPECT_EQ(ends, 1);
    timer.SetupTime(-5);
    EXPECT_EQ(ends, 2);

    timer.SetupTime(2);
    timer.DisableTimerRefreshForDuration(5);  // an end that passes unseen is never told
    Play(8);
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(TextOf(timer, "Text"), "00:02");
}

TEST_F(WidgetsTest, OneBubbleSpeaksAtATime) {
    auto& first = Add<GenericSpeechBubble>("SpeechBubble");
    auto& second = Add<GenericSpeechBubble>("SpeechBubble");
    auto &heart = Add("RoundButton"), &coin = Add("RoundButton");
    first.Say("Hearts", heart);
    first.Say("Coins", coin);
    EXPECT_TRUE(first.IsShown());
    first.Say("Coins", coin);
    EXPECT_FALSE(first.IsShown());
    first.Say("Hearts", heart);
    second.Say("Coins", coin);
    EXPECT_FALSE(first.IsShown());
    Play(4.5);
    EXPECT_FALSE(second.IsShown());
    EXPECT_FALSE(second.Owner().Find("Bubble")->Active());
}

TEST_F(WidgetsTest, WhatFliesArrivesInFull) {
    auto& coins = Add<UICurrencyBaseComponent>("Counter");
    auto& chest = Add("RoundButton");
    auto& flights = DoFlyAnimator::Instance();
    coins.SetValue(50);
    flights.Collect({}, 1003, chest, coins);
    flights.Collect({}, 3, chest, coins);
    Play(0.6);
    EXPECT_EQ(coins.Value(), 50);
    flights.Owner().Find("FlyingIcon")->DestroyNow();  // lost on the way
    Play(2);
    EXPECT_EQ(coins.Value(), 1056);

    // Nothing to fly is no reason to wait for ever, and a counter may go before its coins come.
    int arrived = 0, ended = 0;
    DoFlySettings settings;
    settings.factoryMethod = [] { return nullptr; };
    settings.onTargetReachedCallback = [&](int) { arrived++; };
    settings.onEndCallback = [&] { ended++; };
    const auto burst = flights.Launch(settings);
    flights.Collect({}, 5, chest, coins);
    coins.Owner().DestroyNow();
    Play(2);
    EXPECT_TRUE(burst.IsDone());
    EXPECT_EQ(arrived + ended, 0);
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(WidgetsTest, MessagesTellWhichButtonWasTapped) {
    const auto messages = std::make_shared<GenericModalFactory>();
    context.AddServiceToRegister<GenericModalFactory>(messages);
    context.RegisterContext();

    std::string story;
    const auto note = [&](GenericModalButton button) { story += button == GenericModalButton::Ok ? "ok " : "close "; };
    auto& modal = modals->CreateModalView<GenericModalController>(ModalsType::GenericModal);
    const auto tap = [&](const std::string& button) {
        Play(1);
        View("Modals/GenericModal/Panel/" + button)->GetComponent<engine::Button>()->Click();
        Play(1);
        return modal.IsVisible();
    };
    messages->ShowWithOkButton("Title", "Text");
    EXPECT_FALSE(tap("Content/Ok"));
    messages->ShowWithOkCloseButton("Title", "Text", note, false);
    EXPECT_TRUE(tap("Content/Ok"));
    EXPECT_FALSE(tap("Close"));
    EXPECT_EQ(story, "ok close ");
    // The answer to one message is another one.
    messages->ShowWithOkButton("Sure?", "", [&](auto) { messages->ShowWithOkButton("Really?", ""); });
    EXPECT_TRUE(tap("Content/Ok"));
    EXPECT_EQ(View("Modals/GenericModal/Panel/Ribbon/Title")->GetComponent<engine::Label>()->text, "Really?");
    sounds.played.clear();
    engine::Application::BackPressed();  // OK is the only way out
    Play(1);
    EXPECT_FALSE(modal.IsVisible());
    EXPECT_THAT(sounds.played, testing::ElementsAre("GenericButtonTap"));
    // It leads elsewhere, and the message stays.
    story.clear();
    messages->ShowWithOkButton("A new version!", "", note, false);
    Play(1);
    engine::Application::BackPressed();
    EXPECT_EQ(story, "");
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(WidgetsTest, NoConnectionClosesWithOkAndWithTheBackKey) {
    const auto messages = std::make_shared<GenericModalFactory>();
    context.AddServiceToRegister<GenericModalFactory>(messages);
    context.RegisterContext();
    modals->CreateModalView(ModalsType::LevelSuccess).ShowModal();
    Play(1);
    const auto tapOk = [this] {
        View("Modals/NoConnectionModal/Panel/Content/Ok")->GetComponent<engine::Button>()->Click();
    };
    int answers = 0;
    Connectivity::Reachable = false;
    for (const std::function<void()>& close :
         std::vector<std::function<void()>>{tapOk, engine::Application::BackPressed}) {
        messages->ShowNoConnectionModal([&](auto) { answers++; });
        Play(1);
        EXPECT_EQ(modals->CurrentActiveModal()->Type(), ModalsType::NoConnectionModal);
        close();
        Play(1);
    }
    Connectivity::Reachable = true;
    EXPECT_EQ(answers, 2);
    ASSERT_TRUE(modals->CurrentActiveModal());
    EXPECT_EQ(modals->CurrentActiveModal()->Type(), ModalsType::LevelSuccess);
}

}  // namespace
