/*
 * Checks how icons share the places beside the scene, and what an icon does with gains, badges and
 * countdowns. Most tests write a small HudConfig first and then add icons whose slot uid appears
 * in its priority lists, because places are given out by those rows. They then compare the names
 * found in the right column, or the icons that are visible. The last tests leave the columns for
 * the table of views and for entries of a menu.
 */
#include "config/Config.h"
#include "config/tables/Hud.h"
#include "engine/scene/Template.h"
#include "hud/HudFixture.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/EventHudManager.h"
#include "hud/elements/HudIcon.h"
#include "hud/widgets/HudMenuItemBase.h"
#include "logic/Tables.h"
#include "player/wallet/Rewards.h"
#include "ui/effects/OverlayEffectRenderer.h"

#include <nlohmann/json.hpp>

namespace Zelk {

// Opens up the protected parts of HudIcon and records what the base calls. A test steers it
// through isWanted, which is read only when the icon is asked again, by TryToShow or
// RefreshVisibility.
class TestIcon : public HudIcon {
public:
    using HudIcon::CollectCurrency;
    using HudIcon::SetBadge;
    using HudIcon::SetCountdown;
    bool isWanted = true;
    std::string steps;
    int taps = 0, refreshes = 0;
    // Stays open until a test resolves it, so the answer to the end of a countdown can take as
    // long as the test likes.
    base::Promise<> refreshed;

protected:
    bool ShouldBeShown() override { return isWanted; }
    void ButtonAction() override { taps++; }
    void OnGainAnnounced(int64_t amount) override { steps += fmt::format("before {}, ", amount); }
    void OnGain(int64_t amount) override { steps += fmt::format("landed {}, ", amount); }
    void OnGainShown() override { steps += "shown"; }
    base::Async<> OnCountdownEnded() override {
        refreshes++;
        return refreshed.Future();
    }
};

class ColumnsTest : public HudFixture {
protected:
    // The slot uid has to be set before Init and TryToShow, as it decides where the icon may
    // stand. The object gets the same name, so that paths and RightColumn can find it.
    TestIcon& Add(const std::string& slotUid) {
        auto& object = engine::Asset<engine::Template>("hud/Icon")->Instantiate(Hud().Owner().Find("Waiting"));
        object.SetName(slotUid);
        auto& icon = object.AddComponent<TestIcon>();
        icon.SlotUid = slotUid;
        icon.Init(Game());
        icon.TryToShow();
        return icon;
    }
    // Gives the children in their order from the top, each followed by a blank, which is why the
    // expected texts end with one.
    std::string RightColumn() {
        std::string names;
        for (const auto* child : Hud().Owner().Find("Safe/Right")->Children()) names += child->Name() + " ";
        return names;
    }
};

TEST_F(ColumnsTest, PlacesGoByPriorityAndAPrizeBeatsThat) {
    ComeHome();
    // Each row is one place and takes the first of its list that is present and has no place yet.
    // With four icons, right_1 goes to basket, right_2 to tip_jar, right_3 to vizo and right_4 to
    // contact_data. Once the offer comes it takes right_1, the others move down by one, and
    // contact_data is left without a place.
    SetTableFromJson(dynamic_cast<Config&>(*Service<IConfig>()), std::string(GetKey<HudConfig>()), R"({
        "right_1": {"Side": "Right", "Slot": 1, "PriorityList": "offer, basket, daily_trivia, furry_pals, tip_jar, vizo, contact_data"},
        "right_2": {"Side": "Right", "Slot": 2, "PriorityList": "offer, basket, daily_trivia, furry_pals, tip_jar, vizo, contact_data"},
        "right_3": {"Side": "Right", "Slot": 3, "PriorityList": "basket, daily_trivia, furry_pals, tip_jar, vizo, contact_data"},
        "right_4": {"Side": "Right", "Slot": 4, "PriorityList": "daily_trivia, furry_pals, tip_jar, vizo, contact_data"}})");
    TestIcon& last = Add("contact_data");
    Add("vizo");
    Add("tip_jar");
    TestIcon& basket = Add("basket");
    EXPECT_EQ(RightColumn(), "basket tip_jar vizo contact_data ");
    Add("offer");
    EXPECT_EQ(RightColumn(), "offer basket tip_jar vizo contact_data ") << "the last one stands after the places";

