/*
 * Gives callers the path of a file, from the disk if it is there and otherwise by a download that
 * is written to disk first. LoadFileAsync searches the local folders and falls back on
 * StartFileDownload, which keeps one entry per unfinished file in _files. Each caller gets a
 * Follow task of its own over the shared Transfer. Transfer waits for a lane, sends the request
 * and writes the reply. PredownloadFile fills the cache directly, without the list or the lanes.
 */
#include "assets/files/AssetDownloadManager.h"

#include "backend/transport/ITransport.h"
#include "base/File.h"
#include "core/context/Services.h"
#include "core/device/IServerPictures.h"
#include "core/log/BDebug.h"
#include "core/states/Finally.h"
#include "engine/assets/BundleFile.h"
#include "engine/assets/Folders.h"
#include "engine/web/Web.h"
#include "protocol/backend/Files.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>

namespace Zelk {

SERVICE(AssetDownloadManager);

namespace {

using FilePath = AssetDownloadManager::Path;

constexpr size_t maxConcurrentDownloads = 2;
constexpr double fileTimeout = 60;

bool IsFullAddress(const std::string& filename) {
    return filename.starts_with("http://") || filename.starts_with("https://");
}

bool IsFileName(const std::string& filename) {
    // Names that are no full address are joined to folders below, so they have to pass as plain
    // paths first.
    return IsFullAddress(filename) || engine::BundleFile::IsPlainPath(filename);
}

std::string CacheNameOf(const std::string& address) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(address.data(), address.size(), digest, &size, EVP_md5(), nullptr))
        throw base::Unavailable("no name for a cached file: MD5 is not available");
    // Two upper-case digits per byte, so 10 becomes "0A" and the 16 bytes of an MD5 give 32
    // characters. An address itself would not do as a file name because of its slashes.
    return fmt::format("{:02X}", fmt::join(digest, digest + size, ""));
}

FilePath GetPersistentPath(const std::string& filename) { return engine::Folders::Writable() / "Files" / filename; }

bool FileExistsInPath(const FilePath& path) {
    // With an error code a path that cannot be examined counts as absent instead of throwing.
    std::error_code none;
    return std::filesystem::is_regular_file(path, none);
}

base::Async<FilePath> LocalCopy(FilePath path) { co_return path; }

base::Async<FilePath> RefuseName(std::string filename) {
    throw base::BadData("no file may be called '" + filename + "'");
    // Never reached, but it makes this a coroutine. Without it the exception would leave the call
    // itself instead of waiting in the task that the caller receives.
    co_return FilePath();
}

// One caller's share of a transfer.
base::Async<FilePath> Follow(base::Object&, base::Async<FilePath> transfer) {
    // Watching the transfer passes its progress on to this caller. Get then returns the path or
    // throws the failure of the transfer.
    while (!transfer.IsDone()) {
        co_await base::Progress(transfer.GetProgress());
        co_await base::NextFrame();
    }
    co_return transfer.Get();
}

base::Async<HttpReply> AskTheWeb(base::Object&, std::string address) {
    auto sent = engine::Web::Send({.address = address, .timeout = fileTimeout});
    const Finally giveUp([&] { sent.Stop(); });
    while (!sent.IsDone()) {
        co_await base::Progress(sent.GetProgress());
        co_await base::NextFrame();
    }
    engine::WebReply reply = sent.Take();
    // A reply that did not succeed is passed on with status 0, whatever status it came with.
    HttpReply answered{reply.Succeeded() ? reply.status : 0, std::move(reply.body)};
    co_return answered;
}

base::Async<> Keep(HttpReply reply, const FilePath& path) {
    // This is no coroutine, so a bad reply throws at the call of Keep and not when its task is
    // awaited.
    if (!reply.Succeeded()) throw base::Unavailable("Error downloading file " + path.filename().string());
    // The work owns the bytes and a copy of the path, so it needs neither argument after Keep has
    // returned.
    return base::Work([path, bytes = std::move(reply.body)] { base::WriteFile(path, bytes); });
}

}  // namespace

void AssetDownloadManager::InitializeByContext(IContext& context) { _transport = context.Resolve<ITransport>(); }

FilePath AssetDownloadManager::GetCachePath(const std::string& filename) {
    return engine::Folders::Writable() / "FileCache" / (IsFullAddress(filename) ? CacheNameOf(filename) : filename);
}

base::Async<FilePath> AssetDownloadManager::LoadFileAsync(const std::string& filename, SaveMode saveMode,
                                                          Priority priority) {
    if (!IsFileName(filename)) return RefuseName(filename);
    // The first place that has the file wins: the data of the game, then "Files", then the cache.
    // A full address is looked for only in the cache, under its digest. The save mode plays no
    // part in the search.
    std::vector<Path> places{GetCachePath(filename)};
    if (!IsFullAddress(filename))
        places.insert(places.begin(), {engine::Folders::Data() / filename, GetPersistentPath(filename)});
    const auto copy = std::ranges::find_if(places, FileExistsInPath);
    return copy != places.end() ? LocalCopy(*copy) : StartFileDownload(filename, saveMode, priority);
}

