#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"

namespace engine {

// A component that wants to know when its pooled object is made, handed out and taken back.
class IPoolItem {
public:
    virtual ~IPoolItem() = default;
    virtual void OnInstantiate() {}
    virtual void OnSpawn() {}
    virtual void OnRelease() {}
};

// Objects of one template that are used again and again: effects, tiles, rows.
//
//     GoPool sparks(*Asset<Template>("fx/Spark"), &layer, 10);
//     SceneObject& spark = sparks.Spawn(1.5f);                 // goes back by itself after so many seconds
//
// The last one that came back is the first to be used again. An object with an IPoolItem decides in its hooks what is
// switched on and off; any other is switched as a whole. All of them belong to the scene: the pool notices when one is
// destroyed, and they stay when the pool goes.
class GoPool : public base::Object {
public:
    using Created = base::Delegate<SceneObject&>;  // called for each new one, before its OnInstantiate

    GoPool(const SceneObject& prefab, SceneObject* parent, int quantity = 0, Created created = {});
    GoPool(const Template& prefab, SceneObject* parent, int quantity = 0, Created created = {})
        : GoPool(prefab.Model(), parent, quantity, std::move(created)) {}

    const SceneObject& Prefab() const { return *_prefab; }
    // Makes new ones until at least so many are free.
    void Prewarm(int quantity);
    SceneObject& Spawn(float releaseAfter = 0);
    template <class T>
    T& Spawn(float releaseAfter = 0) {
        SceneObject& object = Spawn(releaseAfter);
        if (T* found = object.GetComponent<T>()) return *found;
        throw base::BadCall(object.Path() + " is no " + base::TypeName(typeid(T)));
    }
    // Nothing happens to one that is free already, or is not of this pool.
    void Release(SceneObject& object);
    void ForceReleaseAll();
    // Destroys those that are free.
    void Cleanup();

    int FreeCount() const {
        return int(std::count_if(_free.begin(), _free.end(), [](auto& object) { return bool(object); }));
    }

    // Back to whichever pool it came from. Null is ignored; one that came from none is logged and destroyed.
    static void ReleaseToPool(SceneObject* object);

private:
    SceneObject& Make();
    SceneObject* TakeFree();

    base::Ref<const SceneObject> _prefab;
    base::Ref<SceneObject> _parent;
    Created _created;
    std::vector<base::Ref<SceneObject>> _free;  // the last one first
    std::vector<base::Ref<SceneObject>> _spawned;
};

// Notes on an object which pool it is from.
class PoolMark : public Component {
public:
    DESCRIBED;

private:
    friend class GoPool;
    base::Ref<GoPool> _pool;
    IPoolItem* _item = nullptr;
    bool _isFree = false;
    Tween _release;
};

}  // namespace engine
