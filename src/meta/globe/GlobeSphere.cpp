/*
 * Draws the earth as a mesh of latitude and longitude corners, and converts between places on it
 * and points of its rectangle. The work is done in the eye's frame, where the eye sits on the z
 * axis at distance: Project and Draw turn directions into it by the inverse of Eye(), and
 * DirectionAt turns its hit back by Eye(). All three use the same focal length, so pictures and
 * taps agree with the drawn ball.
 */
#include "meta/globe/GlobeSphere.h"

#include "engine/assets/LatePictures.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

DESCRIBE(GlobeSphere, BASE(engine::Graphic), FIELD(map), FIELD(tilt), FIELD(distance));

GlobeAngles GlobeAngles::OfMarker(engine::Vec3 point) {
    const engine::Vec3 unit = point.Normalized();
    // A point at (0, 0.6, 0.8) gives a yaw of 0 and a pitch of about -31, where the arcsine would
    // give -37.
    return {engine::Degrees(std::atan2(unit.x, unit.z)), -engine::Degrees(std::atan(unit.y))};
}

engine::Vec3 GlobeSphere::DirectionOf(float latitude, float longitude) const {
    // Longitude is negated because x points to the eye's left, and latitude because a positive
    // pitch turns the direction down.
    return engine::Quaternion::Euler(tilt) * GlobeAngles{-longitude, -latitude}.Direction();
}

// That with which the ball's outline touches the rectangle.
float GlobeSphere::FocalLength() const { return Owner().Rect()->Size().x / 2 * std::sqrt(distance * distance - 1); }

// The eye looks against z, so x points to its left.
static engine::Vec2 InPerspective(engine::Vec3 turned, float focalLength, float distance) {
    return engine::Vec2{-turned.x, turned.y} * (focalLength / (distance - turned.z));
}

engine::Vec2 GlobeSphere::Project(engine::Vec3 direction) const {
    return InPerspective(Eye().Inverse() * direction, FocalLength(), distance);
}

std::optional<engine::Vec3> GlobeSphere::DirectionAt(engine::Vec2 point) const {
    const engine::Vec3 eye{0, 0, distance}, ray = engine::Vec3{-point.x, point.y, -FocalLength()}.Normalized();
    // Goes to the ray's nearest point to the centre, then back half a chord to the near side. For
    // the middle of the ball at distance 7 that is 7 - 1 = 6 along the ray, at (0, 0, 1).
    const float toNearest = -eye.Dot(ray), halfChordSquared = 1 - (eye + ray * toNearest).LengthSquared();
    if (halfChordSquared < 0) return std::nullopt;
    return Eye() * (eye + ray * (toNearest - std::sqrt(halfChordSquared)));
}

void GlobeSphere::OnEnable() { _shownMap = engine::LatePictures::TextureOf(map); }

void GlobeSphere::Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) {
    // The extra column repeats the first meridian, since the seam needs both edges of the map. The
    // 73 * 37 = 2701 corners fit into uint16_t.
    constexpr int columns = 72, rows = 36, stride = columns + 1;
    const auto shareOf = [](size_t corner) {
        return engine::Vec2{float(corner % stride) / columns, float(corner / stride) / rows};
    };
    if (!map) return;
    // Filled at the first draw and kept, so tilt has to be set before that.
    while (_corners.size() < stride * (rows + 1)) {
        const engine::Vec2 share = shareOf(_corners.size());
        _corners.push_back(DirectionOf(share.y * 180 - 90, share.x * 360 - 180));
    }
    const engine::Matrix turn = engine::Matrix::Transform({}, Eye().Inverse(), {1, 1, 1});
    _turned.clear();
    for (const engine::Vec3 corner : _corners) _turned.push_back(turn.Direction(corner));

    // There is no depth buffer, so what lies on the far side is left out.
    _triangles.clear();
    for (int corner = 0; corner < stride * rows; corner++) {
        const int right = corner + 1, above = corner + stride, across = above + 1;
        // A point is seen if its z exceeds 1 / distance. Two opposite corners are tested by their
        // sum, with 0.02 of slack for quads on the outline. The last column has no right neighbour
        // to form a quad with.
        if (corner % stride == columns || _turned[size_t(corner)].z + _turned[size_t(across)].z < 2 / distance - 0.02f)
            continue;
        for (const int one : {corner, above, across, corner, across, right}) _triangles.push_back(uint16_t(one));
    }

    // Given in the eye's frame, so the light stays in place on the screen while the globe turns.
    const engine::Vec3 sun = engine::Vec3{0.45f, 0.5f, 0.74f}.Normalized();
    const engine::Color night{0.3f, 0.34f, 0.66f};
    const engine::Rect uv = map->Uv();
    const float focalLength = FocalLength();
    const engine::Vec2 middle = Owner().Rect()->Rect().Centre();
    const engine::Matrix& toWorld = Owner().ToWorld();
    const auto vertices = pass.renderer->DrawMesh(int(_corners.size()), _triangles, map->texture.get(), style);
    for (size_t corner = 0; corner < vertices.size(); corner++) {
        const float light = engine::InverseLerp(-0.25f, 0.7f, _turned[corner].Dot(sun));
        vertices[corner].position = toWorld.Point(middle + InPerspective(_turned[corner], focalLength, distance));
        vertices[corner].uv = uv.At(shareOf(corner));
        vertices[corner].color =
            (engine::Color::Unpacked(vertices[corner].color) * engine::Lerp(night, engine::White, light)).Packed();
    }
}

}  // namespace Zelk
