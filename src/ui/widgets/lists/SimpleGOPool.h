#pragma once

#include "base/OrderedMap.h"
#include "engine/scene/SceneObject.h"

namespace Zelk {

// On every object of the SimpleGOPool. Whoever listens hears of the next time only.
class PooledItem : public engine::Component {
public:
    DESCRIBED;
    bool isPooled = false;  // it rests in the pool
    base::Event<> onSpawnedEvent, onReleasedEvent;

    void OnSpawned() { std::exchange(onSpawnedEvent, {}).Guarded(); }
    void OnRelesed() { std::exchange(onReleasedEvent, {}).Guarded(); }

private:
    friend class SimpleGOPool;
    base::Ref<engine::SceneObject> _holder;  // where it rests
};

// Copies of templates that outlive whoever used them: the rows of a list that is closed serve the next one. What only
// one owner needs lives in a GoPool of that owner instead.
class SimpleGOPool : public engine::Component {
public:
    DESCRIBED;
    static SimpleGOPool& Instance();

    // So many there are afterwards, those in use included.
    void PreWarmPool(const engine::SceneObject& prefab, int count);
    // The caller gives it a parent and switches it on.
    engine::SceneObject& GetObjectFromPool(const engine::SceneObject& prefab);
    // What is not from here is left alone.
    static void ReturnObjectToPool(engine::SceneObject& object);

private:
    struct Pool {
        base::Ref<const engine::SceneObject> prefab;
        base::Ref<engine::SceneObject> holder;
        std::vector<base::Ref<PooledItem>> items;
    };
    Pool& PoolOf(const engine::SceneObject& prefab);
    static PooledItem& Make(Pool& pool);

    std::vector<Pool> _pools;
};

}  // namespace Zelk
