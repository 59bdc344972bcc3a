#pragma once

#include "base/Async.h"
#include "base/Hold.h"
#include "core/context/IContext.h"
#include "protocol/http/Http.h"

#include <filesystem>
#include <list>

namespace Zelk {

class ITransport;

// Single files that are in no bundle, for who needs them on the disk. A file's name is its path in the server's picture
// folder, or a full web address. Two come at a time, the more urgent first, and one more of the highest priority.
class AssetDownloadManager : public base::Service, public IContextInitializable {
public:
    enum class Priority { HIGHEST, HIGH, NORMAL, LOW, LOWEST };
    enum class SaveMode { Persistent, Cache };  // what has a full address always goes to the cache
    using Path = std::filesystem::path;

    void InitializeByContext(IContext& context) override;

    // Where the file lies: among the game's data, kept from earlier, or else as StartFileDownload brings it.
    base::Async<Path> LoadFileAsync(const std::string& filename, SaveMode saveMode, Priority priority);
    // Fetches it whatever is here, and tells its progress. Those who ask for the same file share one transfer, which a
    // more urgent one hurries. Fails with BadData or Unavailable, and tries only once. Stop() ends only this request.
    base::Async<Path> StartFileDownload(const std::string& filename, SaveMode saveMode, Priority priority);
    // Ends all requests for it. The transfer is left alone, so the file is here for the next one who asks.
    void CancelFileDownload(const std::string& filename);
    // Into the cache at once, past the queue, unless it is there. A failure is only logged.
    base::Async<> PredownloadFile(std::string filename);

    static Path GetCachePath(const std::string& filename);

private:
    struct FileInfo {
        std::string filename;
        Path path;
        Priority priority;
        bool isWaiting = true;
        base::Async<Path> transfer = {};
        std::vector<base::Async<Path>> requests = {};
    };

    static base::Async<Path> Transfer(base::Object& owner, AssetDownloadManager* manager, FileInfo* file);
    base::Hold TryTakeLane(const FileInfo& file);
    base::Async<HttpReply> Send(const std::string& filename);

    base::Ref<ITransport> _transport;
    base::Holds _ordinaryLanes, _topLane;
    std::list<FileInfo> _files;  // within a priority, in the order of their turns
};

}  // namespace Zelk
