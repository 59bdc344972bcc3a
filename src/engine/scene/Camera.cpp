/*
 * Lists the cameras that are on and turns places between world and screen. Join and Leave fill the
 * list as components are switched on and off, and All orders it when asked. Projection is worked
 * out anew from the public fields at each call, so a changed field counts at once.
 */
#include "engine/scene/Camera.h"

#include "engine/draw/RenderTarget.h"
#include "engine/scene/Screen.h"

#include <algorithm>

namespace engine {

DESCRIBE(Camera, BASE(Component), FIELD(perspective), FIELD(fieldOfView), FIELD(size), FIELD(near), FIELD(far),
         FIELD(depth), FIELD(layers), FIELD(background));

namespace {
std::vector<Camera*> cameras;
}

void Camera::Join() { cameras.push_back(this); }

void Camera::Leave() { std::erase(cameras, this); }

const std::vector<Camera*>& Camera::All() {
    auto before = [](const Camera* a, const Camera* b) { return a->depth < b->depth; };
    // Depth can change without notice, so the order is checked at each call. The stable sort keeps
    // cameras of equal depth from changing places.
    if (!std::is_sorted(cameras.begin(), cameras.end(), before))
        std::stable_sort(cameras.begin(), cameras.end(), before);
    return cameras;
}

Camera* Camera::Main() { return All().empty() ? nullptr : cameras.front(); }

float Camera::Aspect() const {
    Vec2 size = target ? target->Picture()->Size() : Screen::Size();
    return size.x / size.y;
}

Matrix Camera::Projection() const {
    if (perspective) return Matrix::Perspective(fieldOfView, Aspect(), near, far);
    // On a screen 600 points high, size 0 gives half = 300, so one unit of the world is one point.
    float half = size > 0 ? size : Screen::Size().y / 2;
    return Matrix::Orthographic(Rect::Centred({}, Vec2{half * Aspect(), half} * 2), -far, far);
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
    Vec3 seen = View().Point(world);
    Vec3 place = Projection().Project(seen);
    return Vec3(Screen::Area().At({place.x / 2 + 0.5f, place.y / 2 + 0.5f}), seen.z);
}

Ray Camera::ScreenRay(Vec2 screen) const {
    Vec2 place = screen / Screen::Size() * 2 - Vec2{1, 1};
    const Matrix& world = Owner().ToWorld();
    if (!perspective) {
        float half = size > 0 ? size : Screen::Size().y / 2;
        return {world.Point({place.x * half * Aspect(), place.y * half}), world.Direction({0, 0, 1}).Normalized()};
    }
    float slope = std::tan(Radians(fieldOfView / 2));
    Vec3 forward{place.x * slope * Aspect(), place.y * slope, 1};
    return {world.Position(), world.Direction(forward).Normalized()};
}

Vec3 Camera::ScreenToWorld(Vec3 screen) const {
    Ray ray = ScreenRay(screen.Xy());
    // The z is counted straight ahead, not along the slanted ray. At 60 degrees off the axis
    // straight is 0.5, so a z of 10 lies 20 along the ray.
    float straight = ray.direction.Dot(Owner().ToWorld().Direction({0, 0, 1}).Normalized());
    return ray.At(screen.z / straight);
}

std::array<Plane, 6> Camera::Planes() const {
    Matrix all = Projection() * View();
    // Inside, -w < x < w holds after the matrix, so w + x > 0, row 3 plus row 0, is the left
    // plane. Dividing by the normal's length makes Side a distance in world units.
    auto row = [&](int i) { return Vec4{all.m[i], all.m[i + 4], all.m[i + 8], all.m[i + 12]}; };
    auto plane = [](const Vec4& v) {
        Vec3 normal{v.x, v.y, v.z};
        float length = normal.Length();
        return Plane{normal / length, v.w / length};
    };
    return {plane(row(3) + row(0)), plane(row(3) - row(0)), plane(row(3) + row(1)),
            plane(row(3) - row(1)), plane(row(3) + row(2)), plane(row(3) - row(2))};
}

uint32_t Camera::LayerBits() const {
    uint32_t bits = layers.empty() ? ~0u : 0;
    for (const Layer& layer : layers) bits |= layer.Bit();
    return bits;
}

CameraView Camera::GetView() const {
    return {View(), Projection(), target ? Rect{0, 0, 1, 1} : Screen::Viewport(), background, LayerBits(), target};
}

}  // namespace engine