    BaseNotifier& badge = Service<GameNotificationManager>()->EventLeaf("prize");
    // One thing to see and a reward of 12. The reward lifts the icon to the top, past its low
    // priority, and vizo is no longer in the column.
    badge.SetNotifier(1, 12);
    last.SetCountdown([] { return 100.0; });
    last.SetBadge(badge);
    last.TryToShow();
    Wait(0.1);
    EXPECT_EQ(RightColumn(), "contact_data offer basket tip_jar ");
    // Something to collect replaces the 100 seconds of the countdown.
    EXPECT_EQ(TextOf("contact_data/Body/Time/Text"), "Open");
    EXPECT_EQ(TextOf("contact_data/Body/Badge/Dot/Text"), "12");
    // A reward is written in full, such as 12, while a plain count above nine becomes "9+".
    badge.SetNotifier(10);
    EXPECT_EQ(TextOf("contact_data/Body/Badge/Dot/Text"), "9+");

    // One that has left, or is gone, leaves no place blocked.
    basket.isWanted = false;
    basket.RefreshVisibility();
    last.Owner().Destroy();
    Wait(0.4);
    Add("furry_pals");
    Add("daily_trivia");
    EXPECT_EQ(RightColumn(), "daily_trivia offer furry_pals tip_jar vizo ");

    // A uid that is in no priority list gets an error and no place.
    support::ExpectError("Couldn't find hud uid: nobody in priorities");
    EXPECT_FALSE(Add("nobody").IsShown());
}

TEST_F(ColumnsTest, WhoeverHasNoSlotLeavesAColumnThatIsFull) {
    ComeHome();
    SetTableFromJson(dynamic_cast<Config&>(*Service<IConfig>()), std::string(GetKey<HudConfig>()), R"({
        "r1": {"Side": "Right", "Slot": 1, "PriorityList": "r1, last"}, "r2": {"Side": "Right", "Slot": 2, "PriorityList": "r2"},
        "r3": {"Side": "Right", "Slot": 3, "PriorityList": "r3"}, "r4": {"Side": "Right", "Slot": 4, "PriorityList": "r4"},
        "r5": {"Side": "Right", "Slot": 5, "PriorityList": "r5"}})");
    // The icon "last" is listed only behind r1, so it has no place while r1 is there. It may stand
    // fifth as long as r5 is missing; when r5 comes with a place of its own, it moves to the left
    // side.
    for (const char* name : {"r1", "last", "r2", "r3", "r4"}) Add(name);
    EXPECT_EQ(RightColumn(), "r1 r2 r3 r4 last ");
    Add("r5");
    Wait(0.1);
    EXPECT_EQ(RightColumn(), "r1 r2 r3 r4 r5 ");
    EXPECT_TRUE(IsShown("Left/last"));
}

