/*
 * Each page fills its widgets with sample values in OnStart and ties buttons to what shows them in
 * motion. The pages reach their widgets by path through DemoPage, so the paths here and the names
 * in the templates must change together. Balances and prices are made up. WidgetsDemoRow fills the
 * rows of both lists, the one of prizes and the one of ranks.
 */
#include "base/Clock.h"
#include "ui/buttons/BuildButton.h"
#include "ui/buttons/ButtonStates.h"
#include "ui/buttons/TouchAreas.h"
#include "ui/components/ViewUtilities.h"
#include "ui/effects/FadedTemporaryText.h"
#include "ui/effects/GenericCurrencyDropable.h"
#include "ui/effects/GoalIconFlyAnimator.h"
#include "ui/effects/TransformDrivenPaths.h"
#include "ui/effects/TransformFollower.h"
#include "ui/motion/MaskWipe.h"
#include "ui/themes/Palette.h"
#include "ui/widgets/amounts/CurrencyIcon.h"
#include "ui/widgets/amounts/CurrencyVariants.h"
#include "ui/widgets/amounts/DiscountBadge.h"
#include "ui/widgets/amounts/NumberChanges.h"
#include "ui/widgets/amounts/UIPriceComponent.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/choices/Dropdown.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/clocks/UITimerComponent.h"
#include "ui/widgets/lines/UILineRendererAnimator.h"
#include "ui/widgets/lists/LoopScrollAnimaionController.h"
#include "ui/widgets/lists/RankedList.h"
#include "ui/widgets/progress/ProgressItems.h"
#include "ui/widgets/texts/ExpandableTextController.h"
#include "ui/widgets/texts/FlipTextView.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

// Brings the pages to life that "widgets/All" shows. It is also an example of how each widget is used.

namespace Zelk {

using engine::Asset, engine::SceneObject, engine::Template;

// Base of the pages: finds parts below the page and makes up the balances.
class DemoPage : public engine::Component {
public:
    DESCRIBED;

protected:
    SceneObject& Part(const std::string& path) const {
        if (auto* part = Owner().Find(path)) return *part;
        // Names the page and the path, so that a renamed part is found quickly.
        throw base::NotFound(Name() + " has no " + path);
    }
    template <class T>
    T& Part(const std::string& path) const {
        return *base::Ref<T>(Part(path).GetComponent<T>());
    }
    void OnTap(const std::string& path, std::function<void()> action) {
        // The button is looked up at once, so a wrong path fails in OnStart and not at the first
        // tap.
        Part<engine::Button>(path).Clicked.Add(this, std::move(action));
    }
    // Anything but "regular" has 40, so that a price of 60 "premium" cannot be paid.
    static int64_t Balance(const std::string& uid) { return uid == "regular" ? 1250 : 40; }
};
DESCRIBE(DemoPage, BASE(engine::Component));

// A row of a leaderboard.
class WidgetsDemoRow : public LoopScrollListItem {
public:
    DESCRIBED;
    // A player's number, not a place: the highlight stays with the player when rows move.
    static constexpr int you = 24;

    void OnInit(int index, const std::any& model) override {
        LoopScrollListItem::OnInit(index, model);
        // The model must hold an int, or any_cast throws; both lists that use this row put ints
        // in.
        const int player = std::any_cast<int>(model);
        _rank->text = std::to_string(index + 1);
        _name->text = player == you ? "You" : "Traveller " + std::to_string(player);
        // Falls by 7 from player to player: 100000 for player 0, 99832 for player 24, and still
        // 30007 for player 9999.
        _score->SetValue(100000 - 7 * player);
        // The other rows get the plain colour, so that a row filled again for somebody else does
        // not stay highlighted.
        GetComponent<engine::Image>()->color = player == you ? engine::Color(1, 0.94f, 0.6f) : engine::Color();
    }

private:
    base::Ref<engine::Label> _rank, _name;
    base::Ref<UICurrencyBaseComponent> _score;
};
DESCRIBE(WidgetsDemoRow, BASE(LoopScrollListItem), FIELD(_rank), FIELD(_name), FIELD(_score));

class PrizesDemo : public DemoPage {
public:
    DESCRIBED;

protected:
    void OnStart() override {
        Part<UICurrencyBaseComponent>("Coins").SetValue(Balance("regular"));
        Part<UICurrencyBaseComponent>("Gems").SetValue(Balance("premium"));
        Part<ProgressBar>("Progress").SetupProgressBarWithAnimation(0, 13, 20);
        Part<UITimerComponent>("Timer").SetupTime(754);
        Part<UIRewardComponent>("Prizes").SetupReward({{"regular", 250}, {"premium", 5}, {"life", 1}});
        auto& list = Part<LoopScroll>("List");
        // The row of the template itself, not of an instance; all entries of the list share it.
        const base::Ref row = _row->Model().GetComponent<WidgetsDemoRow>();
        // Each model equals its index at first, so player 24 starts at place 24.
        for (int i = 0; i < 10000; i++) list.contentModel.push_back({i, row});
        list.RefreshVisibleLayout();

        // The lambdas copy this pointer, so the component must live as long as the buttons can be
        // tapped.
        auto* rows = &Part<LoopScrollAnimaionController>("List");
        OnTap("Climb", [rows] { rows->AnimatedMoveItemHighlightedWithAutofocus(WidgetsDemoRow::you, 3); });
        OnTap("Remove", [rows] { rows->AnimatedRemoveItem(1); });
        OnTap("Help", [this] { Part<GenericSpeechBubble>("Bubble").Say("Hearts come back one by one", Part("Help")); });
        OnTap("Collect", [this] {
            Collect("regular", "Coins");
            Collect("premium", "Gems");
        });
    }

private:
    void Collect(const std::string& currency, const std::string& counter) {
        // Find's result is used without a check, so the currency must be among those given to
        // SetupReward.
        const auto& prize = *Part<UIRewardComponent>("Prizes").Find(currency);
        DoFlyAnimator::Instance().Collect(CurrencyIcon(currency), prize.Value(), prize.Target(),
                                          Part<UICurrencyBaseComponent>(counter));
    }

