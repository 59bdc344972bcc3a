#pragma once

#include "engine/scene/Component.h"
#include "meta/globe/GlobeSphere.h"

namespace Zelk {

// The eye that circles the globe: it eases towards a yaw, a pitch and a distance, and sizes the ball by that.
class GlobeRotation : public engine::Component {
public:
    DESCRIBED;
    enum class MoveType { None, IdleRotation, Rotation, GoingToCoordinates };

    base::Event<> onBeginIdle, onEndIdle;         // idle spinning counts as rest
    base::Event<const std::string&> onMoveEnded;  // a tagged move has arrived, or another has taken its place

    void Reset(GlobeAngles from = {});  // at rest, and as far away as it gets
    GlobeAngles Angles() const { return {_yaw.value, _pitch.value}; }
    GlobeAngles Target() const { return {_yaw.target, _pitch.target}; }
    bool IsOnItsWay() const { return _isDirty && _moveType != MoveType::IdleRotation; }
    float Zoom() const { return _zoom.value; }

    void GoToCoordinates(GlobeAngles to, std::string moveTag) {
        GoToCoordinatesWithSpeed(to, _smoothTime, std::move(moveTag));
    }
    void GoToCoordinatesWithSpeed(GlobeAngles to, engine::Vec2 smoothTimes, std::string moveTag);  // of yaw and pitch
    void AddRotation(float yaw, float pitch, float inertia);
    void SetIdleRotation(float yaw) { TurnTo(yaw, MoveType::IdleRotation); }

    void AddZoom(float delta) { ZoomTo(_zoom.target - delta, _zoomSmoothTime); }
    void RestoreZoom() { ZoomTo(_minZoom, _zoomRestoreTime); }
    void ZoomIn(float zoom) { ZoomTo(zoom, _zoomInTime); }

protected:
    void OnUpdate() override;

private:
    // A number that follows its target without overshooting.
    struct Eased {
        float value = 0, target = 0, speed = 0, smoothTime = 0;
        void Step(float seconds);
        bool IsWithin(float epsilon) const { return std::abs(value - target) < epsilon; }
    };

    float CalcMinZoom() const;
    void SetTargetYaw(float yaw, float smoothTime);
    void SetTargetPitch(float pitch, float smoothTime);
    void TurnTo(float yaw, MoveType type);
    void ZoomTo(float zoom, float smoothTime);
    void SetMoveTypeAndTag(MoveType type, std::string tag = {});
    void Apply();

    base::Ref<GlobeSphere> _sphere;
    engine::Vec2 _smoothTime{0.22f, 0.22f};
    float _zoomSmoothTime = 0.1f, _zoomRestoreTime = 0.3f, _zoomInTime = 0.5f;
    float _fieldOfView = 30, _earthWidth = 100, _earthPadding = 2, _maxZoom = 170;  // the nearest distance
    float _minAspect = 0.43f, _maxAspect = 0.75f, _minAspectFactor = 0.96f, _maxAspectFactor = 1.25f;
    float _maxAbsPitch = 60, _inertiaTreshold = 1, _epsilon = 0.05f;

    Eased _yaw, _pitch, _zoom;
    float _minZoom = 0, _inertia = 0;  // the farthest distance
    bool _isDirty = false, _wasDirty = false, _isZoomDirty = false;
    MoveType _moveType = MoveType::None;
    std::string _moveTag;
};

}  // namespace Zelk
