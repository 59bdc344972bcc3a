/*
 * Keeps an object's local place and derives its world matrix when asked. Setters change the local
 * values and mark the object and all below it as moved; ToWorld() then computes the matrix once
 * and keeps it until the next mark. World setters convert through the parent and use the local
 * ones.
 */
#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"

namespace engine {

Vec3 SceneObject::LocalPosition() const {
    if (_rect) _rect->Update();
    return _position;
}

void SceneObject::SetLocalPosition(Vec3 position) {
    Vec3 before = LocalPosition();
    if (position == before) return;
    // The rectangle gets the difference: from {10, 5} to {12, 5} it is shifted by {2, 0}.
    if (_rect) _rect->Shift(position.Xy() - before.Xy());
    _position = position;
    MarkMoved();
}

void SceneObject::SetLocalRotation(const Quaternion& rotation) {
    _rotation = rotation;
    _angles = rotation.ToEuler();
    MarkMoved();
}

void SceneObject::SetLocalAngles(Vec3 degrees) {
    if (degrees == _angles) return;
    _angles = degrees;
    _rotation = Quaternion::Euler(degrees);
    MarkMoved();
}

void SceneObject::SetLocalScale(Vec3 scale) {
    if (scale == _scale) return;
    _scale = scale;
    MarkMoved();
}

void SceneObject::MarkMoved() {
    // If this one is marked, those below are too, because ToWorld() brings the parents up to date
    // before it clears a mark.
    if (_moved) return;
    _moved = true;
    for (auto* child : _children) child->MarkMoved();
}

const Matrix& SceneObject::ToWorld() const {
    // Comes before the test of _moved, as updating the rectangle can change the position.
    if (_rect) _rect->Update();
    if (!_moved) return _toWorld;
    Matrix local = Matrix::Transform(_position, _rotation, _scale);
    _toWorld = _parent ? _parent->ToWorld() * local : local;
    _moved = false;
    return _toWorld;
}

void SceneObject::SetPosition(Vec3 position) {
    SetLocalPosition(_parent ? _parent->ToLocal().Point(position) : position);
}

Quaternion SceneObject::Rotation() const { return _parent ? _parent->Rotation() * _rotation : _rotation; }

void SceneObject::SetRotation(const Quaternion& rotation) {
    SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}

// What is left of the matrix when the rotation is taken out; mirrored axes come out negative.
Vec3 SceneObject::WorldScale() const {
    if (!_parent) return _scale;
    const Matrix& world = ToWorld();
    Quaternion back = Rotation().Inverse();
    // Without rotation, a scale of 3 under a parent of 2 gives 6.
    return {(back * world.Direction({1, 0, 0})).x, (back * world.Direction({0, 1, 0})).y,
            (back * world.Direction({0, 0, 1})).z};
}

}  // namespace engine