base::Async<FilePath> AssetDownloadManager::StartFileDownload(const std::string& filename, SaveMode saveMode,
                                                              Priority priority) {
    if (!IsFileName(filename)) return RefuseName(filename);
    // Ended transfers are cleared out first, so a file whose download failed is fetched anew
    // instead of being joined to the old failure.
    _files.remove_if([](const FileInfo& file) { return file.transfer.IsDone(); });
    auto file = std::ranges::find(_files, filename, &FileInfo::filename);
    if (file == _files.end()) {
        // A full address goes to the cache whatever the save mode, since only GetCachePath turns
        // it into a usable file name.
        const bool isCached = saveMode == SaveMode::Cache || IsFullAddress(filename);
        const Path path = isCached ? GetCachePath(filename) : GetPersistentPath(filename);
        file = _files.insert(_files.end(), {filename, path, priority});
        // Transfer keeps a pointer to the entry. That holds because list entries do not move in
        // memory when others come or go, nor when splice reorders them.
        file->transfer = Transfer(*this, this, &*file);
        file->transfer.Then([](const auto& ended) { ended.Error(); });  // a failure is for those who still ask
    } else if (priority < file->priority) {
        // A smaller value is more urgent. The entry also moves to the end, behind those already
        // waiting at its new priority, because TryTakeLane prefers the earlier of equals.
        file->priority = priority;
        _files.splice(_files.end(), _files, file);
    }
    // The entry keeps the task as well, so that CancelFileDownload can stop it.
    return file->requests.emplace_back(Follow(*this, file->transfer));
}

void AssetDownloadManager::CancelFileDownload(const std::string& filename) {
    const auto file = std::ranges::find(_files, filename, &FileInfo::filename);
    if (file == _files.end()) return;
    // The list is taken out before the tasks are stopped, so a request added meanwhile neither
    // disturbs the loop nor is stopped by it. The transfer itself is not stopped here, and a later
    // request can still join it.
    for (auto& request : std::exchange(file->requests, {})) request.Stop();
}

base::Async<> AssetDownloadManager::PredownloadFile(std::string filename) {
    if (!IsFileName(filename)) throw base::BadData("no file may be called '" + filename + "'");
    const Path path = GetCachePath(filename);
    BDebug::Log(LogCat::AssetBundle, "Predownloading {}", path.filename().string());
    if (FileExistsInPath(path)) {
        BDebug::Log(LogCat::AssetBundle, "File was already in cache: {}", path.string());
        co_return;
    }
    try {
        const auto sending = Send(filename);
        HttpReply reply = co_await sending;
        const auto writing = Keep(std::move(reply), path);
        BDebug::Log(LogCat::AssetBundle, "Saving file to cache");
        co_await writing;
    } catch (const base::Unavailable& failure) {
        BDebug::LogWarning(LogCat::AssetBundle, "{}", failure.what());
    }
}

base::Async<FilePath> AssetDownloadManager::Transfer(base::Object&, AssetDownloadManager* manager, FileInfo* file) {
    // Held until the file is written, so a lane covers both the transfer and the writing.
    base::Hold lane;
    while (!lane) {
        // At least one frame passes before the first try, so files requested in the same frame
        // compete by priority and not by the order of the calls.
        co_await base::NextFrame();
        lane = manager->TryTakeLane(*file);
    }
    // From here TryTakeLane passes over this entry. If it still counted as waiting, it could
    // remain the next in line and block the others.
    file->isWaiting = false;
    auto sending = manager->Send(file->filename);
    while (!sending.IsDone()) {
        co_await base::Progress(sending.GetProgress());
        co_await base::NextFrame();
    }
    const auto writing = Keep(sending.Take(), file->path);
    co_await writing;
    co_return file->path;
}

base::Hold AssetDownloadManager::TryTakeLane(const FileInfo& file) {
    const FileInfo* next = nullptr;
    for (const FileInfo& other : _files) {
        // The strict comparison keeps the earliest of equal priority. Only the file chosen here
        // may take a lane, and the others get an empty hold and ask again in the next frame.
        if (other.isWaiting && (!next || other.priority < next->priority)) next = &other;
    }
    if (next != &file) return {};
    if (_ordinaryLanes.Reasons().size() < maxConcurrentDownloads) return _ordinaryLanes.Take("a file");
    // With both ordinary lanes taken, a file of HIGHEST priority may use one extra lane, so at
    // most three files are under way. A second such file has to wait.
    return file.priority == Priority::HIGHEST && !_topLane.Any() ? _topLane.Take("a file") : base::Hold();
}

base::Async<HttpReply> AssetDownloadManager::Send(const std::string& filename) {
    const bool isOwn = IServerPictures::IsOwn(filename);
    if (IsFullAddress(filename) && !isOwn) return AskTheWeb(*this, filename);
    // An address of the own server loses its host, and a plain file name stays whole. Both are
    // then asked for below ServerPaths::Pictures through the game's transport, while other
    // addresses have gone to the web above.
    const std::string name = filename.substr(isOwn ? IServerPictures::Host.size() : 0);
    return _transport->Send({.method = "GET", .path = ServerPaths::Pictures + name}, fileTimeout);
}

}  // namespace Zelk
