#pragma once

#include "base/Async.h"

#include <filesystem>

namespace Zelk {

// Copies the sights' pictures that come with the game to where the image cache looks for them, so that they show
// without a network.
class PoiCacheFiles : public base::Service {
public:
    static constexpr const char* Manifest = "cache_manifest.txt";  // one file's name a line, in both folders

    // One file a frame, and only those that the device's manifest does not list yet.
    base::Async<> CopyFiles(std::filesystem::path shippedFolder, std::filesystem::path cacheFolder);
};

}  // namespace Zelk
