#pragma once

#include "engine/motion/GoPool.h"

namespace Zelk {

// A pool whose view is loaded when it is needed and can be given back meanwhile:
//
//     co_await _photos.LoadPrefab();
//     auto& photo = _photos.Pool().Spawn<PhotoView>();
class AsyncGoPool : public base::Object {
public:
    AsyncGoPool(std::string prefabName, engine::SceneObject* parent, engine::GoPool::Created created = {})
        : _prefabName(std::move(prefabName)), _parent(parent), _created(std::move(created)) {}

    // One load serves all who ask. It fails if there is no such view, and may be tried again.
    base::Async<> LoadPrefab();
    // Free objects go now, the others when they are released. It can be loaded again.
    void UnloadPrefab();

    bool IsReady() const { return _pool != nullptr; }
    engine::GoPool& Pool() const;

private:
    base::Async<> Load();

    std::string _prefabName;
    base::Ref<engine::SceneObject> _parent;
    engine::GoPool::Created _created;
    base::Async<> _loading;
    engine::Asset<engine::Template> _prefab;
    std::unique_ptr<engine::GoPool> _pool;
};

}  // namespace Zelk