    Asset<Template> _row{"widgets/demo/Row"};
};
DESCRIBE(PrizesDemo, BASE(DemoPage));

class AmountsDemo : public DemoPage {
public:
    DESCRIBED;

protected:
    void OnStart() override {
        auto& price = Part<UIPriceComponent>("Buy/Price");
        price.Init(Balance);
        // With 1250 and 40 at hand, the first amount can be paid and the second cannot, which
        // shows both looks.
        price.SetupPrice({{"regular", 900}, {"premium", 60}});
        // The end is fixed when the lambda is made, and each call gives what is left: 3000 seconds
        // at first, 2990 ten seconds later.
        Part<ClockCountdownText>("Clock").Init(
            [end = base::Clock::Time() + 3000] { return end - base::Clock::Time(); });
        OnTap("Again", [this] { Play(); });
        Play();
    }

private:
    void Play() {
        auto& goals = Part<UIPriceComponent>("Goals");
        goals.Init(Balance);
        // Half of today's balance: 625 and 20.
        goals.SetupPreviousBalance([](const std::string& uid) { return Balance(uid) / 2; });
        goals.Highlight({"premium"});
        goals.SetupPrice({{"regular", 900}, {"premium", 60}});

        // Sets the starting point for the next line: from 6 by 10 to 16, of 20. In the other order
        // the bonus would have nothing to start from.
        Part<ProgressBar>("Bonus").SetupProgressBar(6, 20);
        Part<ProgressBar>("Bonus").SetupProgressBarWithBonusAnimation(16, "+10");
        // Goes through 2, 3, 4 and 5 of 5, one for each round.
        Part<UIProgressBarComponent_Items>("Steps").SetProgress(5, 2 + _round % 4);
        // Goes through 3, 2 and 1. The count moves on here, after the line above has read it.
        Part<UIQuantityProgressBarComponent>("Stars").SetupProgressQuantity(3 - _round++ % 3);
        Part<UICurrencyBaseComponent>("Row/Tripled").Setup(CurrencyIcon("regular"), 1500);
        Part<UICurrencyBaseComponent>("Row/Growing").Setup(CurrencyIcon("trophy"), 120);
        Part<UICurrencyBaseComponent>("Row/Signed").Setup(CurrencyIcon("premium"), 5);
        Part<UICurrencyGenerationRateComponent>("Row/Rate").Setup(CurrencyIcon("life"), 1, 30);
    }

