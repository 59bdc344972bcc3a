#pragma once

#include "engine/scene/Camera.h"
#include "engine/ui/RectTransform.h"
#include "ui/layout/OrientationTracker.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Turns its children with the device, and scales them so that what fitted upright fits sideways. One turn at a time.
class OrientationRotator : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    static constexpr float Duration = 0.5f;

    // From Current to Target.
    virtual void RotateAction(bool instant);
    DeviceOrientation Current() const { return _currentDeviceRotation; }
    DeviceOrientation Target() const;
    float AngleFrom(DeviceOrientation from) const;                     // in degrees
    float ScaleFrom(DeviceOrientation from, engine::Vec2 room) const;  // for something that fills that room
    void RotatePanel(engine::SceneObject& panel, DeviceOrientation from, bool instant);

    void InitWithContextInternal(IContext& context) override { _tracker = context.Find<IOrientationTracker>(); }
    void OnEnable() override;
    void OnUpdate() override { Refresh(false); }

private:
    using Objects = std::vector<base::Ref<engine::SceneObject>>;
    void Refresh(bool instant);
    void RotateNewPanels(DeviceOrientation from, bool instant);

    Objects _objectsToRotate;  // none: all children
    Objects _objectsToPreventRotation;
    Objects _objectsToPreventReanchoring;  // these turn where they stand

    base::Ref<IOrientationTracker> _tracker;
    DeviceOrientation _currentDeviceRotation = DeviceOrientation::Portrait;
    Objects _rotatedChildren;
    bool _inTransition = false;
};

// Turns a camera against the device, and widens its view as far as the panels shrink.
class CameraOrientationRotator : public OrientationRotator {
public:
    DESCRIBED;

protected:
    void RotateAction(bool instant) override;
    void TurnCamera(bool instant);

    base::Ref<engine::Camera> _camera;
};

// For a camera whose zoom is the map's business: that multiplies it with FieldOfViewScale.
class MapCameraOrientationRotator : public CameraOrientationRotator {
public:
    DESCRIBED;
    float FieldOfViewScale() const;

protected:
    void RotateAction(bool instant) override { TurnCamera(instant); }
};

// Turns one panel, and covers what is beside it in landscape while a tutorial asks for that.
class LandscapeOrientationOverlay : public OrientationRotator {
public:
    DESCRIBED;
    void SetTutorialForce(bool force);

protected:
    void OnStart() override;
    void RotateAction(bool instant) override;

private:
    base::Ref<engine::SceneObject> _holder, _frameHolder;
    base::Ref<engine::RectTransform> _leftFrame, _rightFrame;
    float _defaultWidth = 2200;
    bool _tutorialForce = false;
};

}  // namespace Zelk
