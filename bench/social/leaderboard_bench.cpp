/*
 * Times frames of a long leaderboard that slides up and down at a fixed speed. It needs no running
 * game: the list stands alone in a BenchScene, whose Frame returns the main thread's computing
 * time for the move, the layout and the list of what to draw.
 */
#include "core/device/DefaultAvatars.h"
#include "social/ranks/windows/RankRows.h"
#include "support/BenchScene.h"
#include "ui/widgets/lists/RankedList.h"

#include <benchmark/benchmark.h>

namespace Zelk {
namespace {

// A frame in which a leaderboard of 200 players moves by so many points, without what the graphics card does with it.
// A millisecond at most.
void ScrollLeaderboard(benchmark::State& state) {
    constexpr int players = 200;
    constexpr float height = 1200;
    BenchScene scene;
    auto& object = scene.Show("widgets/RankedList");
    object.Rect()->SetSize({900, height});
    const engine::Asset<engine::Template> look("ranks/PlayerRow");
    std::vector<ListItemData> rows;
    for (int i = 0; i < players; i++) {
        const std::string name = "Traveller " + std::to_string(i);
        // The fourth value falls from 200 to 1 while the last rises from 1 to 200; the avatars
        // start over when i passes their number.
        const Score score{name, name, "DE", players - i, std::string(DefaultAvatars[i % std::size(DefaultAvatars)]),
                          i + 1};
        rows.push_back({RankRow{score, name, "Level 12"}, look->Model().GetComponent<RankUiItem>()});
    }
    auto& ranks = *object.GetComponent<RankedList>();
    ranks.Show(std::move(rows), players / 2);

    float at = 0, way = float(state.range(0));
    for (auto _ : state) {
        at += way;
        // Turns after one step beyond an end: at -20 the way becomes 20, and the next frame is
        // back at 0.
        if (at < 0 || at > ranks.List().ContentHeight() - height) way = -way;
        state.SetIterationTime(scene.Frame([&] { ranks.List().Content().SetAnchoredPosition({0, at}); }));
    }
}
BENCHMARK(ScrollLeaderboard)->Arg(20)->Arg(100)->Iterations(600)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Zelk