    int _round = 0;
};
DESCRIBE(AmountsDemo, BASE(DemoPage));

class ButtonsDemo : public DemoPage {
public:
    DESCRIBED;

protected:
    void OnStart() override {
        // Two seconds of waiting stand in for real work, such as a request.
        OnTap("Plain/Wait", [this] { Part<WaitingButton>("Plain/Wait").WaitFor(engine::Tween::Wait(2).Done()); });
        Part<WaitingButton>("Plain/Waiting").SetWaiting(true);
        OnTap("Plain/Once", [this] {
            ButtonActiveStateSwitcher::SetInteractableAnimated(Part<engine::Button>("Plain/Once"), false);
        });
        OnTap("Plain/Hold", [this] { Say("That was only a tap", "Plain/Hold"); });
        Part<PressedDetector>("Plain/Hold/Detector")
            .Init({this, [this] { Say("Until you let go", "Plain/Hold"); }},
                  {&Part<GenericSpeechBubble>("Bubble"), &GenericSpeechBubble::HideSpeechBubble});

        Part<TaskPlusButton>("Round/Plus").ShowPlus(true);
        Part<TaskPlusButton>("Round/Later").ShowPlus(false);
        auto& volume = Part<SliderWrapper>("Volume");
        volume.SetSliderValue(0.6f);
        volume.OnEndDragEvent.Add(
            this, [this](float value) { Say(fmt::format("{:.0f} %", 100 * value), "Volume/Frame/Room/Knob"); });

        // The looks are chosen first; Prepare then gives all three buttons a cost and the same
        // handlers.
        Part<BuildButton>("Build").ShowHammer(true, true);
        Part<BuildButton>("Photo").ShowCamera(false, true);
        Part<BuildButton>("Batch").ShowBatchHammer(true, BatchBuildMode::Scene);
        Prepare("Build", 1);
        Prepare("Photo", 3);
        Prepare("Batch", 12);
    }

private:
    void Say(const std::string& text, const std::string& about) {
        Part<GenericSpeechBubble>("Bubble").Say(text, Part(about));
    }
    void Prepare(const std::string& name, int cost) {
        auto* button = &Part<BuildButton>(name);
        button->SetStarCost(cost);
        button->SetClickLockState(false);
        // The name is copied, for the parameter is gone by the time of a tap.
        button->NotEnoughStarsClicked.Add(this, [this, name] { Say("Win levels for more stars", name); });
        button->OnHammerClick([button] {
            button->AnimateHammerInteraction();
            // Nothing is really built, so the lock is reset at once.
            button->ResetLock();
        });
    }
};
DESCRIBE(ButtonsDemo, BASE(DemoPage));

class EffectsDemo : public DemoPage {
public:
    DESCRIBED;

protected:
    void OnStart() override {
        GetComponent<PaletteApplier>()->Apply(Asset<PaletteSettings>("palettes/Festival").Get());
        // The empty code at the end shows the fallback of GetSmallCountryFlag.
        for (const char* country : {"fr", "jp", "br", "za", "gb", "se", ""}) {
            // The flag in the page serves as the pattern; its copies go below the same parent and
            // are switched on one by one.
            auto& flag = engine::Clone(Part<engine::Image>("Flags/Flag"), &Part("Flags"));
            flag.sprite = FlagsLoader::GetSmallCountryFlag(country);
            flag.Owner().SetActive(true);
        }
        Part<FadedTemporaryText>("Hint").ShowTextWithDelay();
        OnTap("Flights/Path", [this] { Collect(50, Part("Gift")); });
        OnTap("Flights/Curl", [this] { Curl(); });
        OnTap("Flights/Hop", [this] { Hop(); });
        OnTap("Flights/Drop", [this] { Drop(); });
    }

private:
    UICurrencyBaseComponent& Purse() const { return Part<UICurrencyBaseComponent>("Purse"); }
    void Collect(int amount, const SceneObject& from) {
        DoFlyAnimator::Instance().Collect(CurrencyIcon("regular"), amount, from, Purse());
    }
    SceneObject& NewCoin() {
        auto& coin = Asset<Template>("widgets/FlyingIcon")->Instantiate(&Owner());
        coin.GetComponentInChildren<engine::Image>()->sprite = CurrencyIcon("regular");
        return coin;
    }
    // Ends the flights of Curl and Hop, and counts their coin by hand. Collect hands the purse to
    // DoFlyAnimator instead.
    void Land(SceneObject& coin) {
        coin.Destroy();
        Purse().CountTo(Purse().Value() + 1);
        Purse().Hit();
    }

    base::Async<> Curl() {
        const auto way =
            *GetComponent<CardsRewardAnimation>()->GetCardPath(Part("Gift").Position()).GetFollowingTransform();
        auto& coin = NewCoin();
        auto& follower = coin.AddComponent<TransformFollower>();
        follower._absolute = true;
        // Tied to the path before it starts, so that the coin is there from the beginning.
        follower.FollowThis(way.Transform.Get());
        way.Start(1.2f);
        // As long as the 1.2 given to Start; change both together, or the coin lands too early or
        // too late.
        co_await base::Seconds(1.2);
        way.End();
        Land(coin);
    }

