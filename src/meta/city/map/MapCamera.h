#pragma once

#include "engine/scene/SceneObject.h"

namespace Zelk {

// Looks at the map through its object's rectangle, by moving and scaling the content. It moves only up and down, and
// never shows what lies beyond the map. Heights are in map units, distances of fingers in points.
class MapCamera : public engine::Component {
public:
    DESCRIBED;

    base::Event<> OnViewportChanged;

    void SetBoundaries(float mapHeight);
    float Scale() const;            // points a map unit, without zoom
    engine::Rect Viewport() const;  // what it sees without zoom
    float Position() const { return _position; }
    float Reachable(float height) const;  // the nearest to it from which only the map is seen
    void FocusOnPosition(float height);
    float Velocity() const { return _velocity; }  // in points a second

    void PanningStart();
    void Panning(float distance);
    void PanningEnd();
    // From when a drag is faster than half a screen a second, until the finger is lifted.
    bool IsDraggedFast() const { return _isDragging && _dragEntered; }

    void Zoom(float delta);            // as fingers spread; it stays so until ZoomEnd
    void ZoomRelatively(float share);  // of the usual field of view, for effects
    void ZoomEnd();
    float Magnification() const { return _defaultZoomLevel / _fieldOfView; }
    bool IsZoomedByPlayer() const { return _isZoomedByPlayer; }

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    void SetPosition(float height);
    void Glide(float seconds);
    void TrackVelocity(float seconds);
    void UpdateZoom(float seconds);

    base::Ref<engine::SceneObject> _content;  // held by the middle of its lower edge
    float _sensitivity = 1;
    float _decelerationRate = 0.135f;  // the share of its speed that is left after a second
    float _maxVelocity = 2000;
    float _defaultZoomLevel = 60, _maxZoomFactor = 3;
    float _zoomSpeed = 1, _zoomRestoreSpeed = 1, _zoomSensativity = 1;

    float _mapHeight = 0, _position = 0, _previousPosition = 0, _velocity = 0;
    float _fieldOfView = 60, _targetZoomLevel = 60;
    bool _isDragging = false, _dragEntered = false, _inertiaOn = false;
    bool _hasJustZoomed = false, _isZoomedByPlayer = false;
};

}  // namespace Zelk
