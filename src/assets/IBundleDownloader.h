#pragma once

#include "base/Async.h"

#include <string>
#include <vector>

namespace Zelk {

// Fetches bundles that do not come with the game.
class IBundleDownloader {
public:
    virtual ~IBundleDownloader() = default;
    // Ends when all are installed, or fails after so many more tries. It tells its progress.
    virtual base::Async<> DownloadBundleInBackground(std::vector<std::string> names, int retries) = 0;
};

}  // namespace Zelk
