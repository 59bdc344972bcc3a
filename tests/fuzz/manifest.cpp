// The saved manifest, beside a good shipped one.
#include "Fuzz.h"

#include "base/File.h"
#include "config/ConfigManifest.h"
#include "config/FlatTable.h"

#include <fstream>

using namespace Zelk;

// Puts the same hash on both tables, so a hash from the cache can be told from the shipped one by
// its value. Only FBSystemConfig is marked Fixed, and Feed expects its shipped hash whatever the
// cache says.
static std::string Manifest(const std::string& version, const std::string& hash) {
    const ConfigsManifest manifest{
        version, {{"BoosterConfig", hash}, {"FBSystemConfig", hash, ConfigManifest::Fixed}}, 273};
    return WriteFlat(base::TypeOf<ConfigsManifest>(), &manifest);
}

std::vector<std::string> fuzz::Seeds() { return {Manifest("1.25.2", "sent"), Manifest("2.0.0.1", "../x")}; }

void fuzz::Feed(std::string_view bytes) {
    // Made once and kept for all inputs. The cache folder has to exist before the stream below
    // opens its file, since opening one in a missing folder fails without a word.
    static const ConfigFolders folders = [] {
        ConfigFolders made{Folder() / "shipped", Folder() / "cache"};
        base::WriteFile(made.shipped / ConfigManifest::File, Manifest("1.25.2", "shipped"));
        std::filesystem::create_directory(made.cache);
        return made;
    }();
    // The stream is a temporary and closes at the end of this statement, so the bytes are in the
    // file before Load reads it.
    std::ofstream(folders.cache / ConfigManifest::File) << bytes;

    ConfigManifest manifest(folders);
    manifest.Load();
    const auto hash = manifest.GetHash("BoosterConfig");
    Expect(hash.value_or("").find('/') == std::string::npos, "no hash leads out of the folder");
    Expect(manifest.GetHash("FBSystemConfig") == "shipped", "a fixed table is the shipped one");
    manifest.Save();
    manifest.Load();
    Expect(manifest.GetHash("BoosterConfig") == hash, "what was saved is loaded");
}
