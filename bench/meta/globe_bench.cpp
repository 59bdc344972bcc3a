#include "ScreenBench.h"
#include "meta/globe/Globe.h"

namespace Zelk {

namespace {

// The intro plays, and then the globe is spun, so that marks and landmarks keep popping in and out.
void FrameOnGlobe(benchmark::State& state) {
    base::Ref<Globe> globe;
    const auto spin = [&](int) {
        if (!globe) globe = engine::Scene::Current().FindComponent<Globe>();
        if (globe->IsIntroFinished()) globe->Rotation().AddRotation(2, 0, 0);
    };
    ScreenBench{ScreenType::EarthScreen, [](IContext&) {}, spin}.Run(state);
}
BENCHMARK(FrameOnGlobe)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(600);

}  // namespace

}  // namespace Zelk
