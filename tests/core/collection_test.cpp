/*
 * Checks the general helpers: path finding over a graph, numbered and bounded collections,
 * comparing, shuffling, picking and moving list items, and the frame rate tracker. The tests are
 * independent and build small data by hand, so that the expected order or number can be worked out
 * on paper. The graph types offer the finder its neighbours and, where height matters, a priority.
 * The frame rate test drives the simulated clock and gives it back at the end.
 */
#include "base/Clock.h"
#include "base/Frame.h"
#include "base/OrderedMap.h"
#include "core/collections/FixedSizeQueue.h"
#include "core/collections/ItemEquality.h"
#include "core/collections/ListExtensions.h"
#include "core/collections/SortedNumberedMultiMap.h"
#include "core/log/FPSTracker.h"
#include "core/states/DijkstraPathFinder.h"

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
    // The long way is linked first, so taking the first way found, or the one with the fewest
    // stops, would give the wrong path: it costs 10 + 7 = 17 against 1 + 1 + 1 = 3.
    link(a, far);
    link(far, d);
    link(a, b);
    link(b, c);
    link(c, d);
    link(d, alone);
    // Makes the link one-way: d still leads to alone, but nothing leads out of it.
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
    EXPECT_THAT(finder.FindPathToDestination(&a, &d, false, noShortcut).Vertices(), ElementsAre(&a, &far, &d));
    EXPECT_EQ(finder.FindPathToDestination(&a, &far).TotalCost(), 10) << "the next one is reached directly";
    // A count of 0 means being there already; the -1 below means that there is no way.
    EXPECT_EQ(finder.FindPathToDestination(&a, &a).Count(), 0);
    auto none = finder.FindPathToDestination(&alone, &a);
    EXPECT_TRUE(!none.Useful() && none.Count() == -1 && !none.Current());
}

struct Terrace {
    const std::vector<Terrace*>& Neighbors() const { return neighbors; }
    int Priority() const { return height; }
    int height;
    std::vector<Terrace*> neighbors;
};

TEST(PathTest, MindsHeightsAndChoosesAmongTheNearestTargets) {
    Terrace left{0, {}}, right{0, {}}, beyond{0, {}}, middle{0, {&left, &right}}, top{2, {&middle}};
    middle.neighbors.push_back(&top);
    right.neighbors.push_back(&beyond);
    auto cost = [](const Terrace& from, const Terrace&) { return 1 + from.height; };
    DijkstraPathFinder<Terrace> finder(cost), climber(cost, 2, 0);
    EXPECT_FALSE(finder.FindPathToDestination(&middle, &top, true).Useful()) << "force is no help upwards";
    EXPECT_TRUE(climber.FindPathToDestination(&middle, &top).Useful());
    EXPECT_FALSE(finder.FindPathToDestination(&top, &left).Useful());
    auto down = finder.FindPathToDestination(&top, &left, true);
    // A step costs 1 plus the height it leaves: 1 + 2 = 3 from top, then 1 + 0 = 1 from middle.
    EXPECT_TRUE(down.Next() && down.CurrentCost() == 3 && down.Next() && down.CurrentCost() == 1);

    std::set<Terrace*> chosen;
    auto isOuter = [&](const Terrace& at) { return &at != &middle; };
    // Left and right both cost 1, beyond costs 2 and top is too high to climb, so the choice is
    // between the first two. It is drawn 64 times so that both turn up.
    for (int i = 0; i < 64; i++) chosen.insert(finder.FindPathWithCondition(&middle, isOuter).Vertices().back());
    EXPECT_THAT(chosen, testing::UnorderedElementsAre(&left, &right));
}

TEST(SortedNumberedMultiMapTest, CountsDownInOrder) {
    SortedNumberedMultiMap<char> map, other;
    map.Add(3, 'c');
    map.Add(0, 'a');
    other.Add(3, 'd');
    other.Add(1, 'b');
    map.Append(other);
    std::string seen;
    // Items under the same number are reversed too: "d" joined 3 after "c" and comes out first.
    for (char item : map.ReversedElements()) seen += item;
    EXPECT_EQ(seen, "dcba");
    EXPECT_TRUE(map.ContainsAt(3, 'd') && !map.ContainsAt(1, 'd'));
    map.Shift();  // nobody has taken the "a"
    // Shift took one off each number and dropped what stood at 0: "b" went from 1 to 0, "c" and
    // "d" from 3 to 2.
    EXPECT_EQ(std::pair(map.MinNumber(), map.MaxNumber()), std::pair(0, 2));
    EXPECT_THAT(map.Remove(0), ElementsAre('b'));
    EXPECT_EQ(map.GetFromNumber(0), nullptr);
    EXPECT_THAT(*map.GetFromNumber(2), ElementsAre('c', 'd'));
}

