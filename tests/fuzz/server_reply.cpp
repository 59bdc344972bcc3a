// An answer of the game server, through the loader to the files, and the next start after it.
#include "Tables.h"

#include "base/Frame.h"
#include "base/Record.h"
#include "config/ConfigsLoader.h"

#include <thread>

using namespace Zelk;
using Reply = base::OrderedMap<std::string, RPC::ConfigVersionInfo>;

std::vector<std::string> fuzz::Seeds() {
    std::vector<std::string> seeds;
    for (const char* name : {"BoosterConfig", "GameEventConfig", "FBSystemConfig", "FBTextConfig-EN"}) {
        const ConfigTable table = *FindConfigTable(name);
        const std::string bytes = table.Write(FilledRows(table).get());
        // Each table is sent twice, once with a plain hash and once with a hash that climbs two
        // folders, which makes eight seeds. The hash also goes into the file name, so both fields
        // carry the path.
        for (std::string hash : {"3fa9", "../../3fa9"}) {
            const RPC::ConfigVersionInfo sent{
                ConfigManifest::FileName(name, hash), hash, name, {bytes.begin(), bytes.end()}};
            seeds.push_back(base::Encode(Reply{{name, sent}}));
        }
    }
    return seeds;
}

void fuzz::Feed(std::string_view bytes) {
    const auto reply = base::Decode<Reply>(bytes);
    // Deep inside, so that a file that leaves the cache is still found.
    const auto device = Folder() / "device";
    // Two folders up from device/a/b/c/cache is device/a/b, which the walk over device below still
    // covers.
    const ConfigFolders folders{device / "shipped", device / "a/b/c/cache"};
    // Files of an earlier input would otherwise be taken for this one's.
    std::filesystem::remove_all(device);

    const auto config = std::make_shared<Config>();
    const auto loader =
        std::make_shared<ConfigsLoader>(config, std::make_shared<Preferences>(device / "none"), folders);
    // The answer comes over several frames, and this loop is what steps them here. Yielding gives
    // other threads a chance to finish their part.
    for (auto answer = loader->ProcessServerConfig(reply); !answer.IsDone(); base::Frame::Step(0)) {
        std::this_thread::yield();
    }
    Expect(config->Loaded(), "no answer keeps the game from starting");

    // An answer that saved nothing may leave no folder, and the iterator would throw at a missing
    // one.
    if (!std::filesystem::exists(device)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(device)) {
        // Only files directly in the cache pass; one in a folder beneath it fails as well.
        Expect(entry.is_directory() || entry.path().parent_path() == folders.cache, "files stay in the cache");
    }
    for (const auto& [name, hash] : loader->GetExistingMetaConfigs()) {
        if (hash.empty()) continue;
        Expect(ConfigFiles(folders).Read(*FindConfigTable(name), hash).rows != nullptr, "what is listed can be read");
    }
}
