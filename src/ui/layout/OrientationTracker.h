#pragma once

#include "base/Enum.h"
#include "core/context/IContext.h"
#include "engine/Math.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

ENUM(DeviceOrientation, Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, FaceUp, FaceDown);

constexpr bool IsLandscape(DeviceOrientation orientation) {
    return orientation == DeviceOrientation::LandscapeLeft || orientation == DeviceOrientation::LandscapeRight;
}

// The screen itself never turns. On a tablet, levels and maps turn their parts instead: see OrientationRotator.
class IOrientationTracker {
public:
    virtual ~IOrientationTracker() = default;

    base::Event<DeviceOrientation> OrientationChanged;
    // The one in force: always one of the four upright ones, and Portrait wherever the device is not followed.
    virtual DeviceOrientation GetCurrentDeviceOrientation() const = 0;

    static float GetAngleOfRotationFromTo(DeviceOrientation from, DeviceOrientation to);  // in radians, the shorter way
    static bool IsRotationFlip(DeviceOrientation from, DeviceOrientation to);
    // A movement on the screen, as the player who holds the device means it.
    engine::Vec2 GetOrientationRotatedVector(engine::Vec2 vector, bool inverseLandscape) const;
    engine::Vec2 Gravity() const { return GetOrientationRotatedVector({0, -9.81f}, false); }
};

class OrientationTracker : public base::Service, public IOrientationTracker, public IContextInitializable {
public:
    // How the device lies. Whoever has a sensor for that writes it here.
    static inline DeviceOrientation Sensor = DeviceOrientation::Unknown;
    bool forceDebugEnable = false, forceDisableEveryWhere = false;

    void InitializeByContext(IContext& context) override { Init(*context.Resolve<IScreensManager>()); }
    void Init(IScreensManager& screens);
    bool IsEnabled() const { return _isEnabled; }  // on this device
    DeviceOrientation GetCurrentDeviceOrientation() const override { return _lastDeviceOrientation; }

private:
    void Update();
    void OnScreenChanged(ScreenType screen, ScreensController*);

    bool _isEnabled = false, _screenFollows = false;
    DeviceOrientation _lastDeviceOrientation = DeviceOrientation::Portrait;
};

}  // namespace Zelk
