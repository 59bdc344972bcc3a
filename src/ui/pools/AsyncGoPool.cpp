/*
 * Loads a view once for all who wait and builds a pool from it, which exists only between a
 * finished load and the next unload.
 */
#include "ui/pools/AsyncGoPool.h"

#include "engine/assets/Assets.h"

namespace Zelk {

base::Async<> AsyncGoPool::LoadPrefab() {
    if (_prefabName.empty()) throw base::BadCall("Prefab name is not specified to load");
    // While a load runs, callers get that same one; after a failure it is done without a pool, so
    // the next call loads again.
    if (!IsReady() && _loading.IsDone()) _loading = Load();
    return _loading;
}

base::Async<> AsyncGoPool::Load() {
    _prefab = co_await engine::Assets::Load<engine::Template>(_prefabName);
    if (!_prefab.IsFound()) throw base::NotFound("there is no view '" + _prefabName + "'");
    _pool = std::make_unique<engine::GoPool>(*_prefab, _parent.Get(), 0, _created);
}

void AsyncGoPool::UnloadPrefab() {
    // Stopped first, or a load under way could still set up a pool after the unload.
    _loading.Stop();
    if (_pool) _pool->Cleanup();
    _pool = nullptr;
    _prefab = {};
}

engine::GoPool& AsyncGoPool::Pool() const {
    if (!_pool) throw base::BadCall("the view '" + _prefabName + "' is not loaded");
    return *_pool;
}

}  // namespace Zelk