TEST(SortedNumberedMultiMapTest, ReplacesExactlyTheSameClass) {
    struct Action : base::Object {};
    struct Special : Action {};
    SortedNumberedMultiMap<std::shared_ptr<Action>> map;
    map.Add(1, std::make_shared<Action>());
    map.Add(2, std::make_shared<Special>());
    map.ReplaceOfSameType(7, std::make_shared<Action>());
    // The plain Action at 1 is gone, but its empty entry stays and still counts as the lowest
    // number until it is cleared below. Special at 2 is kept, being derived and not the same
    // class.
    EXPECT_EQ(map.MinNumber(), 1);
    map.RemoveEmptyCollections();
    EXPECT_TRUE(std::ranges::equal(map.Numbers(), std::array{2, 7}));
}

TEST(FixedSizeQueueTest, TheOldestLeaves) {
    // With room for 0 each item leaves at once, and the queue is full while it is empty.
    for (auto [size, kept] : {std::pair(3, "bcd"), {0, ""}}) {
        FixedSizeQueue<char> queue(size);
        std::string left;
        queue.OnElementDequeued = [&](char item) { left += item; };
        for (char item : {'a', 'b', 'c', 'd'}) queue.Enqueue(item);
        EXPECT_EQ(std::string(queue.begin(), queue.end()), kept);
        EXPECT_EQ(left + kept, "abcd");
        EXPECT_TRUE(queue.IsFull());
    }
}

TEST(ListTest, WhatIsEqualInAnyOrderHasTheSameHash) {
    using List = std::optional<std::vector<int>>;
    using Map = std::optional<base::OrderedMap<std::string, int>>;
    // other has the same length and the same distinct values as list, so it takes counting the
    // repeats to tell them apart.
    const List list{{1, 2, 2}}, turned{{2, 1, 2}}, other{{1, 1, 2}}, empty{std::in_place};
    EXPECT_TRUE(SafeEqualsBasedOnItems(list, turned) && SafeEqualsBasedOnItems(List(), List()));
    EXPECT_FALSE(SafeEqualsBasedOnItems(list, other) || SafeEqualsBasedOnItems(List(), empty));
    EXPECT_EQ(HashBasedOnItems(list), HashBasedOnItems(turned));
    EXPECT_NE(HashBasedOnItems(list), HashBasedOnItems(other));
    EXPECT_EQ(HashBasedOnItems(List()), 0u);
    const Map map{{{"a", 1}, {"b", 2}}}, later{{{"b", 2}, {"a", 1}}}, swapped{{{"a", 2}, {"b", 1}}};
    EXPECT_TRUE(SafeEqualsBasedOnItems(map, later) && !SafeEqualsBasedOnItems(map, swapped));
    EXPECT_EQ(HashBasedOnItems(map), HashBasedOnItems(later));
    // A hash that mixed the keys and the values separately would be blind to this swap; each pair
    // has to be hashed as one.
    EXPECT_NE(HashBasedOnItems(map), HashBasedOnItems(swapped));
}

TEST(ListTest, AShuffleBySeedMovesEveryItem) {
    for (int seed = 1; seed < 20; seed++) {
        std::vector<int> items{0, 1, 2, 3, 4}, again = items;
        Shuffle(items, seed);
        Shuffle(again, seed);
        EXPECT_EQ(items, again);
        for (int i = 0; i < 5; i++) EXPECT_NE(items[size_t(i)], i) << seed;
    }
}

TEST(ListTest, PicksByWeight) {
    std::vector<float> weights{2, 3, 5};
    auto weightOf = [](float weight) { return weight; };
    // The draw runs along the weights added up, 2, 5 and 10, and each bound belongs to its own
    // item: 2 still picks the first, 2.01 the second.
    auto pick = [&](float draw) { return *GetItemByWeight(weights, weightOf, draw); };
    EXPECT_EQ(pick(2), 2);
    EXPECT_EQ(pick(2.01f), 3);
    EXPECT_EQ(pick(5), 3);
    EXPECT_EQ(pick(10), 5);
    EXPECT_EQ(pick(10.1f), 5) << "rounding never leaves one without a pick";

    // Zero, negative and not-a-number weights count as nothing, which leaves the 1.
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
    // The target is a gap counted before the item is taken out: 0 to 2 puts "A" before "C", so it
    // lands at 1. Past the end means last; a move to its own place or a start out of range gives
    // -1.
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
    // The 25 slow frames make one hitch, not 25: 10 frames a second is under the 15 given to
    // Setup, 30 was not.
    EXPECT_EQ(stats.HitchOccurrences, 1);
    EXPECT_NEAR(stats.MinFps, 10, 1);
    tracker->Restart();
    EXPECT_EQ(tracker->GetStatistics().HitchOccurrences, 0);
    base::Clock::Reset();
}

}  // namespace
