#pragma once

#include "engine/draw/Renderer.h"
#include "engine/scene/Layer.h"
#include "engine/scene/SceneObject.h"

#include <array>

namespace engine {

struct Ray {
    Vec3 origin, direction;
    Vec3 At(float distance) const { return origin + direction * distance; }
    // Where it meets the plane of that depth. A ray along the plane stays where it is.
    Vec3 AtDepth(float z) const { return direction.z != 0 ? At((z - origin.z) / direction.z) : origin; }
};

// Points p with normal · p + distance > 0 are on its inner side.
struct Plane {
    Vec3 normal;
    float distance = 0;
    float Side(Vec3 point) const { return normal.Dot(point) + distance; }
};

// Shows the scene from its object's place, looking along that one's z. Cameras draw one over the other, by depth.
class Camera : public Component {
public:
    DESCRIBED;

    bool perspective = false;
    float fieldOfView = 60;       // the vertical angle, for perspective
    float size = 0;               // half of the height that it sees, without perspective; 0: the screen's in points
    float near = 1, far = 10000;  // for perspective
    float depth = 0;
    std::vector<Layer> layers;        // what it sees; nothing named: all
    std::optional<Color> background;  // fills the screen first

    // Where a picture of the world is drawn instead of the screen.
    RenderTarget* target = nullptr;

    // Screen points are in points; their z is the distance from the camera.
    Vec3 WorldToScreen(Vec3 world) const;
    Vec3 ScreenToWorld(Vec3 screen) const;
    Ray ScreenRay(Vec2 screen) const;
    Matrix View() const { return Owner().ToLocal(); }
    Matrix Projection() const;
    // Left, right, bottom, top, near, far.
    std::array<Plane, 6> Planes() const;
    bool Sees(int layer) const { return LayerBits() >> layer & 1; }

    CameraView GetView() const;
    // Those that are on, from back to front.
    static const std::vector<Camera*>& All();
    // The first one; null if there is none.
    static Camera* Main();

protected:
    void Join() override;
    void Leave() override;

private:
    uint32_t LayerBits() const;
    float Aspect() const;
};

}  // namespace engine
