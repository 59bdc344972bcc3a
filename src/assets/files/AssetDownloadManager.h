#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/Hold.h"
#include "base/OrderedMap.h"
#include "core/context/IContext.h"

#include <filesystem>

namespace Zelk {

class ITransport;

// Single files of the server's picture folder that are in no bundle, for who needs them on the disk.
class AssetDownloadManager : public base::Service, public IContextInitializable {
public:
    enum class Priority { HIGHEST, HIGH, NORMAL, LOW, LOWEST };
    enum class SaveMode { Persistent, Cache };
    using Path = std::filesystem::path;

    void InitializeByContext(IContext& context) override;

    // Where the file lies: among the game's data, kept from earlier, or fetched now. Those who ask for the same file
    // share one transfer, which tells its progress. Fails with BadData or Unavailable, and tries only once.
    base::Async<Path> LoadFileAsync(const std::string& filename, SaveMode saveMode, Priority priority);

private:
    static base::Async<Path> Transfer(base::Object& owner, AssetDownloadManager* manager, std::string filename,
                                      Path target, Priority priority);
    base::Hold TryTakeLane(Priority priority);

    base::Ref<ITransport> _transport;
    base::OrderedMap<std::string, base::Async<Path>> _transfers;
    std::vector<Priority> _waiting;
    base::Holds _ordinaryLanes, _topLane;
};

}  // namespace Zelk
