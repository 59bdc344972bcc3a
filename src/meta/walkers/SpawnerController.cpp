/*
 * Ties the areas of walkers to a map. AddWalkers gives the map one controller for each area of its
 * location, and each controller starts a coroutine that loads the views, builds a MapSpawner and
 * drives it once a frame. The map and the coroutine meet in the stored view rectangle, which
 * TryLoad writes and the loop reads.
 */
#include "base/Clock.h"
#include "engine/assets/Assets.h"
#include "meta/city/map/LocationController.h"
#include "meta/walkers/MapSpawner.h"

namespace Zelk {

namespace {

// Keeps one area of walkers going for as long as its map is shown. The map does not wait for them, and goes on without
// them if their rows are broken.
class SpawnerController : public MapLoadable {
public:
    // The layer takes its name from _area, since `area` has been moved from by then. Run comes
    // last, when the members it reads are set.
    SpawnerController(LocationController& map, std::shared_ptr<const SpawnDecorationConfig> area)
        : _config(map.Context().Resolve<IConfig>()),
          _area(std::move(area)),
          _layer(&engine::SceneObject::Create(_area->Uid, &map.Decorations(0))) {
        Run();
    }
    void TryLoad(const engine::Rect& view) override { _view = view; }

private:
    base::Async<> Run();

    base::Ref<IConfig> _config;
    std::shared_ptr<const SpawnDecorationConfig> _area;
    base::Ref<engine::SceneObject> _layer;
    engine::Rect _view;
};

base::Async<> SpawnerController::Run() {
    try {
        std::vector<engine::Asset<engine::Template>> views;  // stay loaded
        for (const auto& entry : _area->Spawns) {
            const auto kind = _config->Get<SpawnConfig>(entry.Uid);
            // An unknown kind is passed over here; MapSpawner throws if it draws one.
            if (!kind) continue;
            views.push_back(co_await engine::Assets::Load<engine::Template>(kind->Prefab));
            if (!views.back()) throw base::NotFound("Resource " + kind->Prefab + " not found");
        }
        // The layer may have gone while the views were loading.
        if (!_layer) co_return;
        MapSpawner spawner(*_config, _area, *_layer);
        // Both are tested anew after each frame's wait, because the spawner holds plain references
        // to them.
        while (_layer && _config) {
            spawner.Advance(base::Clock::Delta());
            spawner.Show(_view);
            co_await base::NextFrame();
        }
    } catch (const base::Error& error) {
        base::LogError("The walkers of {} stay at home: {}", _area->Uid, error.what());
        // Also hides the walkers who were already out when the error came.
        if (_layer) _layer->SetActive(false);
    }
}

void AddWalkers(LocationController& map) {
    for (const auto& [uid, area] : map.Context().Resolve<IConfig>()->Get<SpawnDecorationConfig>()) {
        if (area->LocationUid == map.LocationUid()) map.AddLoadable<SpawnerController>(map, area);
    }
}
MAP_LOADABLES(AddWalkers, 40);

}  // namespace

}  // namespace Zelk
