#include "Stage.h"
#include "engine/scene/Template.h"
#include "ui/widgets/DoFlyAnimator.h"
#include "ui/widgets/GenericModalFactory.h"
#include "ui/widgets/GenericSpeechBubble.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/UIPriceComponent.h"
#include "ui/widgets/UITimerComponent.h"

using namespace Zelk;
using engine::SceneObject;

namespace {

class WidgetsTest : public Stage {
protected:
    SceneObject& Add(const std::string& name) {
        return engine::Asset<engine::Template>("widgets/" + name)->Instantiate(View("Screens"));
    }
    template <class T>
    T& Add(const std::string& name) {
        return *Add(name).GetComponent<T>();
    }
    static std::string TextOf(const engine::Component& widget, const std::string& path) {
        return widget.Owner().Find(path)->GetComponent<engine::Label>()->text;
    }
};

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
    flights.Owner().Children()[0]->DestroyNow();  // lost on the way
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

struct Texts : base::Service, ILocalizationManager {
    std::string getLocalizedText(const std::string& textId, bool) override { return textId; }
    std::string getLocalizedTextWithArgs(const std::string& textId, const std::vector<base::FormatArgument>&) override {
        return textId;
    }
};

TEST_F(WidgetsTest, MessagesTellWhichButtonWasTapped) {
    const auto messages = std::make_shared<GenericModalFactory>();
    context.AddServiceToRegister<ILocalizationManager>(std::make_shared<Texts>());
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
    EXPECT_FALSE(tap("Content/Ok"));
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
