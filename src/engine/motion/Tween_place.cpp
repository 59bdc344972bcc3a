/*
 * Makes tweens for where a scene object is, how large it is and how it is turned. Most pair a
 * getter and a setter of the object, or of its rectangle, and leave the sums to Tween::Value;
 * rotation has a motion of its own because angles wrap round. The start is read when the tween
 * begins, not when it is made.
 */
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"

namespace engine {

namespace {

// A property of a scene object, by the names of its two methods.
template <class T, class Get, class Set>
Tween OfObject(SceneObject& object, Get get, Set set, T to, float seconds) {
    return Tween::Value(
        &object, [&object, get] { return T((object.*get)()); },
        [&object, set](const T& value) { (object.*set)(value); }, to, seconds);
}

template <class Get, class Set>
Tween OfRect(SceneObject& object, Get get, Set set, Vec2 to, float seconds) {
    RectTransform* rect = object.Rect();
    // Fails here, where the tween is made, rather than later in some frame.
    if (!rect) throw base::BadCall(object.Path() + " has no rectangle");
    return Tween::Value(
        &object, [rect, get] { return (rect->*get)(); }, [rect, set](Vec2 value) { (rect->*set)(value); }, to, seconds);
}

// Angles go the shorter way, unless they are added.
class Turning final : public TweenMotion {
public:
    Turning(SceneObject& object, Vec3 to) : _object(object), _to(to) {}
    void Begin(bool relative) override {
        _from = _object.LocalAngles();
        // From 350 to 10 this is a turn by 20, where plain numbers would go back by 340. A
        // relative turn is taken as given, so 720 makes two full rounds.
        _by = relative ? _to : Vec3(DeltaAngle(_from.x, _to.x), DeltaAngle(_from.y, _to.y), DeltaAngle(_from.z, _to.z));
    }
    // The end is start plus turn, so the example above sets 370, not 10.
    void Apply(float share) override { _object.SetLocalAngles(_from + _by * share); }

private:
    SceneObject& _object;
    Vec3 _from, _to, _by;
};

}  // namespace

Tween Tween::Move(SceneObject& object, Vec3 to, float seconds) {
    return OfObject(object, &SceneObject::Position, &SceneObject::SetPosition, to, seconds);
}

Tween Tween::MoveLocal(SceneObject& object, Vec3 to, float seconds) {
    return OfObject(object, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, to, seconds);
}

Tween Tween::MoveLocalX(SceneObject& object, float to, float seconds) {
    const auto set = [&object](float x) {
        // Read anew at every step, so that tweens of x and y can run on one object together, each
        // keeping what the other has set.
        const Vec3 place = object.LocalPosition();
        object.SetLocalPosition({x, place.y, place.z});
    };
    return Value(&object, [&object] { return object.LocalPosition().x; }, set, to, seconds);
}

Tween Tween::MoveLocalY(SceneObject& object, float to, float seconds) {
    const auto set = [&object](float y) {
        const Vec3 place = object.LocalPosition();
        object.SetLocalPosition({place.x, y, place.z});
    };
    return Value(&object, [&object] { return object.LocalPosition().y; }, set, to, seconds);
}

Tween Tween::MoveAnchored(SceneObject& object, Vec2 to, float seconds) {
    // Measured by the rectangle's anchor, so it throws for objects that have none.
    return OfRect(object, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, to, seconds);
}

Tween Tween::Resize(SceneObject& object, Vec2 sizeDelta, float seconds) {
    return OfRect(object, &RectTransform::SizeDelta, &RectTransform::SetSizeDelta, sizeDelta, seconds);
}

Tween Tween::Scale(SceneObject& object, Vec3 to, float seconds) {
    return OfObject(object, &SceneObject::LocalScale, &SceneObject::SetLocalScale, to, seconds);
}

Tween Tween::Rotate(SceneObject& object, Vec3 degrees, float seconds) {
    return Make(&object, std::make_unique<Turning>(object, degrees), seconds);
}

}  // namespace engine
