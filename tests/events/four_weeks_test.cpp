#include "events/AllEventsFixture.h"

namespace Zelk {

// They all run together, for a player who wins a few levels a day.
using FourWeeksOfEvents = AllEventsFixture;

TEST_F(FourWeeksOfEvents, PayEachPrizeOnceWhileAllRunTogether) {
    unasked->popups = true;
    StartFrom(72);
    Play("wait 1; team join Mossy Boots; wait 3");
    for (int day = 0; day < 28 && !HasFailure(); day++) {
        VisitEvents();
        const int wins = day == 12 ? 8 : 3;  // the balloon asks for seven on one day
        for (int win = 0; win < wins; win++) {
            WinLevel();
            TakeWhatIsOffered();
        }
        Play("days 1; restart; wait 3");
    }
    for (const char* family :
         {"collection_red", "koalas", "oceanleague", "cookingfair", "ruveduoscars", "foodcarnival", "discorush",
          "balloonroyale", "lanterntrail", "mayor_paris", "popup_tulips", "popup_amsterdam", "roadtrip", "regatta"})
        EXPECT_TRUE(ledger.paidBy.contains(family)) << family;
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace Zelk
