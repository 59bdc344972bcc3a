#pragma once

#include "base/OrderedMap.h"
#include "engine/motion/Skeleton.h"

#include <functional>

namespace Zelk {

// Something that moves by itself, for a flying thing to hold on to.
struct FollowingTransform {
    base::Ref<engine::SceneObject> Transform;
    base::Delegate<float> Start;  // with the seconds that the flight is to take
    base::Delegate<> End;
};

// A way through a view that somebody has laid out, for things that fly. It can be found by its id while it exists.
class ITransformDrivenPathHolder : public engine::Component {
public:
    DESCRIBED;
    const std::string& PathUid() const { return _transformDrivenPathUid; }
    virtual bool IsBlocked() const { return false; }  // flights had better wait
    virtual std::vector<engine::Vec3> GetWaypointPositions() const = 0;
    virtual std::optional<FollowingTransform> GetFollowingTransform() { return {}; }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    std::string _transformDrivenPathUid;
};

// All such ways. Of several with one id the latest answers, and when one of them goes, the id goes.
class TransformDrivenPathsRegister {
public:
    static void Add(ITransformDrivenPathHolder& holder);
    static void Remove(const ITransformDrivenPathHolder& holder);

    // An unknown id is logged, and has nothing.
    static ITransformDrivenPathHolder* GetPathHolder(const std::string& pathUid);
    static std::vector<engine::Vec3> GetPositions(const std::string& pathUid);
    static std::optional<FollowingTransform> GetFollowingTransform(const std::string& pathUid);
    static bool IsBlocked(const std::string& pathUid);

private:
    static inline base::OrderedMap<std::string, std::vector<base::Ref<ITransformDrivenPathHolder>>> ContentDict;
};

// A way from one marker to the next.
class TransformDrivenPathHolder : public ITransformDrivenPathHolder {
public:
    DESCRIBED;
    void Init(std::function<bool()> checkBlocked) { _checkBlocked = std::move(checkBlocked); }
    bool IsBlocked() const override { return _checkBlocked && _checkBlocked(); }
    std::vector<engine::Vec3> GetWaypointPositions() const override;

protected:
    std::vector<base::Ref<engine::SceneObject>> _waypointTransforms;

private:
    std::function<bool()> _checkBlocked;
};

// One whose end is known only while the game runs.
class StoryModalTransformDrivenPathHolder : public TransformDrivenPathHolder {
public:
    DESCRIBED;
    void SetAsLastWayPoint(engine::SceneObject& end);
};

// A way that is animated: a bone of a figure travels from the figure's origin to `_length` on its right. The figure is
// turned and scaled so that this leads from any start to any end.
class SpineDrivenPathHolder : public ITransformDrivenPathHolder {
public:
    DESCRIBED;
    base::Event<> OnComplete;  // of the next flight only

    void SetPositions(engine::Vec3 start, engine::Vec3 end);
    void SetEndPosition(engine::Vec3 end) { SetPositions(_skeletonGraphic->Owner().Position(), end); }
    std::vector<engine::Vec3> GetWaypointPositions() const override;
    std::optional<FollowingTransform> GetFollowingTransform() override;

private:
    void StartFlight(float duration);
    void EndFlight();
    void Complete(const std::string&) { std::exchange(OnComplete, {}).Guarded(); }

    base::Ref<engine::Skeleton> _skeletonGraphic;  // below this, and switched on only during a flight
    base::Ref<engine::SceneObject> _targetBone;    // follows the bone
    std::string _animationName;
    float _length = 1000;
};

// Gives each card the next of several ways to the collection, so that they do not fly in a line.
class CardsRewardAnimation : public engine::Component {
public:
    DESCRIBED;
    SpineDrivenPathHolder& GetCardPath(engine::Vec3 start);

private:
    base::Ref<engine::SceneObject> _collectionPositionHolder;
    std::vector<base::Ref<SpineDrivenPathHolder>> _cardFlyPathCurveHolders;
    size_t _index = 0;
};

}  // namespace Zelk
