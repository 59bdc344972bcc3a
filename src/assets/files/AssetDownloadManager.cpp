#include "assets/files/AssetDownloadManager.h"

#include "backend/transport/ITransport.h"
#include "base/File.h"
#include "base/Hash.h"
#include "core/context/Services.h"
#include "core/states/Finally.h"
#include "engine/assets/BundleFile.h"
#include "engine/assets/Folders.h"
#include "engine/web/Web.h"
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

bool IsWebAddress(std::string_view name) { return name.starts_with("http://") || name.starts_with("https://"); }

// An HttpReply or a WebReply, with its progress on the way.
template <class Reply>
base::Async<std::string> BodyOf(base::Async<Reply> sending, std::string filename) {
    const Finally giveUp([&] { sending.Stop(); });
    while (!sending.IsDone()) {
        co_await base::Progress(sending.GetProgress());
        co_await base::NextFrame();
    }
    Reply reply = sending.Take();
    if (!reply.Succeeded()) throw base::Unavailable("Error downloading file " + filename);
    co_return std::move(reply.body);
}

base::Async<std::string> FetchFile(ITransport& transport, const std::string& filename) {
    if (IsWebAddress(filename))
        return BodyOf(engine::Web::Send({.address = filename, .timeout = fileTimeout}), filename);
    return BodyOf(transport.Send({.method = "GET", .path = ServerPaths::Pictures + filename}, fileTimeout), filename);
}

}  // namespace

void AssetDownloadManager::InitializeByContext(IContext& context) { _transport = context.Resolve<ITransport>(); }

base::Async<AssetDownloadManager::Path> AssetDownloadManager::LoadFileAsync(const std::string& filename,
                                                                            SaveMode saveMode, Priority priority) {
    if (Priority* waiting = _waiting.Find(filename)) *waiting = std::min(*waiting, priority);
    auto& transfer = _transfers[filename];
    if (transfer.IsDone()) transfer = Transfer(*this, this, filename, saveMode, priority);
    return transfer;
}

void AssetDownloadManager::CancelFileDownload(const std::string& filename) {
    _waiting.erase(filename);
    if (auto* transfer = _transfers.Find(filename)) std::exchange(*transfer, {}).Stop();
}

base::Async<AssetDownloadManager::Path> AssetDownloadManager::Transfer(base::Object&, AssetDownloadManager* manager,
                                                                       std::string filename, SaveMode saveMode,
                                                                       Priority priority) {
    const bool hasAddress = IsWebAddress(filename);
    const std::string stored = hasAddress ? base::Hash(filename) : filename;
    if (!engine::BundleFile::IsPlainPath(stored)) throw base::BadData("no file may be called '" + filename + "'");
    const std::vector<Path> folders{engine::Folders::Data(), FolderFor(SaveMode::Persistent),
                                    FolderFor(SaveMode::Cache)};
    for (const Path& folder : folders) {
        std::error_code none;
        if (std::filesystem::is_regular_file(folder / stored, none)) co_return folder / stored;
    }

    manager->_waiting[filename] = priority;
    base::Hold lane;
    while (!lane) {
        co_await base::NextFrame();
        lane = manager->TryTakeLane(filename);
    }
    auto fetching = FetchFile(*manager->_transport, filename);
    const Finally giveUp([&] { fetching.Stop(); });
    while (!fetching.IsDone()) {
        co_await base::Progress(fetching.GetProgress());
        co_await base::NextFrame();
    }
    const Path target = FolderFor(hasAddress ? SaveMode::Cache : saveMode) / stored;
    const auto writing = base::Work([target, bytes = fetching.Take()] { base::WriteFile(target, bytes); });
    co_await writing;
    co_return target;
}

base::Hold AssetDownloadManager::TryTakeLane(const std::string& filename) {
    const Priority priority = _waiting[filename];
    const bool isOrdinaryFree = _ordinaryLanes.Reasons().size() < maxConcurrentDownloads;
    const bool isTopFree = priority == Priority::HIGHEST && !_topLane.Any();
    const bool isOutranked = std::ranges::any_of(_waiting, [&](const auto& other) { return other.second < priority; });
    if (isOutranked || !(isOrdinaryFree || isTopFree)) return {};
    _waiting.erase(filename);
    return (isOrdinaryFree ? _ordinaryLanes : _topLane).Take("a file");
}

}  // namespace Zelk
