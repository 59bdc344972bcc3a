#include "engine/ui/Label.h"
#include "support/BenchScene.h"
#include "ui/widgets/lists/LoopScroll.h"

#include <benchmark/benchmark.h>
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

// A frame in which a list of ten thousand rows moves by so many points: rows, layout and the list of what to draw, but
// not what the graphics card does with it. Three tenths of a millisecond at most.
void ScrollTenThousandRows(benchmark::State& state) {
    BenchScene scene;
    auto& object = scene.Show("widgets/List");
    object.Rect()->SetSize({1000, 1500});
    const engine::Template row(base::ParseJson(R"({"rect": {"size": [740, 124]}, "Image": {"sprite": "text_field"},
        "BenchRow": {}, "children": [{"name": "Name", "rect": {"anchors": "stretch"}, "Label": {"style": "body"}}]})"),
                               "Row");
    auto& list = *object.GetComponent<LoopScroll>();
    for (int i = 0; i < 10000; i++) list.contentModel.push_back({i, row.Model().GetComponent<BenchRow>()});
    for (int i = 0; i < 3; i++) scene.Frame();  // pictures and letters are loaded when they are first drawn

    const auto speed = float(state.range(0));
    float at = 0, way = speed;
    for (auto _ : state) {
        at += way;
        if (at < 0 || at > list.ContentHeight() - 1500) way = -way;
        state.SetIterationTime(scene.Frame([&] { list.Content().SetAnchoredPosition({0, at}); }));
    }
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
