/*
 * Hands out clones of a prefab and takes them back for reuse. Make marks each clone with its pool,
 * Spawn puts one into _spawned, and Release moves it to _free. Objects can be destroyed while they
 * are listed, so null references are erased or skipped along the way.
 */
#include "engine/motion/GoPool.h"

#include <algorithm>

namespace engine {

DESCRIBE(PoolMark, BASE(Component));

GoPool::GoPool(const SceneObject& prefab, SceneObject* parent, int quantity, Created created)
    : _prefab(&prefab), _parent(parent), _created(std::move(created)) {
    Prewarm(quantity);
}

void GoPool::Prewarm(int quantity) {
    std::erase(_free, nullptr);
    while (FreeCount() < quantity) {
        SceneObject& made = Make();
        made.GetComponent<PoolMark>()->_isFree = true;
        // New ones go to the front while TakeFree takes from the back, so those that came back are
        // reused first.
        _free.insert(_free.begin(), &made);
    }
}

SceneObject& GoPool::Make() {
    SceneObject& made = _prefab->Clone(_parent.Get());
    auto& mark = made.AddComponent<PoolMark>();
    mark._pool = this;
    mark._item = made.GetComponent<IPoolItem>();
    _created(made);
    if (mark._item) {
        base::Guard([&] { mark._item->OnInstantiate(); });
    } else {
        made.SetActive(false);
    }
    return made;
}

SceneObject* GoPool::TakeFree() {
    while (!_free.empty()) {
        SceneObject* last = _free.back().Get();
        _free.pop_back();
        if (last) return last;
    }
    return nullptr;
}

SceneObject& GoPool::Spawn(float releaseAfter) {
    SceneObject* free = TakeFree();
    SceneObject& object = free ? *free : Make();
    auto& mark = *object.GetComponent<PoolMark>();
    mark._isFree = false;
    std::erase(_spawned, nullptr);
    _spawned.push_back(&object);
    // The timer is stored before OnSpawn runs, so a hook that releases its object at once also
    // stops the timer.
    if (releaseAfter > 0) {
        mark._release =
            Tween::Wait(releaseAfter).SetOwner(&object).OnComplete(&mark, [&object] { ReleaseToPool(&object); });
    }
    if (mark._item) {
        base::Guard([&] { mark._item->OnSpawn(); });
    } else {
        object.SetActive(true);
    }
    return object;
}

void GoPool::Release(SceneObject& object) {
    auto* mark = object.GetComponent<PoolMark>();
    // The _isFree check keeps an object from entering _free twice, which would hand it to two
    // users.
    if (!mark || mark->_pool != this || mark->_isFree) return;
    mark->_isFree = true;
    // A timer left running could end the object's next use early.
    mark->_release.Kill();
    std::erase(_spawned, &object);
    _free.push_back(&object);
    if (mark->_item) {
        base::Guard([&] { mark->_item->OnRelease(); });
    } else {
        object.SetActive(false);
    }
}

void GoPool::ForceReleaseAll() {
    // Walks a copy, because Release erases from _spawned.
    for (const auto& object : std::vector(_spawned)) {
        if (object) Release(*object);
    }
}

void GoPool::Cleanup() {
    for (const auto& object : std::exchange(_free, {})) {
        if (!object) continue;
        object->SetActive(false);
        object->Destroy();
    }
}

void GoPool::ReleaseToPool(SceneObject* object) {
    if (!object) return;
    auto* mark = object->GetComponent<PoolMark>();
    // When the pool is gone the mark is still there but its _pool is null, so the object is
    // destroyed without a log entry.
    if (mark && mark->_pool) return mark->_pool->Release(*object);
    if (!mark) base::LogError("{} came from no pool and is destroyed", object->Path());
    object->Destroy();
}

}  // namespace engine
