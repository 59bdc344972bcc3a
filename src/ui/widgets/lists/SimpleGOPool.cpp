/*
 * Lends out clones of templates, with one pool for each template. A clone stays in its pool's
 * items while it is in use, and isPooled alone tells whether it is free. Returned objects go back
 * under the pool's inactive holder.
 */
#include "ui/widgets/lists/SimpleGOPool.h"

#include "engine/assets/Backdrops.h"
#include "ui/views/OnePerScene.h"

#include <algorithm>

namespace Zelk {

using engine::SceneObject;

DESCRIBE(PooledItem, BASE(engine::Component));
DESCRIBE(SimpleGOPool, BASE(engine::Component));

SimpleGOPool& SimpleGOPool::Instance() { return OnePerScene<SimpleGOPool>(); }

SimpleGOPool::Pool& SimpleGOPool::PoolOf(const SceneObject& prefab) {
    auto pool = std::ranges::find_if(_pools, [&](auto& one) { return one.prefab == &prefab; });
    if (pool != _pools.end()) {
        // Objects destroyed elsewhere leave null entries, which the search in GetObjectFromPool
        // would dereference.
        std::erase(pool->items, nullptr);
        return *pool;
    }
    // Copies of a template that has been unloaded will never be asked for again.
    std::erase_if(_pools, [](Pool& one) {
        // Resting copies hang below the holder and go with it; those in use are destroyed when
        // they are returned.
        if (!one.prefab) one.holder->Destroy();
        return !one.prefab;
    });
    auto& holder = SceneObject::Create("[Pool]" + prefab.Name(), &Owner());
    holder.SetActive(false);
    engine::Backdrops::FreeWhileHidden(holder);
    // The reference points into a vector, so it holds only until a pool is added or removed.
    return _pools.emplace_back(Pool{&prefab, &holder, {}});
}

PooledItem& SimpleGOPool::Make(Pool& pool) {
    auto& item = pool.prefab->Clone(pool.holder.Get()).GetOrAddComponent<PooledItem>();
    item.Owner().SetActive(false);
    item._holder = pool.holder;
    item.isPooled = true;
    pool.items.emplace_back(&item);
    return item;
}

void SimpleGOPool::PreWarmPool(const SceneObject& prefab, int count) {
    Pool& pool = PoolOf(prefab);
    while (std::ssize(pool.items) < count) Make(pool);
}

SceneObject& SimpleGOPool::GetObjectFromPool(const SceneObject& prefab) {
    Pool& pool = PoolOf(prefab);
    const auto free = std::ranges::find_if(pool.items, [](auto& item) { return item->isPooled; });
    PooledItem& item = free != pool.items.end() ? **free : Make(pool);
    item.isPooled = false;
    item.OnSpawned();
    return item.Owner();
}

void SimpleGOPool::ReturnObjectToPool(SceneObject& object) {
    auto* item = object.GetComponent<PooledItem>();
    // A second return of the same object ends here, so onReleasedEvent isn't raised twice.
    if (!item || item->isPooled) return;
    item->isPooled = true;
    object.SetActive(false);
    item->_holder ? object.SetParent(item->_holder.Get(), SceneObject::Keep::Local) : object.Destroy();
    item->OnRelesed();
}

}  // namespace Zelk
