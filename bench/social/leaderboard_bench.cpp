#include <benchmark/benchmark.h>

#include <ctime>

#include "base/Clock.h"
#include "core/device/DefaultAvatars.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "social/ranks/windows/RankRows.h"
#include "ui/widgets/lists/RankedList.h"

namespace Zelk {
namespace {

// Other programs do not count.
double SecondsOfThisThread() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// A frame in which a leaderboard of 200 players moves by so many points, without what the graphics card does with it.
// A millisecond at most.
void ScrollLeaderboard(benchmark::State& state) {
    constexpr int players = 200;
    constexpr float height = 1200;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    base::Clock::Simulate(base::Moment{});
    engine::Assets::Open(engine::Folders::Data());
    {
        engine::Window window({.width = 1080, .height = 1920});
        engine::Renderer renderer;
        engine::Scene scene;
        auto& canvas = engine::SceneObject::Create("Screen");
        canvas.AddComponent<engine::Canvas>();
        auto& object = engine::Asset<engine::Template>("widgets/RankedList")->Instantiate(&canvas);
        object.Rect()->SetSize({900, height});
        const engine::Asset<engine::Template> look("ranks/PlayerRow");
        std::vector<ListItemData> rows;
        for (int i = 0; i < players; i++) {
            const std::string name = "Traveller " + std::to_string(i);
            const Score score{name, name, "DE", players - i, std::string(DefaultAvatars[i % std::size(DefaultAvatars)]),
                              i + 1};
            rows.push_back({RankRow{score, name, "Level 12"}, look->Model().GetComponent<RankUiItem>()});
        }
        auto& ranks = *object.GetComponent<RankedList>();
        ranks.Show(std::move(rows), players / 2);

        float at = 0, way = float(state.range(0));
        for (auto _ : state) {
            at += way;
            if (at < 0 || at > ranks.List().ContentHeight() - height) way = -way;
            const double start = SecondsOfThisThread();
            ranks.List().Content().SetAnchoredPosition({0, at});
            scene.Step(1 / 60.0);
            engine::Drawing::Draw(renderer);
            state.SetIterationTime(SecondsOfThisThread() - start);
            renderer.Render({108, 192});
        }
        scene.Unload();
        engine::Assets::Close();
    }
    base::Clock::Reset();
}
BENCHMARK(ScrollLeaderboard)->Arg(20)->Arg(100)->Iterations(600)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Zelk
