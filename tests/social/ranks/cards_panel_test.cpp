/*
 * Builds the strip of cards from its template and measures where the own card and its neighbours
 * come to rest. The same panel is set up again and again, so the test also covers reuse of its
 * cards and a skipped animation. The checks need the waits, because the places are final only when
 * the animation has ended.
 */
#include "engine/scene/Template.h"
#include "social/ranks/strips/SocialCardsPanel.h"
#include "support/game/Playing.h"

namespace Zelk {
namespace {

using CardsPanel = Playing;

TEST_F(CardsPanel, TheOthersPartAroundTheOwnCardUnlessItIsSkipped) {
    Start();
    auto& object =
        engine::Asset<engine::Template>("ranks/SocialCardsPanel")->Instantiate(scene.Find("Interface/Screens"));
    SocialCardsPanel& panel = *object.GetComponent<SocialCardsPanel>();
    const auto placeOf = [&](const std::string& part) {
        return object.Find("Content/Strip/" + part)->Rect()->WorldRect();
    };
    std::vector<LeaderboardItem> items;
    // The rank follows from the number of items so far, so own is second, with one card to its
    // left and three to its right.
    for (const char* uid : {"a", "own", "b", "c", "d"})
        items.push_back({"avatar_toad", 10, uid, uid, int(items.size()) + 1});
    int completions = 0;

    panel.PrewarmPool(3);
    panel.Setup(items, "own", 12);
    panel.StartAnimate([&] { completions++; });
    Wait(3);
    panel.Skip();
    panel.Setup(items, "own", 12);
    panel.StartAnimate([&] { completions++; });
    Wait(4.5);
    // The first run began 7.5 seconds ago and would have reported by now. Zero shows that Skip has
    // silenced it, and the second run is to report within the next second.
    EXPECT_EQ(completions, 0);
    Wait(1);
    EXPECT_EQ(completions, 1);

    EXPECT_EQ(object.Find("Content/Strip/Left")->Children().size(), 1u);
    EXPECT_EQ(object.Find("Content/Strip/Right")->Children().size(), 3u) << "the pool has served both times";
    EXPECT_NEAR(placeOf("Own").Centre().x, object.Rect()->WorldRect().Centre().x, 1);
    // The distance of the centres less half of both widths. Centres 270 apart with widths of 300
    // and 200, for example, leave a gap of 20.
    const auto gapTo = [&](const char* row) {
        return std::abs(placeOf(row).Centre().x - placeOf("Own").Centre().x) -
               (placeOf(row).Size().x + placeOf("Own").Size().x) / 2;
    };
    EXPECT_GT(gapTo("Left"), 0);
    EXPECT_NEAR(gapTo("Left"), gapTo("Right"), 1);
    EXPECT_TRUE(object.GetComponent<engine::ScrollView>()->scrollable);

    const engine::Rect window = object.Rect()->WorldRect();
    for (const size_t place : {0, 4}) {
        // Looks for the own item anew each time, as the round before has moved it: first to the
        // front, then to the end.
        std::swap(*std::ranges::find(items, "own", &LeaderboardItem::Uid), items[place]);
        panel.Setup(items, "own", 12);
        panel.StartAnimate({});
        Wait(5.5);
        // Measures the space between the own card and the edge it should stand at, left for the
        // first place and right for the last.
        const float empty = place == 0 ? placeOf("Own").x - window.x : window.Max().x - placeOf("Own").Max().x;
        EXPECT_GE(empty, 0) << place;
        EXPECT_LT(empty, placeOf("Own").width / 4) << "whoever is first or last stands at the edge";
    }
}

}  // namespace
}  // namespace Zelk