TEST_F(ColumnsTest, FiveStandBesideTheSceneAndTheOthersWaitBehindAButton) {
    ComeHome(10);  // where nothing else stands yet
    unasked->foldsIcons = true;
    // Seven places for icons, two left and five right. The row r9 is for the More button, and its
    // high number keeps it beneath the others.
    SetTableFromJson(dynamic_cast<Config&>(*Service<IConfig>()), std::string(GetKey<HudConfig>()), R"({
        "l1": {"Side": "Left", "Slot": 1, "PriorityList": "l1"}, "l2": {"Side": "Left", "Slot": 2, "PriorityList": "l2"},
        "r1": {"Side": "Right", "Slot": 1, "PriorityList": "r1"},
        "r2": {"Side": "Right", "Slot": 2, "PriorityList": "r2"}, "r3": {"Side": "Right", "Slot": 3, "PriorityList": "r3"},
        "r4": {"Side": "Right", "Slot": 4, "PriorityList": "r4"}, "r5": {"Side": "Right", "Slot": 5, "PriorityList": "r5"},
        "r9": {"Side": "Right", "Slot": 9, "PriorityList": "more"}})");
    std::map<std::string, TestIcon*> icons;
    // Waits for the icons to settle, then lists the visible ones. The map sorts by name, so the
    // order in which they were added does not matter.
    const auto expectShown = [&](const std::string& expected) {
        Wait(0.5);
        std::string shown;
        for (const auto& [name, icon] : icons) shown += icon->IsShown() ? name + " " : "";
        EXPECT_EQ(shown, expected);
    };
    for (const char* name : {"r5", "r4", "r3", "l2", "r2", "l1"}) icons[name] = &Add(name);
    expectShown("l1 l2 r2 r3 r4 r5 ");
    EXPECT_FALSE(IsShown("More")) << "it would take as much room as the one that it hides";
    // The seventh icon brings the button: five stay, r4 and r5 wait, and the count says +2.
    icons["r1"] = &Add("r1");
    expectShown("l1 l2 r1 r2 r3 ");
    EXPECT_EQ(TextOf("More/Body/Count"), "+2");
    EXPECT_EQ(RightColumn(), "r1 r2 r3 More ");

    ASSERT_TRUE(Tap("More/Body"));
    expectShown("l1 l2 r1 r2 r3 r4 r5 ");
    // A hold hides everything only while it lasts. Afterwards the column is still unfolded, as the
    // player had left it.
    base::Hold window = Hud().Hide("window");
    expectShown("");
    window.LetGo();
    expectShown("l1 l2 r1 r2 r3 r4 r5 ");
    ASSERT_TRUE(Tap("More/Body"));
    expectShown("l1 l2 r1 r2 r3 ");

    // Unfolds the column for as long as it is held, without changing the player's choice: letting
    // go folds it again.
    base::Hold lesson = Hud().ForceShow();  // it may speak of any icon
    expectShown("l1 l2 r1 r2 r3 r4 r5 ");
    lesson.LetGo();
    expectShown("l1 l2 r1 r2 r3 ");

    // Who has something to collect comes forward, and steps back afterwards.
    BaseNotifier& badge = Service<GameNotificationManager>()->EventLeaf("prize");
    icons["r4"]->SetBadge(badge);
    // The reward brings r4 forward in place of r3, so there are still five. Resetting the badge
    // puts r3 back.
    badge.SetNotifier(1, 1);
    expectShown("l1 l2 r1 r2 r4 ");
    badge.ResetNotifier();
    expectShown("l1 l2 r1 r2 r3 ");

    // Where there is room again, nobody waits.
    icons["l1"]->isWanted = false;
    icons["l1"]->RefreshVisibility();
    expectShown("l2 r1 r2 r3 r4 r5 ");
    EXPECT_FALSE(IsShown("More"));
}

TEST_F(ColumnsTest, AGainLandsOnItsIconAndNeverHoldsTheFlowForGood) {
    ComeHome();
    TestIcon& icon = Add("race");
    // Makes this icon the place where gains of "travel" land.
    icon.CollectCurrency("travel");
    ASSERT_TRUE(Tap("race/Body"));
    EXPECT_EQ(icon.taps, 1);

    // Three ways for a gain to end. The last one hides the icon, so it has to stay at the end of
    // the list.
    const std::pair<const char*, std::function<void()>> endings[] = {
        {"it plays to its end", [] {}},
        {"the player taps", [&] { Service<MessageDispatcher>()->TriggerEvent(LevelRewardInterruptionEvent{}); }},
        {"the icon leaves", [&] { icon.ForceHide(false); }}};
    for (const auto& [name, happen] : endings) {
        SCOPED_TRACE(name);
        // The record grows with each gain and would carry over into the next round.
        icon.steps.clear();
        Service<Rewards>()->Grant({{"travel", 3}}, TransactionTag::LevelReward);
        Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::LevelReward);
        ASSERT_TRUE(WaitUntil([&] { return Hud().IsBlockedByOther(); }, 2));
        happen();
        // Left alone, the gain may take three seconds; cut short, it must let go almost at once.
        // The names are compared as pointers, which works because both are read from the same
        // array.
        EXPECT_TRUE(WaitUntil([&] { return !Hud().IsBlockedByOther(); }, name == endings[0].first ? 3 : 0.1));
        // Cutting a gain short skips none of its steps: each is still called once and in this
        // order.
        EXPECT_EQ(icon.steps, "before 3, landed 3, shown");
        // Coins still in the air would mix with those of the next round.
        WaitUntil([&] { return !Service<IUIWalletManager>()->IsVisualizing(); });
    }
}

