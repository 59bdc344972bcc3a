#pragma once

#include "engine/ui/CanvasPart.h"

namespace Zelk {

// A place on a globe, or whence it is looked at, in degrees.
struct GlobeAngles {
    float yaw = 0, pitch = 0;

    // Of a city's MarkerPoint. The pitch is the tangent's angle, not the sine's, so it stays within 45 degrees.
    static GlobeAngles OfMarker(engine::Vec3 point);
    engine::Vec3 Direction() const { return engine::Quaternion::Euler({pitch, yaw, 0}) * engine::Vec3{0, 0, 1}; }
};

// The earth as a lit ball that fills its rectangle: the view "globe/Earth". Places on it are directions from its
// centre.
class GlobeSphere : public engine::Graphic {
public:
    DESCRIBED;
    engine::Asset<engine::Sprite> map;  // longitudes from left to right, latitudes from bottom to top
    engine::Vec3 tilt;                  // of its axis, which brings northern cities within reach of the markers
    GlobeAngles from;
    float distance = 7;  // of the eye from the centre, in radii

    engine::Vec3 DirectionOf(float latitude, float longitude) const;
    // 1 for the place in the middle of the ball, less towards its edge, negative far behind it.
    float Facing(engine::Vec3 direction) const { return direction.Dot(from.Direction()); }
    bool IsSeen(engine::Vec3 direction) const { return Facing(direction) > 1 / distance; }
    engine::Vec2 Project(engine::Vec3 direction) const;                 // from the middle of the rectangle
    std::optional<engine::Vec3> DirectionAt(engine::Vec2 point) const;  // the way back; nothing beside the ball

protected:
    void OnEnable() override;
    void OnDisable() override { _shownMap = nullptr; }
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;

private:
    engine::Quaternion Eye() const { return engine::Quaternion::Euler({from.pitch, from.yaw, 0}); }
    float FocalLength() const;

    std::shared_ptr<engine::Texture> _shownMap;  // a change of screens frees the large pictures that nobody holds
    std::vector<engine::Vec3> _corners, _turned;
    std::vector<uint16_t> _triangles;
};

}  // namespace Zelk
