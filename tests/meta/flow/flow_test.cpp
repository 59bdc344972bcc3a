#include "config/Config.h"
#include "config/tables/Store.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "meta/episodes/HomeFixture.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

namespace {

// Is due whenever a test's table names it.
class TestPopup : public ModalPriorityHandlerBase {
public:
    static inline int shown = 0;
    void InitializeByContext(IContext& context) override { _modals = context.Resolve<IModalsBuilder>(); }
    bool ShouldShow(ScreenType) override { return true; }
    base::Async<bool> Show() override {
        shown++;
        _modals->Open(ModalsType::ComingSoon, ShowMode::Delayed);
        co_return true;
    }

private:
    base::Ref<IModalsBuilder> _modals;
};
POPUP_HANDLER(TestPopup);

}  // namespace

class FlowTest : public HomeFixture {
protected:
    void Win(int level) { Play("level " + std::to_string(level) + "; board; moves 2; done; play 1; push Go/Next"); }
    void ShowHomeAgain() {
        Screens().ReloadScreen(nullptr);
        ASSERT_TRUE(Arrive());
    }
    void SetPopups(int limit, decltype(AutoPopupPriorityConfig::Priorities) entries) {
        TestPopup::shown = 0;
        ConfigDict<AutoPopupPriorityConfig>::Rows rows;
        rows["test"] = std::make_shared<AutoPopupPriorityConfig>(AutoPopupPriorityConfig{
            .Uid = "test", .Screens = {"episodescreen"}, .Priorities = entries, .MaxAutoPopupsInARow = limit});
        dynamic_cast<Config&>(*Service<IConfig>().Get()).SetRows<AutoPopupPriorityConfig>(rows);
    }
    bool PopupOpens() {
        return WaitUntil([&] { return IsModalOpen(ModalsType::ComingSoon); }, 4);
    }
};

TEST_F(FlowTest, OnlyAFirstWinBringsAStarAndATapDuringItsFlightActsAfterwards) {
    ComeHome(5);
    const int stars = Stars();
    Win(5);
    EXPECT_EQ(Stars(), stars + 1);
    ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
    const auto& interruptions = Hear<LevelRewardInterruptionEvent>();
    std::string acted;
    Home().InterruptLevelRewarding([&] { acted += "first"; });
    Home().InterruptLevelRewarding([&] { acted += "second"; });
    EXPECT_EQ(acted, "");
    EXPECT_EQ(interruptions.size(), 2u);
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(acted, "second");

    Win(4);
    EXPECT_EQ(Stars(), stars + 1);
}

TEST_F(FlowTest, ALostLevelIsOfferedAgainOnlyOnce) {
    ComeHome(5);
    GoToLevel(5);
    LastLevelPlayedData lost;
    lost.LevelUid = "level5";
    lost.LevelOutcome = LevelOutcome::OutOfMoves;
    Service<PlayerProfileLocal>()->SetLastLevelPlayedData(lost);
    Screens().ShowScreen(ScreenType::EpisodeScreen);
    ASSERT_TRUE(Tap("StartLevelModal/Panel/Close"));
    ShowHomeAgain();
    ASSERT_TRUE(FlowEnds());
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(FlowTest, PopupsTakeTurnsWithinTheirLimit) {
    ComeHome(5);
    SetPopups(2, {{.HandlerName = "TestPopup", .MinimumScreenVisits = 9},
                  {.HandlerName = "TestPopup", .AutoPopupCondition = "1 > 2"},
                  {.HandlerName = "FromANewerGame"},
                  {.HandlerName = "TestPopup"},
                  {.HandlerName = "TestPopup"},
                  {.HandlerName = "TestPopup"}});
    ShowHomeAgain();
    for (int popup = 1; popup <= 2; popup++) {
        ASSERT_TRUE(PopupOpens());
        Wait(0.5);
        EXPECT_EQ(TestPopup::shown, popup);
        Service<IModalsManager>()->CurrentActiveModal()->Hide();
    }
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(TestPopup::shown, 2);
}

TEST_F(FlowTest, APopupThatIsDroppedFromTheQueueEndsTheFlow) {
    ComeHome(5);
    SetPopups(-1, {{.HandlerName = "TestPopup"}, {.HandlerName = "TestPopup"}});
    Service<IModalsManager>()->HoldBackDelayedWhile([] { return true; });
    ShowHomeAgain();
    ASSERT_TRUE(WaitUntil([] { return TestPopup::shown == 1; }, 4));
    Service<IModalsManager>()->HideAllModals();
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(TestPopup::shown, 1);
}

}  // namespace Zelk