TEST_F(ColumnsTest, TheEndOfACountdownIsAnsweredOneAtATime) {
    ComeHome();
    TestIcon& icon = Add("race");
    // The end is worked out once, when the lambda is made, so each call gives what is left of that
    // one second and goes below zero after it.
    icon.SetCountdown([end = base::Clock::Time() + 1] { return end - base::Clock::Time(); });
    Wait(0.5);
    EXPECT_EQ(icon.refreshes, 0);
    // Over three seconds past the end there is still only one call, since its answer is open. Once
    // that is resolved, the countdown is still over and the icon asks again.
    Wait(4);
    EXPECT_EQ(icon.refreshes, 1);
    icon.refreshed.Resolve();
    Wait(1.2);
    EXPECT_GT(icon.refreshes, 1);
}

// Names the row's own uid as its view. The registration below lets rows reach it through their
// Handler.
static std::string ViewOfTheRow(IContext&, const HudAssetReferenceConfig& row) { return row.Uid; }
HUD_ELEMENT("TestAssetReference", ViewOfTheRow);

TEST_F(ColumnsTest, ARuleIsAskedAtEachShowAndAMissingViewIsToldOnce) {
    ComeHome();
    ConfigDict<HudAssetReferenceConfig>::Rows rows;
    // For "Lost" the rule answers with a view that does not exist, which is an error. "Newer"
    // names a rule that nobody has registered and is passed over in silence.
    rows["Lost"] = std::make_shared<HudAssetReferenceConfig>(
        HudAssetReferenceConfig{.Uid = "Lost", .Handler = "TestAssetReference"});
    rows["Newer"] = std::make_shared<HudAssetReferenceConfig>(
        HudAssetReferenceConfig{.Uid = "Newer", .Handler = "UnknownAssetReference"});
    dynamic_cast<Config&>(*Service<IConfig>().Get()).SetRows<HudAssetReferenceConfig>(rows);
    support::ExpectError("Can't find hud element for : Lost");
    Hud().RefreshHud();
    Hud().RefreshHud();
    // Two refreshes asked for the view, and only the first complained.
    EXPECT_EQ(errors.size(), 1u);
}

// An entry whose lock a test can open and close. It is described so that the template below can
// create it by its name and fill in its fields.
class LockableMenuItem : public HudMenuItemBase {
public:
    DESCRIBED;
    bool isLocked = true;

protected:
    bool IsLocked() const override { return isLocked; }
    std::string GetLocalizedLockReason() const override { return "Later"; }
};
DESCRIBE(LockableMenuItem, BASE(HudMenuItemBase));

TEST_F(ColumnsTest, AMenuItemSaysWhyItIsLockedAndClosesItsMenuOnce) {
    ComeHome();
    // A lone "@" points to the entry itself, and "@News" or "@Lock/Why" to a child by its path.
    const engine::Template view(base::Json::parse(R"({"Button": {},
        "LockableMenuItem": {"_button": "@", "_lockReasonText": "@Lock/Why", "_notifierHolder": "@News"},
        "children": [{"name": "News"}, {"name": "Lock", "children": [{"name": "Why", "Label": {}}]}]})"),
                                "Entry");
    auto& item = *view.Instantiate(&Hud().Owner()).GetComponent<LockableMenuItem>();
    int closed = 0;
    item.SetupCloseCallback({&item, [&] { closed++; }});
    // The lock is a plain value that nobody watches, so each change needs a Refresh to be seen.
    item.Refresh();
    EXPECT_EQ(TextOf("Entry/Lock/Why"), "Later");
    // A locked entry shows its reason and hides its news.
    EXPECT_FALSE(IsShown("Entry/News"));
    item.isLocked = false;
    item.Refresh();
    EXPECT_FALSE(IsShown("Entry/Lock"));
    item.GetComponent<engine::Button>()->Clicked();
    EXPECT_EQ(closed, 1);
}

}  // namespace Zelk
