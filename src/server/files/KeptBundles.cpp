#include "server/files/KeptBundles.h"

#include <algorithm>
#include <vector>

namespace Zelk::server {

namespace fs = std::filesystem;

static std::vector<fs::directory_entry> BundlesIn(const fs::path& folder) {
    std::vector<fs::directory_entry> bundles;
    std::error_code error;
    for (fs::recursive_directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
        if (at->is_regular_file() && at->path().extension() == ".bundle") bundles.push_back(*at);
    }
    return bundles;
}

fs::path KeptBundles::FolderOf(const ServerOptions& options) { return options.file.string() + "-bundles"; }

void KeptBundles::Add(const ServerOptions& options, uintmax_t most) {
    const fs::path own = options.dataFolder / "remote", kept = FolderOf(options);
    for (const fs::directory_entry& bundle : BundlesIn(own)) {
        const fs::path file = kept / bundle.path().lexically_relative(own);
        // Only a whole one may bear the name.
        const fs::path fresh = file.string() + ".new";
        fs::create_directories(file.parent_path());
        if (!fs::exists(file)) {
            fs::copy_file(bundle.path(), fresh, fs::copy_options::overwrite_existing);
            fs::rename(fresh, file);
        }
        fs::last_write_time(file, fs::file_time_type::clock::now());
    }
    auto all = BundlesIn(kept);
    std::ranges::sort(all, std::greater(), [](const auto& bundle) { return bundle.last_write_time(); });
    uintmax_t size = 0;
    for (const fs::directory_entry& bundle : all) {
        if ((size += bundle.file_size()) > most) fs::remove(bundle);
    }
}

}  // namespace Zelk::server
