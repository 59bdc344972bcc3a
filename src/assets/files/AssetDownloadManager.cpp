#include "assets/files/AssetDownloadManager.h"

#include "backend/transport/ITransport.h"
#include "base/File.h"
#include "core/context/Services.h"
#include "engine/assets/BundleFile.h"
#include "engine/assets/Folders.h"
#include "protocol/backend/Files.h"

#include <algorithm>

namespace Zelk {

SERVICE(AssetDownloadManager);

namespace {

constexpr size_t maxConcurrentDownloads = 2;  // and one more of the highest priority
constexpr double fileTimeout = 60;

std::filesystem::path FolderFor(AssetDownloadManager::SaveMode mode) {
    return engine::Folders::Writable() / (mode == AssetDownloadManager::SaveMode::Cache ? "FileCache" : "Files");
}

}  // namespace

void AssetDownloadManager::InitializeByContext(IContext& context) { _transport = context.Resolve<ITransport>(); }

base::Async<AssetDownloadManager::Path> AssetDownloadManager::LoadFileAsync(const std::string& filename,
                                                                            SaveMode saveMode, Priority priority) {
    auto& transfer = _transfers[filename];
    if (transfer.IsDone()) transfer = Transfer(*this, this, filename, FolderFor(saveMode) / filename, priority);
    return transfer;
}

base::Async<AssetDownloadManager::Path> AssetDownloadManager::Transfer(base::Object&, AssetDownloadManager* manager,
                                                                       std::string filename, Path target,
                                                                       Priority priority) {
    if (!engine::BundleFile::IsPlainPath(filename)) throw base::BadData("no file may be called '" + filename + "'");
    const std::vector<Path> folders{engine::Folders::Data(), FolderFor(SaveMode::Persistent),
                                    FolderFor(SaveMode::Cache)};
    for (const Path& folder : folders) {
        std::error_code none;
        if (std::filesystem::is_regular_file(folder / filename, none)) co_return folder / filename;
    }

    manager->_waiting.push_back(priority);
    base::Hold lane;
    while (!lane) {
        co_await base::NextFrame();
        lane = manager->TryTakeLane(priority);
    }
    const HttpRequest request{.method = "GET", .path = ServerPaths::Pictures + filename};
    auto sending = manager->_transport->Send(request, fileTimeout);
    while (!sending.IsDone()) {
        co_await base::Progress(sending.GetProgress());
        co_await base::NextFrame();
    }
    HttpReply reply = sending.Take();
    if (!reply.Succeeded()) throw base::Unavailable("Error downloading file " + filename);
    const auto writing = base::Work([target, bytes = std::move(reply.body)] { base::WriteFile(target, bytes); });
    co_await writing;
    co_return target;
}

base::Hold AssetDownloadManager::TryTakeLane(Priority priority) {
    const bool isOrdinaryFree = _ordinaryLanes.Reasons().size() < maxConcurrentDownloads;
    const bool isTopFree = priority == Priority::HIGHEST && !_topLane.Any();
    if (std::ranges::min(_waiting) < priority || !(isOrdinaryFree || isTopFree)) return {};
    _waiting.erase(std::ranges::find(_waiting, priority));
    return (isOrdinaryFree ? _ordinaryLanes : _topLane).Take("a file");
}

}  // namespace Zelk
