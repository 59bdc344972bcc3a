#pragma once

#include "base/Object.h"
#include "engine/draw/Bitmap.h"

#include <memory>
#include <optional>
#include <string>

namespace Zelk {

struct CameraDevice {
    std::string name;
    bool isFrontFacing = true;
    int rotationAngle = 0;  // by which its pictures must be turned clockwise to stand upright
};

// A camera that runs for as long as this lives.
class ICamera {
public:
    virtual ~ICamera() = default;
    // Never waits. False, and the picture stays, if there is no newer one.
    virtual bool Read(engine::Bitmap& picture) = 0;
};

// The device's cameras. Where it has none, and in simulated time, there is one that shows a still picture. Ask
// AndroidPermissionsController first; hud/camera/CameraView does all of it.
class Cameras : public base::Service {
public:
    struct Still {
        CameraDevice device;
        engine::Bitmap picture;
    };

    std::vector<CameraDevice> List();  // never empty
    // With pictures of about that size. Throws Unavailable for a camera that is gone or in use.
    std::unique_ptr<ICamera> Open(const CameraDevice& device, int width, int height) const;

    // For tests and scripts: these take the place of all others.
    void SetStills(std::vector<Still> stills) { _stills = std::move(stills); }

private:
    std::vector<Still> _stills;
};

}  // namespace Zelk
