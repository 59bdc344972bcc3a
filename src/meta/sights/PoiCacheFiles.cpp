/*
 * Copies the pictures that the shipped manifest lists and the device's does not into the writable
 * folder, at most one a frame, and then writes a new device manifest. That manifest is the record
 * of what is done: a picture that could not be copied is left out, so the next start finds it
 * missing and tries again.
 */
#include "meta/sights/PoiCacheFiles.h"

#include "base/File.h"
#include "core/context/GameHooks.h"
#include "engine/assets/Folders.h"
#include "ui/images/ImageContentCacheSystem.h"

#include <algorithm>
#include <fstream>

namespace Zelk {

namespace {

// A name that could lead out of the folder is none.
std::vector<std::string> NamesInManifest(const std::filesystem::path& folder) {
    std::vector<std::string> names;
    std::ifstream manifest(folder / PoiCacheFiles::Manifest);
    for (std::string name; std::getline(manifest, name);) {
        if (name.ends_with('\r')) name.pop_back();
        if (!name.empty() && name[0] != '.' && name.find_first_of("/\\") == name.npos) names.push_back(name);
    }
    return names;
}

base::Async<> CopyShippedPictures(IncrementalContext&) {
    // Not awaited, so this step does not wait for the copying. The object made here may be gone
    // before the copying ends, so CopyFiles must keep to its by-value paths and the static
    // Manifest.
    std::make_shared<PoiCacheFiles>()->CopyFiles(engine::Folders::Data() / "Cached", engine::Folders::Writable());
    co_return;
}

}  // namespace

START_STEP("PostLandingScreenCommand", CopyShippedPictures);

base::Async<> PoiCacheFiles::CopyFiles(std::filesystem::path shippedFolder, std::filesystem::path cacheFolder) {
    const std::vector<std::string> present = NamesInManifest(cacheFolder), shipped = NamesInManifest(shippedFolder);
    std::string manifest;
    bool hasCopied = false;
    for (const std::string& name : shipped) {
        if (std::ranges::count(present, name) == 0) {
            co_await base::NextFrame();
            if (!ImageContentCacheSystem::HasRoomFor(cacheFolder)) continue;
            std::error_code failure;
            std::filesystem::copy_file(shippedFolder / name, cacheFolder / name,
                                       std::filesystem::copy_options::overwrite_existing, failure);
            if (failure) continue;  // the next start tries again
            hasCopied = true;
        }
        // With a and b present, and b, c and d shipped, of which d fails, the new manifest lists b
        // and c.
        manifest += name + "\n";
    }
    try {
        if (hasCopied) base::WriteFile(cacheFolder / Manifest, manifest);
    } catch (const base::Unavailable& error) {
        base::LogWarning("{}", error.what());
    }
}

}  // namespace Zelk
