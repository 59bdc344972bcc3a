// What analytics counts of a player's taps, in the words that its reports look for.
#include "support/HeardEvents.h"
#include "support/game/Playing.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

namespace {

// Each row taps its way from the bare hud and then looks for a line that starts with the wanted
// words. An empty word leaves two spaces in a row: "tap_on_hud menu  False" has no third word,
// "tap_on_hud menu Ranks False" has one. These spaces are part of what is compared.
TEST_F(Playing, EachTapOnTheHudIsCountedByItsWords) {
    StartFrom(31);
    Play("team join Mossy Boots; wait 2");
    const auto modals = Service<IModalsManager>();
    support::HeardEvents heard;
    for (const auto& [steps, wanted] : std::vector<std::pair<std::string, std::string>>{
             {"push Menu", "tap_on_hud menu  False"},
             {"push Menu; push Switches/Music", "tap_on_settings bgm  False"},
             {"push Profile/Body", "tap_on_hud profile  False"},
             {"push Lives/Body", "tap_on_hud lives  False"},
             {"push Coins/Body", "tap_on_hud plus_button_regular  "},
             {"push Stars/Body", "tap_on_hud stars  False"},
             {"push Level/Play", "tap_on_hud level  False"},
             {"push promo_menu/Body; push Lines/Ranks", "tap_on_hud menu Ranks False"},
             {"push promo_menu/Body; push Lines/Vizo", "tap_on_hud menu Vizo "},
             {"push DailyTriviaHud/Body", "tap_on_hud daily_trivia  "},
             {"push Team", "tap_on_hud social  "},
             {"push Bar/Ranks", "tap_on_hud leader_boards "},
             {"push Bar/Cards", "tap_on_hud collections  False"},
             {"push Bar/Cards; push Panel/Content/Info", "tap_on_hud collections info False"},
             {"push Bar/Journal", "tap_on_hud travel_journal  "},
             {"push Bar/Journal; push InProgress/PlayOn", "tap_on_hud travel_journal play False"},
             {"push Story", "tap_on_hud story  False"},
         }) {
        // Otherwise a tap of an earlier row could satisfy this one.
        heard.events.clear();
        Play(steps + "; wait 1");
        // A row with two pushes also counts the first tap, so the wanted line need not be the only
        // one.
        EXPECT_THAT(heard.Lines("dau_interactions"), testing::Contains(testing::StartsWith(wanted))) << steps;
        // Closes what the row has opened, so that the next one finds the hud free. The limit of
        // four ends the loop even if a window does not close.
        for (int i = 0; i < 4 && modals->IsShowingAModal(true); i++) Play("back; wait 1");
    }
}

}  // namespace

}  // namespace Zelk
