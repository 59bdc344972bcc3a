/*
 * Checks the arithmetic of the wheels without a game: how often a prize is drawn for its weight,
 * which percentages the odds show, how coins are rounded and how far the disc still turns.
 * WithWeights builds the lists and PercentsOf reads their odds.
 */
#include "store/wheels/GachaWheelPresenter.h"
#include "store/wheels/Prize.h"

#include <gmock/gmock.h>

namespace Zelk {
namespace {

using testing::ElementsAre;
constexpr int all = int(GachaPrizeType::All);

// The fixed seed makes the draws repeatable. Each prize gets its index as its amount, so that
// equal weights do not merge into one row.
PrizeList WithWeights(std::initializer_list<int> weights) {
    PrizeList prizes;
    prizes.SetRandomSeed(7);
    for (const int weight : weights) prizes.Add({GachaPrizeType::Regular, prizes.Count(), weight}, all);
    return prizes;
}

std::vector<int> PercentsOf(const PrizeList& prizes) {
    std::vector<int> percents;
    for (const PrizeOdds& row : OddsOf(prizes)) percents.push_back(row.percent);
    return percents;
}

TEST(WheelPrizes, AreDrawnAsOftenAsTheOddsSay) {
    PrizeList prizes = WithWeights({0, 1, 3, 0});
    std::vector<int> wins(4);
    for (int spin = 0; spin < 4000; spin++) wins[size_t(prizes.IndexOf(prizes.GetRandom(all)))]++;
    EXPECT_THAT(PercentsOf(prizes), ElementsAre(0, 25, 75, 0));
    EXPECT_EQ(wins[0] + wins[3], 0);
    // A weight of 1 in 4 gives about 1000 of 4000 spins, with a standard deviation near 27.
    EXPECT_NEAR(wins[1], 1000, 90);

    PrizeList weightless = WithWeights({0, 0});
    EXPECT_EQ(weightless.IndexOf(weightless.GetRandom(all)), 0);
    EXPECT_FALSE(weightless.GetRandom(0));
}

TEST(WheelPrizes, OnlyTheVerySameShareARowOfTheOdds) {
    PrizeList boosters;
    for (const char* uid : {"bomb", "shovel", "bomb", "bomb"}) boosters.Add({GachaPrizeType::Booster, 0, 1, uid}, all);
    EXPECT_THAT(PercentsOf(boosters), ElementsAre(75, 25));
    // One part in eight is 12.5 percent; the rows show 12 and 88, which still make 100.
    EXPECT_THAT(PercentsOf(WithWeights({1, 7})), ElementsAre(12, 88));
    EXPECT_THAT(PercentsOf(WithWeights({0, 0})), ElementsAre(0, 0));
}

TEST(WheelPrizes, CoinsComeInRoundNumbers) {
    for (const auto& [drawn, paid] : {std::pair{99, 99}, {567, 560}, {1234, 1200}, {12345, 12300}, {250999, 250000}})
        EXPECT_EQ(PrizeProbability::RoundedCoins(drawn), paid);
}

TEST(WheelPrizes, TheLastSpinIsNeverShort) {
    EXPECT_FLOAT_EQ(GachaWheelPresenter::WayToRest(350, 0, 270), 350);
    EXPECT_FLOAT_EQ(GachaWheelPresenter::WayToRest(100, 0, 270), 460);
    // -300 less 315 is -615, or 105 after two full turns. That is below 270, so one more turn
    // makes 465.
    EXPECT_FLOAT_EQ(GachaWheelPresenter::WayToRest(-300, 315, 270), 465);
}

}  // namespace
}  // namespace Zelk
