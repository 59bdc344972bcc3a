/*
 * Checks that registered rows come out in their stated order with the first row of a key kept, and
 * that holds tell a listener only when the first is taken or the last is let go.
 */
#include "base/Async.h"
#include "base/Frame.h"
#include "base/Hold.h"
#include "base/Registry.h"

#include <gmock/gmock.h>

namespace {

struct Dish {
    int price;
};
REGISTER(Dish, "soup", {3}, 10);
REGISTER(Dish, "pie", {5}, 20);
REGISTER(Dish, "bread", {1}, 10);

TEST(Registry, KeepsTheStatedOrderAndRefusesAKeyTwice) {
    std::string menu;
    for (const auto& dish : base::Registry<Dish>::All()) menu += dish.key + " ";
    // Bread and soup share order 10, and bread leads although it is registered last, so
    // registration order does not decide a tie.
    EXPECT_EQ(menu, "bread soup pie ");

    EXPECT_FALSE(base::Registry<Dish>::Add("pie", {9}));
    EXPECT_EQ(base::Registry<Dish>::Find("pie")->price, 5);
    EXPECT_THAT(base::CheckRegistries,
                testing::ThrowsMessage<base::BadCall>(testing::HasSubstr("'pie' is registered twice")));
}

base::Async<> HoldForEver(base::Holds& holds) {
    const base::Hold hold = holds.Take("flight");
    co_await base::Until([] { return false; });
}

TEST(Holds, LetGoOnEveryWayOut) {
    std::vector<bool> told;
    base::Hold outliving;
    {
        base::Holds holds;
        holds.Changed.Add([&](bool isHeld) { told.push_back(isHeld); });
        auto flight = HoldForEver(holds);
        base::Hold other = holds.Take("flight");
        // Assigning lets go of the second "flight" hold, while the coroutine's own keeps that
        // reason listed.
        other = holds.Take("dialog");
        EXPECT_THAT(holds.Reasons(), testing::ElementsAre("flight", "dialog"));
        other.LetGo();
        EXPECT_TRUE(holds.Any());
        flight.Stop();
        EXPECT_FALSE(holds.Any());
        outliving = holds.Take("too long");
    }
    outliving.LetGo();
    // True is the first take, false the stopped coroutine, true "too long"; letting go after the
    // owner has died adds nothing.
    EXPECT_THAT(told, testing::ElementsAre(true, false, true));
    base::Frame::Reset();
}

}  // namespace
