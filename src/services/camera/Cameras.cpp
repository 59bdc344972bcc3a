/*
 * Lists the cameras to choose from and opens one by its name. List prefers the stills that were
 * set, then real video devices, then a built-in picture; Open finds the source again from the name
 * alone, so names must be told apart.
 */
#include "services/camera/Cameras.h"

#include "base/Clock.h"
#include "core/context/Services.h"
#include "engine/assets/Folders.h"
#include "services/camera/VideoDevices.h"

namespace Zelk {

SERVICE(Cameras).After("AndroidPermissionsController");

namespace {

constexpr const char* standInName = "Still picture";

class StillCamera : public ICamera {
public:
    explicit StillCamera(engine::Bitmap picture) : _picture(std::move(picture)) {}

    bool Read(engine::Bitmap& picture) override {
        if (!_picture) return false;
        // The exchange empties the optional, so the picture is delivered once and later reads
        // return false.
        picture = *std::exchange(_picture, std::nullopt);
        return true;
    }

private:
    std::optional<engine::Bitmap> _picture;
};

}  // namespace

std::vector<CameraDevice> Cameras::List() {
    std::vector<CameraDevice> devices;
    for (const Still& still : _stills) devices.push_back(still.device);
    if (devices.empty() && !base::Clock::IsSimulated()) devices = ListVideoDevices();
    if (devices.empty()) devices.push_back({standInName});
    return devices;
}

std::unique_ptr<ICamera> Cameras::Open(const CameraDevice& device, int width, int height) const {
    for (const Still& still : _stills) {
        if (still.device.name != device.name) continue;
        // A still without pixels acts as a camera in use, with the same error as a real one.
        if (still.picture.pixels.empty()) throw base::Unavailable("the camera is in use, or delivers no pictures");
        return std::make_unique<StillCamera>(still.picture);
    }
    if (device.name != standInName) return OpenVideoDevice(device.name, width, height);
    return std::make_unique<StillCamera>(engine::Bitmap::Load(engine::Folders::Data() / "pictures/camera/still.png"));
}

}  // namespace Zelk
