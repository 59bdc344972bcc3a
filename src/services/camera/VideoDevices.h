#pragma once

#include "services/camera/Cameras.h"

// The cameras of Video4Linux, named by their files: "/dev/video0". For Cameras only.

namespace Zelk {

std::vector<CameraDevice> ListVideoDevices();
std::unique_ptr<ICamera> OpenVideoDevice(const std::string& file, int width, int height);

}  // namespace Zelk
