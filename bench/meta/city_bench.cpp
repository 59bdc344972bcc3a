/*
 * Times the main thread's frames on the city map while the camera moves. ScreenBench calls
 * OpenAmsterdam once, at home, so the crowded tables and the opened city are in place before the
 * screen is shown. The sweep then runs inside each measured frame.
 */
#include "ScreenBench.h"
#include "config/Config.h"
#include "config/tables/Walkers.h"
#include "meta/city/PopupCity.h"
#include "meta/city/map/MapCamera.h"
#include "meta/city/wonders/WondersManager.h"

namespace Zelk {

namespace {

// Thirty, who are all out within a second.
void CrowdTheMap(IConfig& tables) {
    ConfigDict<SpawnDecorationConfig>::Rows areas;
    for (const auto& [uid, row] : tables.Get<SpawnDecorationConfig>()) {
        // Each row is copied before it is changed, since the table still holds the old one until
        // SetRows.
        auto area = std::make_shared<SpawnDecorationConfig>(*row);
        area->Min = area->Max = 15;
        area->Frequency = 20;
        areas[uid] = area;
    }
    dynamic_cast<Config&>(tables).SetRows<SpawnDecorationConfig>(areas);
    tables.TriggerOnConfigUpdated();
}

// The first wonder stands, and the second is under its veil.
void OpenAmsterdam(IContext& services) {
    CrowdTheMap(*services.Resolve<IConfig>());
    auto record = std::make_shared<PBGame::PBLocation>();
    record->UId = "amsterdam";
    const auto city = services.Resolve<PopupCity>()->Open(record, {record, &record->LevelStates});
    const auto levels = city->GetLevelStates();
    for (size_t i = 0; i < 7; i++) city->SetLevelStateStage(*levels[i], 1);
    services.Resolve<WondersManager>()->ValidateWondersState();
}

// The camera sweeps up and down the whole city.
void FrameOnCityMap(benchmark::State& state) {
    base::Ref<MapCamera> camera;
    const auto sweep = [&](int frame) {
        // Sought on the first measured frame, as no map is shown when the lambda is made.
        if (!camera) camera = engine::Scene::Current().FindComponent<MapCamera>();
        // Between 1696 and 6496; a full swing takes about 314 frames, so 600 frames hold nearly
        // two.
        camera->FocusOnPosition(4096 + 2400 * std::sin(float(frame) * 0.02f));
    };
    ScreenBench{ScreenType::PopupCityScreen, OpenAmsterdam, sweep}.Run(state);
}
BENCHMARK(FrameOnCityMap)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(600);

}  // namespace

}  // namespace Zelk
