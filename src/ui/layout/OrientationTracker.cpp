/*
 * Turns raw sensor readings into one orientation that others can ask for or hear of through an
 * event. Init decides once whether this device takes part; after that Update follows Sensor while
 * a fitting screen is shown, and a change to another screen goes back to Portrait.
 */
#include "ui/layout/OrientationTracker.h"

#include "base/Frame.h"
#include "engine/scene/Screen.h"

namespace Zelk {

using enum DeviceOrientation;
using engine::Pi;

namespace {

constexpr float maxAspectRatio = 1.6f;
constexpr ScreenType followingScreens = ScreenType::Levels | ScreenType::Map;

int QuarterTurns(DeviceOrientation orientation) {
    return orientation == PortraitUpsideDown ? 2 : (orientation == LandscapeRight) - (orientation == LandscapeLeft);
}

}  // namespace

float IOrientationTracker::GetAngleOfRotationFromTo(DeviceOrientation from, DeviceOrientation to) {
    const int turns = QuarterTurns(to) - QuarterTurns(from);
    // Three quarters one way are one quarter the other way: LandscapeLeft to PortraitUpsideDown is
    // 2 - (-1) = 3, which becomes -1.
    return float(turns > 2 ? turns - 4 : turns < -2 ? turns + 4 : turns) * Pi / 2;
}

bool IOrientationTracker::IsRotationFlip(DeviceOrientation from, DeviceOrientation to) {
    return std::abs(QuarterTurns(to) - QuarterTurns(from)) == 2;
}

engine::Vec2 IOrientationTracker::GetOrientationRotatedVector(engine::Vec2 vector, bool inverseLandscape) const {
    const DeviceOrientation orientation = GetCurrentDeviceOrientation();
    if (orientation == Portrait) return vector;
    const engine::Vec2 turned = vector.Rotated(90 * float(QuarterTurns(orientation)));
    return inverseLandscape && IsLandscape(orientation) ? engine::Vec2{turned.x, -turned.y} : turned;
}

void OrientationTracker::Init(IScreensManager& screens) {
    const engine::Vec2 pixels = engine::Screen::PixelSize();
    // Upright, 1536 × 2048 pixels give 1.33 and are followed, 1080 × 1920 give 1.78 and are not.
    // The two flags count only here, so they must be set before Init.
    _isEnabled = (pixels.y / pixels.x < maxAspectRatio || forceDebugEnable) && !forceDisableEveryWhere;
    screens.OnScreenChanged.Add(this, &OrientationTracker::OnScreenChanged);
    base::Frame::Update.Add(this, &OrientationTracker::Update);
}

void OrientationTracker::Update() {
    if (!_isEnabled || !_screenFollows || Sensor == _lastDeviceOrientation) return;
    if (Sensor > FaceDown) return base::LogError("Unhandled Device Orientation: {}", base::ToText(Sensor));
    // FaceUp, FaceDown and Unknown leave the last orientation in force. The checks rely on the
    // order of the enum.
    if (Sensor < Portrait || Sensor > LandscapeRight) return;
    // Stored before the event goes out, so listeners that ask the tracker get the new value.
    OrientationChanged.Guarded(_lastDeviceOrientation = Sensor);
}

void OrientationTracker::OnScreenChanged(ScreenType screen, ScreensController*) {
    _screenFollows = HasAny(followingScreens, screen);
    if (!_screenFollows) OrientationChanged.Guarded(_lastDeviceOrientation = Portrait);
}

}  // namespace Zelk
