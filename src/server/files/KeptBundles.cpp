/*
 * Copies this build's bundles into a folder beside the server's file and then deletes the oldest
 * there until the limits on size and free disk space are met. The time of last writing serves as
 * the mark of last use.
 */
#include "server/files/KeptBundles.h"

#include "base/File.h"

#include <algorithm>
#include <vector>

namespace Zelk::server {

namespace fs = std::filesystem;

static std::vector<fs::directory_entry> BundlesIn(const fs::path& folder) {
    std::vector<fs::directory_entry> bundles;
    std::error_code error;
    // With the error code, a folder that does not exist gives an empty list instead of an
    // exception.
    for (fs::recursive_directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
        if (at->is_regular_file() && at->path().extension() == ".bundle") bundles.push_back(*at);
    }
    return bundles;
}

fs::path KeptBundles::FolderOf(const ServerOptions& options) { return options.file.string() + "-bundles"; }

void KeptBundles::Add(const ServerOptions& options, uintmax_t most, uintmax_t free) {
    const fs::path own = options.dataFolder / "remote", kept = FolderOf(options);
    fs::create_directories(kept);
    base::ClearUnfinishedWrites(kept);
    for (const fs::directory_entry& bundle : BundlesIn(own)) {
        const fs::path file = kept / bundle.path().lexically_relative(own);
        if (!fs::exists(file)) {
            if (fs::space(kept).available < free + bundle.file_size()) continue;
            const auto bytes = base::ReadFile(bundle.path());
            if (bytes) base::WriteFile(file, *bytes);
        }
        // Done for copies that were there already too, so this build's bundles are the newest and
        // the last to be deleted below.
        fs::last_write_time(file, fs::file_time_type::clock::now());
    }
    auto all = BundlesIn(kept);
    std::ranges::sort(all, {}, [](const auto& bundle) { return bundle.last_write_time(); });
    uintmax_t size = 0;
    for (const fs::directory_entry& bundle : all) size += bundle.file_size();
    for (const fs::directory_entry& bundle : all) {
        if (size <= most && fs::space(kept).available >= free) break;
        size -= bundle.file_size();
        fs::remove(bundle);
    }
}

}  // namespace Zelk::server
