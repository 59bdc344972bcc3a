#include "engine/scene/Template.h"
#include "hud/HudFixture.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/HudIcon.h"

namespace Zelk {

class TestIcon : public HudIcon {
public:
    using HudIcon::CollectCurrency;
    using HudIcon::SetBadge;
    using HudIcon::SetCountdown;
    bool isWanted = true;
    int64_t gained = 0;
    int taps = 0;

protected:
    bool ShouldBeShown() override { return isWanted; }
    void ButtonAction() override { taps++; }
    void OnGain(int64_t amount) override { gained += amount; }
};

class ColumnsTest : public HudFixture {
protected:
    TestIcon& Add(const std::string& slotUid) {
        auto& object = engine::Asset<engine::Template>("hud/Icon")->Instantiate(Hud().Owner().Find("Waiting"));
        object.SetName(slotUid);
        auto& icon = object.AddComponent<TestIcon>();
        icon.SlotUid = slotUid;
        icon.Init(Game());
        icon.TryToShow();
        return icon;
    }
    std::string RightColumn() {
        std::string names;
        for (const auto* child : Hud().Owner().Find("Safe/Right")->Children()) names += child->Name() + " ";
        return names;
    }
};

TEST_F(ColumnsTest, PlacesGoByPriorityAndAPrizeBeatsThat) {
    ComeHome();
    TestIcon& last = Add("contact_data");
    Add("vizo");
    Add("tip_jar");
    TestIcon& basket = Add("basket");
    EXPECT_EQ(RightColumn(), "basket tip_jar vizo contact_data ");
    Add("promotion");
    EXPECT_EQ(RightColumn(), "promotion basket tip_jar vizo ");
    EXPECT_FALSE(last.IsShown());

    BaseNotifier& badge = Service<GameNotificationManager>()->EventLeaf("prize");
    badge.SetNotifier(1, 12);
    last.SetCountdown([] { return 100.0; });
    last.SetBadge(badge);
    last.TryToShow();
    Wait(0.1);
    EXPECT_EQ(RightColumn(), "contact_data promotion basket tip_jar ");
    EXPECT_EQ(TextOf("contact_data/Body/Time/Text"), "Open");
    EXPECT_EQ(TextOf("contact_data/Body/Badge/Dot/Text"), "12");
    badge.SetNotifier(10);
    EXPECT_EQ(TextOf("contact_data/Body/Badge/Dot/Text"), "9+");

    // One that has left, or is gone, leaves no place blocked.
    basket.isWanted = false;
    basket.RefreshVisibility();
    last.Owner().Destroy();
    Wait(0.4);
    Add("furry_pals");
    Add("daily_trivia");
    EXPECT_EQ(RightColumn(), "daily_trivia promotion furry_pals tip_jar ");

    support::ExpectError("Couldn't find hud uid: nobody in priorities");
    EXPECT_FALSE(Add("nobody").IsShown());
}

TEST_F(ColumnsTest, AGainLandsOnItsIconAndNeverHoldsTheFlowForGood) {
    ComeHome();
    TestIcon& icon = Add("race");
    icon.CollectCurrency("travel");
    ASSERT_TRUE(Tap("race/Body"));
    EXPECT_EQ(icon.taps, 1);

    for (const bool leaves : {false, true}) {
        Grant({{"travel", 3}});
        Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Gift);
        Wait(0.1);
        EXPECT_TRUE(Hud().IsBlockedByOther());
        if (leaves) icon.ForceHide(false);
        EXPECT_TRUE(WaitUntil([&] { return !Hud().IsBlockedByOther(); }, 2));
        EXPECT_EQ(icon.gained, 3);
    }
}

}  // namespace Zelk
