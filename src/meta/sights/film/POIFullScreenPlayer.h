#pragma once

#include "meta/sights/film/POIVideoControls.h"
#include "ui/layout/OrientationTracker.h"

namespace Zelk {

// Takes a post's film out of the feed, lets it fill the screen, turns it with the device, and puts it back.
class POIFullScreenPlayer : public ContextedUiBehaviour {
public:
    DESCRIBED;
    struct Pose {
        engine::Vec2 position, size;
        float angle = 0;
    };
    static Pose PoseFor(DeviceOrientation orientation, engine::Vec2 screen, float aspect, float portraitOffset);

    // The music is muted meanwhile. Done when the view is back in its post; `stopping` is told as it sets off.
    base::Async<> Adopt(engine::SceneObject& view, engine::FilmPlayer& film, base::Delegate<> stopping);
    bool IsBusy() const { return bool(_adoptedVideo); }
    void ForceAbandon() { _isStopped = true; }
    POIVideoControls& Controls() const { return *_videoControls; }

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void ApplyDeviceOrientation(DeviceOrientation orientation);
    void MoveTo(const Pose& pose);
    void ForceSwitchPortraitLandscape();
    void OnStopButton();

    float _normalizedPortraitYOffset = 0;
    base::Ref<engine::CanvasGroup> _canvas;  // the dark ground and the stop buttons
    std::vector<base::Ref<engine::Button>> _stopButtons;
    base::Ref<engine::SceneObject> _holderTransform;
    base::Ref<POIVideoControls> _videoControls;

    base::Ref<OrientationTracker> _orientationTracker;
    base::Ref<engine::SceneObject> _adoptedVideo;
    engine::Vec2 _originalViewSize;
    engine::Tween _motion;
    DeviceOrientation _lastAppliedOrientation = DeviceOrientation::Unknown;
    DeviceOrientation _lockedOrientation = DeviceOrientation::Unknown;  // the device's, when the player overruled it
    bool _isStopped = false;
};

}  // namespace Zelk
