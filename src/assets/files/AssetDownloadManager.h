#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/Hold.h"
#include "base/OrderedMap.h"
#include "core/context/IContext.h"

#include <filesystem>

namespace Zelk {

class ITransport;

// Single files that are in no bundle, for who needs them on the disk: by their name in the server's picture folder, or
// by a whole web address.
class AssetDownloadManager : public base::Service, public IContextInitializable {
public:
    enum class Priority { HIGHEST, HIGH, NORMAL, LOW, LOWEST };
    enum class SaveMode { Persistent, Cache };
    using Path = std::filesystem::path;

    void InitializeByContext(IContext& context) override;

    // Where the file lies: among the game's data, kept from earlier, or fetched now. Those who ask for the same file
    // share one transfer, which tells its progress and waits at the highest of their priorities. What has an address
    // always goes to the cache. Fails with BadData or Unavailable, and tries only once.
    base::Async<Path> LoadFileAsync(const std::string& filename, SaveMode saveMode, Priority priority);
    // All who wait for it get Cancelled.
    void CancelFileDownload(const std::string& filename);

private:
    static base::Async<Path> Transfer(base::Object& owner, AssetDownloadManager* manager, std::string filename,
                                      SaveMode saveMode, Priority priority);
    base::Hold TryTakeLane(const std::string& filename);

    base::Ref<ITransport> _transport;
    base::OrderedMap<std::string, base::Async<Path>> _transfers;
    base::OrderedMap<std::string, Priority> _waiting;
    base::Holds _ordinaryLanes, _topLane;
};

}  // namespace Zelk
