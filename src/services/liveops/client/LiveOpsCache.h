#pragma once

#include "base/Json.h"
#include "core/device/BackgroundWriter.h"
#include "services/liveops/client/SimpleEncrypt.h"

#include <filesystem>

namespace Zelk {

// The small JSON documents that the client keeps for each user: VantorLiveOps/USER/KEY.cache, encrypted. Writing is
// done in the background, and a read sees what is still on its way. When this goes, all is written.
class LiveOpsCache {
public:
    LiveOpsCache(const std::filesystem::path& writableFolder, std::string password, const std::string& userId);

    // What was set before stays with the user before.
    void OnUserIdChange(const std::string& userId);

    // Null if there is none, or one that is damaged or foreign.
    base::Json Get(std::string_view key) const;
    // Null deletes.
    void Set(std::string_view key, const base::Json& contents);

    // Single values, which share the document "PlayerPrefs".
    base::Json GetPreference(const std::string& key) const;
    void SetPreference(const std::string& key, const base::Json& value);

private:
    struct PendingWrites;

    std::filesystem::path FileOf(std::string_view key) const;
    std::optional<std::string> ReadText(std::string_view key) const;

    std::filesystem::path _allUsersFolder, _folder;
    std::string _password;
    std::optional<SimpleEncrypt> _encryptor;
    std::shared_ptr<PendingWrites> _pending;
    BackgroundWriter _writer;
};

}  // namespace Zelk
