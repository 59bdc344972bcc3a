#include "base/Clock.h"
#include "base/Frame.h"
#include "core/DijkstraPathFinder.h"
#include "core/FPSTracker.h"
#include "core/ListExtensions.h"

#include <gmock/gmock.h>

#include <limits>

namespace {

using namespace Zelk;
using testing::ElementsAre;

struct Stop {
    const std::vector<Stop*>& Neighbors() const { return neighbors; }
    int place;
    std::vector<Stop*> neighbors;
};

TEST(PathTest, FindsTheCheapestWay) {
    // 0 - 1 - 2 - 3 in a row, 0 - 10 - 3 far around, 50 alone
    Stop a{0, {}}, b{1, {}}, c{2, {}}, d{3, {}}, far{10, {}}, alone{50, {}};
    auto link = [](Stop& x, Stop& y) {
        x.neighbors.push_back(&y);
        y.neighbors.push_back(&x);
    };
    link(a, far);
    link(far, d);
    link(a, b);
    link(b, c);
    link(c, d);
    link(d, alone);
    alone.neighbors.clear();
    DijkstraPathFinder<Stop> finder([](const Stop& x, const Stop& y) { return std::abs(x.place - y.place); });

    auto path = finder.FindPathToDestination(&a, &d);
    EXPECT_THAT(path.Vertices(), ElementsAre(&a, &b, &c, &d));
    EXPECT_EQ(path.TotalCost(), 3);
    EXPECT_EQ(path.Current(), &a);
    EXPECT_TRUE(path.Next());
    EXPECT_EQ(path.Current(), &b);
    EXPECT_TRUE(path.Next() && path.Next());
    EXPECT_FALSE(path.Next() || path.Useful());

    auto noShortcut = [&](const Stop& x, const Stop& y) { return !(&x == &b && &y == &c); };
    EXPECT_THAT(finder.FindPathToDestination(&a, &d, noShortcut).Vertices(), ElementsAre(&a, &far, &d));
    EXPECT_EQ(finder.FindPathToDestination(&a, &far).TotalCost(), 10) << "the next one is reached directly";
    EXPECT_EQ(finder.FindPathToDestination(&a, &a).Count(), 0);
    auto none = finder.FindPathToDestination(&alone, &a);
    EXPECT_TRUE(!none.Useful() && none.Count() == -1 && !none.Current());
}

TEST(ListTest, PicksByWeight) {
    std::vector<float> weights{2, 3, 5};
    auto weightOf = [](float weight) { return weight; };
    auto pick = [&](float draw) { return *GetItemByWeight(weights, weightOf, draw); };
    EXPECT_EQ(pick(2), 2);
    EXPECT_EQ(pick(2.01f), 3);
    EXPECT_EQ(pick(5), 3);
    EXPECT_EQ(pick(10), 5);
    EXPECT_EQ(pick(10.1f), 5) << "rounding never leaves one without a pick";

    weights = {0, std::numeric_limits<float>::quiet_NaN(), 1, -1, 0};
    for (int i = 0; i < 100; i++) EXPECT_EQ(*GetRandomItemByWeight(weights, weightOf), 1);
    weights = {0, 0};
    EXPECT_EQ(GetRandomItemByWeight(weights, weightOf), weights.begin());
    weights.clear();
    EXPECT_EQ(GetRandomItemByWeight(weights, weightOf), weights.end());
    EXPECT_EQ(GetRandomItem(weights), weights.end());
}

TEST(ListTest, ASeededShuffleIsTheSameAndLeavesTheOthersAlone) {
    std::vector<int> a{1, 2, 3, 4, 5, 6, 7, 8}, b = a, sorted = a;
    Shuffle(a, base::Random(42));
    Shuffle(b);
    b = sorted;
    Shuffle(b, base::Random(42));
    EXPECT_EQ(a, b);
    EXPECT_NE(a, sorted);
    EXPECT_THAT(a, testing::UnorderedElementsAreArray(sorted));
}

TEST(ListTest, MovesOneItem) {
    struct Case {
        int from, to, result;
        const char* order;
    };
    for (auto& [from, to, result, order] : {Case{0, 2, 1, "BACD"}, Case{2, 0, 0, "CABD"}, Case{0, 3, 2, "BCAD"},
                                            Case{0, 9, 3, "BCDA"}, Case{3, 3, -1, "ABCD"}, Case{4, 0, -1, "ABCD"}}) {
        std::string items = "ABCD";
        EXPECT_EQ(MoveFromTo(items, from, to), result);
        EXPECT_EQ(items, order);
    }
}

TEST(FPSTrackerTest, CountsSecondsAndHitches) {
    base::Clock::Simulate({});
    auto tracker = std::make_shared<FPSTracker>();
    tracker->Setup(true, 15);
    auto run = [](int frames, double seconds) {
        for (int i = 0; i < frames; i++) base::Frame::Step(seconds);
    };
    EXPECT_EQ(tracker->GetStatistics().MaxFps, 0);
    run(130 * 31, 1 / 30.0);
    auto stats = tracker->GetStatistics();
    EXPECT_EQ(stats.HitchOccurrences, 0);
    EXPECT_NEAR(stats.AverageFps, 30, 1);
    run(25, 0.1);
    stats = tracker->GetStatistics();
    EXPECT_EQ(stats.HitchOccurrences, 1);
    EXPECT_NEAR(stats.MinFps, 10, 1);
    tracker->Restart();
    EXPECT_EQ(tracker->GetStatistics().HitchOccurrences, 0);
    base::Clock::Reset();
}

}  // namespace
