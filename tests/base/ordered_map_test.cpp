/*
 * Checks a map and a set that keep the order of insertion, by fixed examples and by comparing many
 * random steps with a plain list. Further tests look at the hash used for keys and at whether
 * entries keep their addresses.
 */
#include "base/OrderedMap.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

using base::OrderedMap;
using base::OrderedSet;

TEST(OrderedMap, KeepsTheOrderOfInsertion) {
    OrderedMap<std::string, int> map;
    // 7 and 100 have no common factor, so each key from 0 to 99 comes up once, in an order that is
    // not sorted. "key7" is the second one.
    for (int i = 0; i < 100; i++) map["key" + std::to_string(i * 7 % 100)] = i;
    map["key7"] = 1000;  // a known key keeps its place
    int i = 0;
    for (auto& [key, value] : map) {
        EXPECT_EQ(key, "key" + std::to_string(i * 7 % 100));
        i++;
    }
    EXPECT_EQ(map.at(std::string_view("key7")), 1000);
    EXPECT_THROW(map.at("nobody"), base::NotFound);
    EXPECT_EQ(std::prev(map.end())->second, 99);
}

// Random work on a map and on a plain list of pairs must leave the same entries in the same order.
TEST(OrderedMap, AgreesWithAPlainList) {
    // The fixed seed makes a failure repeat. With 60 keys for 20,000 steps, keys are often erased
    // and inserted again, which moves them to the end, or assigned anew, which leaves them in
    // place.
    std::mt19937 random(1);
    OrderedMap<int, int> map;
    std::vector<std::pair<int, int>> list;
    auto at = [&](int key) { return std::find_if(list.begin(), list.end(), [&](auto& p) { return p.first == key; }); };
    for (int i = 0; i < 20000; i++) {
        int key = int(random() % 60);
        switch (random() % 4) {
        case 0:
            if (at(key) != list.end()) list.erase(at(key));
            map.erase(key);
            break;
        case 1:
            if (random() % 50 == 0) map.clear(), list.clear();
            break;
        default:
            map.insert_or_assign(key, i);
            if (at(key) == list.end()) list.push_back({key, i});
            at(key)->second = i;
        }
        ASSERT_EQ(map.size(), list.size());
        ASSERT_TRUE(std::equal(map.begin(), map.end(), list.begin(),
                               [](auto& a, auto& b) { return a.first == b.first && a.second == b.second; }));
    }
}

// These two share the standard hash, and anybody can work out millions of them.
TEST(OrderedMap, StrangersCannotChooseKeysOfOneBucket) {
    const std::string_view one("\025\174\112\177\271\171\067\236\276\252\234\372\170\341\137\117", 16);
    const std::string_view other("\052\370\224\376\162\363\156\074\055\254\274\161\001\160\274\111", 16);
    EXPECT_EQ(std::hash<std::string_view>{}(one), std::hash<std::string_view>{}(other));
    EXPECT_NE(base::SecretHash(one), base::SecretHash(other));
    // A text must hash alike as a view and as a string, or a lookup by view would miss a stored
    // string.
    EXPECT_EQ(base::SecretHash(one), base::SecretHash(std::string(one)));
}

TEST(OrderedMap, EntriesStayWhereTheyAre) {
    OrderedMap<int, std::unique_ptr<int>> map;
    auto& first = map[0];
    for (int i = 1; i < 1000; i++) map[i] = std::make_unique<int>(i);
    EXPECT_EQ(&first, &map[0]);
    auto moved = std::move(map);
    // Neither growth nor moving the whole map may relocate an entry, so references to values stay
    // valid until the entry is erased.
    EXPECT_EQ(&first, &moved[0]);
    // `erase` returns the next entry, so the loop does not advance an iterator that is gone. The
    // 500 even keys remain.
    for (auto it = moved.begin(); it != moved.end();) it = it->first % 2 ? moved.erase(it) : std::next(it);
    EXPECT_EQ(moved.size(), 500u);
}

TEST(OrderedSet, HoldsEachItemOnce) {
    OrderedSet<std::string> set{"b", "a", "b"};
    EXPECT_FALSE(set.insert("a").second);
    EXPECT_EQ(set.size(), 2u);
    EXPECT_EQ(*set.begin(), "b");
    EXPECT_EQ(set, (OrderedSet<std::string>{"b", "a"}));
}

}  // namespace
