// A window that is open when its day turns, or its wait ends, shows what one shows that is opened afterwards.
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "support/game/Playing.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {
namespace {

// One window to be watched, with the scripts that lead to it and the time at which it is opened.
struct DailyThing {
    const char* name;
    int level;
    // The first script runs once and the second twice, before and after the time has passed, so
    // the second must work from the state that closing the windows leaves.
    const char *prepare, *open;
    const char* time;
    double hours = 0.1;             // that it stays open
    const char* part = "/Modals/";  // of the scene

    // GoogleTest finds this by its name and prints the thing's name in messages instead of its
    // bytes.
    friend void PrintTo(const DailyThing& thing, std::ostream* out) { *out << thing.name; }
};

class NewDay : public Playing, public testing::WithParamInterface<DailyThing> {
protected:
    NewDay() { unasked->foldsIcons = true; }

    // Without leaving it, unlike the step "days".
    void Pass(double hours) {
        // The default of 0.1 hours is 360,000 ms or six minutes, which takes 23:57 to 00:03 of the
        // next day.
        const auto time = std::chrono::milliseconds(int64_t(hours * 3'600'000));
        // Read before the local clock jumps, so that both clocks move on by the same time and keep
        // their distance.
        const base::Moment server = base::Clock::ServerNow();
        base::Clock::Simulate(base::Clock::Now() + time);
        base::Clock::SetServerTime(server + time);
        Wait(65);  // some things are asked once a minute
    }
    void Open() {
        Play(std::string(GetParam().open) + "; wait 2");
        // This window may come up in front of the one that was asked for, and has to be answered
        // before Shown() looks.
        if (IsModalOpen(ModalsType::AnimalRewardModal)) Play("push Content/Hello; wait 2");
    }
    // All that windows say, without the numbers of countdowns, and which buttons can be tapped.
    std::vector<std::string> Shown() {
        std::vector<std::string> lines;
        engine::Scene::Current().Visit([&](engine::SceneObject& object) {
            if (!object.IsActive() || object.Path().find(GetParam().part) == std::string::npos) return;
            const auto* label = object.GetComponent<engine::Label>();
            const auto* button = object.GetComponent<engine::Button>();
            if (label) {
                std::string text = label->text;
                // Countdowns differ between two looks even if nothing has happened. The price is
                // that a change in digits alone goes unnoticed: 3/5 and 4/5 both become a slash.
                std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
                lines.push_back(object.Path() + ": " + text);
            }
            // A button that can be tapped adds its bare path, so one that becomes available or
            // unavailable changes the result even if its label stays.
            if (button && button->interactable) lines.push_back(object.Path());
        });
        return lines;
    }
};

TEST_P(NewDay, ComesToAnOpenWindow) {
    const DailyThing& thing = GetParam();
    Play(std::string("date 2026-05-05T") + thing.time);
    StartFrom(thing.level);
    Play(std::string("wait 2; ") + thing.prepare);
    Open();
    const auto before = Shown();
    Pass(thing.hours);
    const auto after = Shown();
    // Shows that the turn of time changed something at all. Without it, a window that ignores the
    // time could pass the comparison below.
    EXPECT_NE(after, before);
    // Closes at most four windows, so that one which does not go away fails the test instead of
    // holding it up forever.
    for (int i = 0; i < 4 && Service<IModalsManager>()->IsShowingAModal(true); i++) Play("back; wait 2");
    Open();
    EXPECT_EQ(after, Shown());
}

// Opens the store by a link, for the things below that are sold there. Each of them narrows the
// comparison to its own part of the scene.
const char* const stall = "link vantormossgate://promo?action=open_store&item=dailytrivia; wait 3";

// The times lie shortly before a change and the hours reach past it: 21:57 becomes 22:03, and
// 07:57 with 24.1 hours becomes 08:03 a day later. Where a wait has to end instead, the start is
// noon and the hours cover the wait. The last argument names each test after its thing, so names
// must be unique and without spaces.
INSTANTIATE_TEST_SUITE_P(
    Each, NewDay,
    testing::Values(
        DailyThing{"Pals", 30, "pals; wait 2; back; wait 2; back; wait 1", "pals", "23:57"},
        DailyThing{"Quiz", 15, "push DailyTriviaHud/Body; push Answers/1; wait 6; back; wait 2", stall, "21:57", 0.1,
                   "/dailytrivia"},
        DailyThing{"Basket", 26,
                   "push More/Body; wait 1; push promo_basket_small/Body; push Offer/Buy; push Accept; "
                   "push SuccessBasket/Done; push basket_small/Ready/Collect; push Gift/Collect; wait 3; back; wait 2",
                   stall, "23:55", 0.1, "/basket_small"},
        DailyThing{"TipJar", 15,
                   "push Coins/Body; push tipjars; push small/Choose; until Filling/Timer; wait 1; back; wait 2", stall,
                   "12:00", 5, "/tipjars"},
        DailyThing{"Hearts", 40,
                   "team join Mossy Boots; wait 3; lives 0; push Team; push Buttons/Ask; wait 2; back; wait 2",
                   "lives 1; push Team; wait 6", "12:00", 6.1, "/Buttons/Ask"},
        DailyThing{"TeamQuestion", 40, "team join Mossy Boots; wait 3", "push Team; wait 6", "19:57", 0.1,
                   "/Middle/Question"},
        DailyThing{"Race", 32, "race worldrace join; wait 2", "push Level/Play", "07:57", 24.1}),
    [](const auto& thing) { return thing.param.name; });

}  // namespace
}  // namespace Zelk
