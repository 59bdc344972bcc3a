/*
 * Runs the registered pop-ups one after another through the real turn-taking, with two test
 * handlers as the only entries in the row. The first shows the pop-up under trial, and the second
 * notes when its turn comes. The test puts the pop-up into a shared row, starts the turns and
 * closes windows until they are done. It then checks that the second handler was asked, that no
 * window opened twice running and that nothing was left unsaved.
 */
#include "config/Config.h"
#include "config/tables/Store.h"
#include "hud/HudFixture.h"
#include "hud/popups/AutoPopupManager.h"
#include "support/game/Unsaved.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

namespace {

// Shared by the test and the two handlers, which are made by name from the registry and so cannot
// be handed the pop-up directly.
struct Row {
    std::shared_ptr<ModalPriorityHandlerBase> tried;
    bool isNextAsked = false;
} row;

// Shows what another pop-up would, whether that is due or not, and asks for it once more while it is on display.
class TestAnyPopup : public ModalPriorityHandlerBase {
    void InitializeByContext(IContext&) override {}
    bool ShouldShow(ScreenType) override { return true; }
    base::Async<bool> Show() override {
        const bool isShown = co_await row.tried->Show();
        // Not awaited, so Show returns its result while the second request is still waiting for
        // its moment.
        if (isShown) AskAgain(row.tried);
        co_return isShown;
    }
    // Takes the pointer by value, which keeps the pop-up alive across the wait.
    static base::Async<> AskAgain(std::shared_ptr<ModalPriorityHandlerBase> popup) {
        co_await base::Seconds(0.7);
        co_await popup->Show();
    }
};
POPUP_HANDLER(TestAnyPopup);

// The next in the row.
class TestNextPopup : public ModalPriorityHandlerBase {
    void InitializeByContext(IContext& context) override { _modals = context.Resolve<IModalsManager>(); }
    bool ShouldShow(ScreenType) override {
        row.isNextAsked = true;
        EXPECT_FALSE(_modals->IsShowingAModal(true)) << "its turn came too soon";
        // Being asked is all that matters, so it declines and never takes a turn.
        return false;
    }
    base::Async<bool> Show() override { co_return false; }

    base::Ref<IModalsManager> _modals;
};
POPUP_HANDLER(TestNextPopup);

}  // namespace

class PopupsTest : public HudFixture {
protected:
    // The row is global and would otherwise carry the last pop-up beyond the test.
    ~PopupsTest() override { row = {}; }
    void LetTakeTurns(const std::vector<std::string>& handlers) {
        AutoPopupPriorityConfig turns{.Uid = "test", .Screens = {"EpisodeScreen"}, .MaxAutoPopupsInARow = -1};
        for (const auto& name : handlers) turns.Priorities.push_back({.HandlerName = name});
        ConfigDict<AutoPopupPriorityConfig>::Rows rows;
        rows["test"] = std::make_shared<AutoPopupPriorityConfig>(turns);
        dynamic_cast<Config&>(*Service<IConfig>().Get()).SetRows<AutoPopupPriorityConfig>(rows);
        // Has to follow SetRows, so that those who listen for the update find the new turns.
        Service<IConfig>()->TriggerOnConfigUpdated();
    }
};

// Goes over all that are registered, on a day on which most have something to show.
TEST_F(PopupsTest, EachOpensItsWindowsOnceAndTheNextWaitsUntilThePlayerIsAtRest) {
    Play("date 2026-05-12T12:00");
    ComeHome(72);
    Play("wait 5; popups on");
    const auto modals = Service<IModalsManager>();
    std::vector<ModalsType> shown;
    modals->ModalShown.Add(&Screens(), [&](ModalsController& modal) { shown.push_back(modal.Type()); });
    LetTakeTurns({"TestAnyPopup", "TestNextPopup"});

    int popupsWithWindows = 0;
    for (const auto& [name, order, entry] : base::Registry<PopupHandlerMaker>::All()) {
        // TestAnyPopup would otherwise be told to show itself and wait for its own Show without
        // end.
        if (name.starts_with("Test")) continue;
        SCOPED_TRACE(name);
        shown.clear();
        // Assigning the whole row also sets isNextAsked back to false.
        row = {Service<AutoPopupManager>()->GetModalPriorityHandlerBaseByName(name)};
        const auto turns = Service<AutoPopupManager>()->ShowForCurrentScreen();
        // Closes up to eight windows. The 2 seconds between them leave time for the second
        // request, which comes after 0.7.
        for (int window = 0; window < 8 && !turns.IsDone(); window++) {
            Wait(2);
            if (auto* top = modals->CurrentActiveModal()) top->Hide();
        }
        EXPECT_TRUE(WaitUntil([&] { return turns.IsDone(); }, 5));
        EXPECT_TRUE(row.isNextAsked);
        // Looks for equal neighbours, so a type may return after a different one.
        EXPECT_EQ(std::ranges::adjacent_find(shown), shown.end()) << "it opened twice";
        popupsWithWindows += !shown.empty();
        Wait(1);
        EXPECT_EQ(Unsaved(Game()), "");
    }
    // Without this floor the test would also pass if hardly anything had opened.
    EXPECT_GE(popupsWithWindows, 12);
}

}  // namespace Zelk