    void Hop() {
        GoalIconFlySettings how;
        how.fromPos = Part("Gift").Position().Xy();
        how.toPos = Purse().Target().Position().Xy();
        // A quarter of the way backwards: from 0 to 400 the middle is -100, so the coin draws back
        // before it flies.
        how.midPos = how.fromPos - (how.toPos - how.fromPos) * 0.25f;
        how.flightDurationFirstSegment = 0.25f;
        how.flightDurationSecondSegment = 0.45f;
        // Slows down towards the turning point, and the next gathers speed out of it.
        how.motionFirstSegment = engine::Ease::OutQuad;
        how.motionSecondSegment = engine::Ease::InCubic;
        // Holds a reference that can be tested instead of a bare `this`, and makes no coin once
        // the page is gone.
        how.factoryMethod = [page = base::Ref(this)] { return page ? &page->NewCoin() : nullptr; };
        how.releaseMethod = [this](SceneObject& coin) { Land(coin); };
        GoalIconFlyAnimator::Instance().Launch(how);
    }

    void Drop() {
        for (const float aside : {-1.0f, -0.3f, 0.6f}) {
            auto& coin = Asset<Template>("widgets/DroppedCoin")->Instantiate(&Owner());
            coin.SetPosition(Part("Gift").Position());
            // Each dropped coin is worth 1; without an icon the flight starts at the page itself.
            const auto fly = [this](SceneObject* icon) { Collect(1, icon ? *icon : Owner()); };
            coin.GetComponent<GenericCurrencyDropable>()->StartDrop({this, fly}, aside, false);
        }
    }
};
DESCRIBE(EffectsDemo, BASE(DemoPage));

class ChoicesDemo : public DemoPage {
public:
    DESCRIBED;

protected:
    void OnStart() override {
        Part<Dropdown>("Country").SetOptions(
            {"Argentina", "Brazil", "Canada", "France", "Germany", "India", "Japan", "Kenya", "Norway"}, 3);

        // Ends at {30, 30}, where "Line" begins, so that the moving line carries on the still one.
        Part<UILineRenderer>("Route").Points =
            UILineRenderer::Smooth({{-380, -40}, {-260, 50}, {-140, -40}, {-30, 30}});
        Part<UILineRenderer>("Line").Points = UILineRenderer::Smooth({{30, 30}, {140, -40}, {260, 50}, {380, -40}});
        Part<UILineRendererAnimator>("Line").Init(Part<UILineRenderer>("Line"), 1);
        Part<UILineRendererAnimator>("Line").Play();

        std::vector<ListItemData> rows;
        // The same int models as in PrizesDemo, as WidgetsDemoRow expects them.
        for (int i = 0; i < 50; i++) rows.push_back({i, _row->Model().GetComponent<WidgetsDemoRow>()});
        auto* ranks = &Part<RankedList>("Ranks");
        ranks->Show(std::move(rows), WidgetsDemoRow::you);
        // The place is read at each tap, so the climbs add up: from 24 to 17, then to 10.
        OnTap("Climb", [ranks] { ranks->ClimbTo(ranks->OwnIndex() - 7); });
    }

private:
    Asset<Template> _row{"widgets/demo/Row"};
};
DESCRIBE(ChoicesDemo, BASE(DemoPage));

class ExtrasDemo : public DemoPage {
public:
    DESCRIBED;

protected:
    void OnStart() override {
        Part<DiscountBadge>("Badge").SetDiscount("30");
        Part<ExpandableTextController>("Post/Story")
            .Setup(nullptr, {.CharCountToCut = 64, .ExpandedSize = 260},
                   "We climbed all 674 steps before breakfast, and Pip counted every one of them aloud. From the top "
                   "the river looks like a ribbon that somebody has dropped between the roofs.",
                   "more");
        // Set here and not in Play, so that "Again" does not put it back to 1000.
        Part<TextMeshNumberDeltaAnimation>("Score").SetNumber(1000);
        OnTap("Again", [this] { Play(); });
        Play();
    }

private:
    void Play() {
        Part<FlipTextView>("Board").Setup(_from, _to);
        // The next round flips the other way: first PARIS to NEW YORK, then back.
        std::swap(_from, _to);
        Part<MaskWipe>("Trophy").PlayIntro();
        Part<TextMeshNumberDeltaAnimation>("Score").AnimateDelta(500, 1);
        Part<SimpleIncrementText>("Gain").Show(500);
        // One loss and one gain, to show both signs.
        Part<BalanceChangingAnimator>("Change").ApplyDelta(
            {{Asset<engine::Sprite>("icon_coin"), -90}, {Asset<engine::Sprite>("icon_heart"), 5}});
    }

    std::string _from = "PARIS", _to = "NEW YORK";
};
DESCRIBE(ExtrasDemo, BASE(DemoPage));

}  // namespace Zelk
