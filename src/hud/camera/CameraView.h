#pragma once

#include "engine/ui/Image.h"
#include "services/camera/Cameras.h"

namespace Zelk {

class IContext;

// "camera/CameraView": what a camera sees, upright, filling its frame, and as in a mirror if it faces the player. The
// camera runs until Stop, or until the object is switched off.
//
//     if (co_await _camera->Begin(context, CameraView::Facing::Front) != CameraView::Outcome::Running) …
class CameraView : public engine::Component {
public:
    DESCRIBED;
    enum class Facing { Back, Front };
    enum class Outcome { Running, NoPermission, Unavailable, Stopped };

    // Asks for the permission if need be, and tells the player if there is none. Then takes the camera that it had
    // last; the first time, one that looks that way. A camera that is in use gives way to the next.
    base::Async<Outcome> Begin(base::Ref<IContext> context, Facing facing);
    void SwitchCamera();  // to the next; one that does not work leaves the frame empty
    void Stop();

    int AvailableCamerasCount() const { return int(_devices.size()); }
    const CameraDevice& Device() const { return _devices.at(_currentCameraIndex); }
    // As the camera delivers it: neither turned nor mirrored. Empty until the first one has come.
    const engine::Bitmap& Picture() const { return _picture; }
    int PictureNumber() const { return _pictureNumber; }  // another with every new one

protected:
    void OnUpdate() override;
    void OnDisable() override { Stop(); }
    bool NeedsRect() const override { return true; }

private:
    bool Open(size_t index);
    void Upload();
    void Orient();

    base::Ref<engine::Image> _output;

    base::Ref<Cameras> _cameras;
    std::vector<CameraDevice> _devices;
    size_t _currentCameraIndex = 0;
    std::unique_ptr<ICamera> _currentActiveCamera;
    engine::Bitmap _picture;
    std::shared_ptr<engine::Texture> _texture;
    int _pictureNumber = 0;
    int _stops = 0;  // so that an answer which comes after a Stop starts no camera
};

}  // namespace Zelk
