#include "base/Clock.h"
#include "base/Frame.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/widgets/lists/LoopScroll.h"

#include <benchmark/benchmark.h>
#include <ctime>
#include <nlohmann/json.hpp>

using namespace Zelk;

namespace {

class BenchRow : public LoopScrollListItem {
public:
    DESCRIBED;
    void OnInit(int index, const std::any& model) override {
        LoopScrollListItem::OnInit(index, model);
        if (!_name) _name = GetComponentInChildren<engine::Label>();
        _name->text = "Traveller " + std::to_string(std::any_cast<int>(model));
    }
    base::Ref<engine::Label> _name;
};
DESCRIBE(BenchRow, BASE(LoopScrollListItem));

// Other programs do not count.
double ThreadSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// A frame in which a list of ten thousand rows moves by so many points: rows, layout and the list of what to draw, but
// not what the graphics card does with it. Three tenths of a millisecond at most.
void ScrollTenThousandRows(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    base::Clock::Simulate(base::Moment{});
    engine::Assets::Open(engine::Folders::Data());
    {
        engine::Window window({.width = 1080, .height = 1920});
        engine::Renderer renderer;
        engine::Scene scene;
        auto& canvas = engine::SceneObject::Create("Screen");
        canvas.AddComponent<engine::Canvas>();
        auto& object = engine::Asset<engine::Template>("widgets/List")->Instantiate(&canvas);
        object.Rect()->SetSize({1000, 1500});
        const engine::Template row(base::ParseJson(R"({"rect": {"size": [740, 124]}, "Image": {"sprite": "text_field"},
            "BenchRow": {}, "children": [{"name": "Name", "rect": {"anchors": "stretch"}, "Label": {"style": "body"}}]})"),
                                   "Row");
        auto& list = *object.GetComponent<LoopScroll>();
        for (int i = 0; i < 10000; i++) list.contentModel.push_back({i, row.Model().GetComponent<BenchRow>()});
        for (int i = 0; i < 3; i++) {  // pictures and letters are loaded when they are first drawn
            scene.Step(1 / 60.0);
            engine::Drawing::Draw(renderer);
            renderer.Render({108, 192});
        }

        const auto speed = float(state.range(0));
        float at = 0, way = speed;
        for (auto _ : state) {
            at += way;
            if (at < 0 || at > list.ContentHeight() - 1500) way = -way;
            const double start = ThreadSeconds();
            list.Content().SetAnchoredPosition({0, at});
            scene.Step(1 / 60.0);
            engine::Drawing::Draw(renderer);
            state.SetIterationTime(ThreadSeconds() - start);
            renderer.Render({108, 192});  // not measured, and small so that it is quick without a graphics card
        }
        scene.Unload();
        engine::Assets::Close();
    }
    base::Clock::Reset();
}
BENCHMARK(ScrollTenThousandRows)
    ->Arg(0)
    ->Arg(20)
    ->Arg(100)
    ->Arg(1000)
    ->Iterations(300)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

}  // namespace
