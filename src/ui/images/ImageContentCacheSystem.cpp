/*
 * Gets pictures by web address, looking first in memory, then on the disk, then on the web. A
 * request notes its tag, then joins the task already running for its address or starts Load, which
 * reads and decodes in a worker and turns to Download when nothing usable is stored. Downloads
 * stand in one line, and the address at the front is fetched. What arrives is decoded before it is
 * written, so bytes that are no picture do not reach the disk. Cleaning by tag empties memory and
 * leaves the files; cleaning the files leaves memory as it is.
 */
#include "ui/images/ImageContentCacheSystem.h"

#include "base/Clock.h"
#include "base/File.h"
#include "base/Hash.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/DefaultAvatars.h"
#include "core/device/IServerPictures.h"
#include "core/log/BDebug.h"
#include "core/states/Finally.h"
#include "core/text/StringHash.h"
#include "engine/app/Application.h"
#include "engine/assets/Folders.h"
#include "engine/draw/BitmapTools.h"
#include "engine/draw/Uploads.h"

#include <algorithm>
#include <fstream>

namespace Zelk {

namespace {

// Both ImageUriToLocalPath and DropFiles go by these. After a change, files already stored would
// be neither found nor cleaned away.
constexpr std::string_view imagePrefix = "image", imageExtension = ".zelkimg";
constexpr const char* othersFolder = "pictures";  // for what did not come from the game's makers

// A connection that stalls must not hold up those behind it for ever.
constexpr double longestDownload = 60;

constexpr const char* shippedFiles = "cache_manifest.txt";  // lists those that came with the game

// Goes by the name, so the manifest and other files in the folder stay. The folder of others'
// pictures goes whole, whatever is in kept. A folder that cannot be opened counts as empty,
// because the iterator is given an error code.
void DropFiles(const std::filesystem::path& folder, const std::set<std::string>& kept) {
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        const std::string name = entry.path().filename();
        if (!name.starts_with(imagePrefix) || !name.ends_with(imageExtension) || kept.contains(name)) continue;
        std::filesystem::remove(entry.path(), error);
    }
    std::filesystem::remove_all(folder / othersFolder, error);
}

constexpr size_t largePicture = 512 * 1024;  // bytes of pixels
constexpr int longestSideShown = 1920;       // a chat may hold dozens of photographs, of 200 MB each

// They are named, not addressed.
bool IsBuiltIn(const std::string& address) { return IsDefaultAvatar(address) || address == "avatar_facebook"; }

// People take their pictures off social networks all the time.
bool IsWithdrawn(const std::string& address, const engine::WebReply& reply) {
    auto has = [&](const char* part) { return address.find(part) != std::string::npos; };
    return (reply.status == 403 || reply.status == 404) && (has("graph.facebook.com") || has("fbcdn.net"));
}

std::string EnsureHttps(std::string address) {
    if (address.starts_with("http://")) address.insert(4, "s");
    return address;
}

// What a worker makes of a file. It holds no pixels itself: awaiting it copies it.
struct Decoded {
    std::function<std::shared_ptr<engine::Texture>()> texture;  // none: not a picture
    bool isLarge = false;
};

// Runs in a worker. The size is taken after shrinking and before the move, which hands the pixels
// over to the upload.
Decoded Decode(const std::string& bytes) {
    auto picture =
        engine::AtMost(engine::Bitmap::Decode(std::as_bytes(std::span(bytes.data(), bytes.size()))), longestSideShown);
    const bool isLarge = picture.pixels.size() > largePicture;
    return {engine::Uploads::Begin(std::move(picture)), isLarge};
}

base::Async<engine::WebReply> FetchFromWeb(const std::string& address) {
    return engine::Web::Send({.address = address, .timeout = longestDownload});
}

// Gives a picture from the game's server the shape of a web reply, so that Download and FetchBytes
// need one set of rules for failures. Status 0 becomes a connection error; any other status but
// 200, such as 404, becomes a protocol error.
base::Async<engine::WebReply> AsWebReply(base::Async<IServerPictures::Fetched> fetching) {
    using Result = engine::WebReply::Result;
    // Also runs when the awaiting side drops this coroutine halfway, so the fetch does not go on
    // for nobody.
    const Finally giveUp([&] { fetching.Stop(); });
    IServerPictures::Fetched fetched = co_await fetching;
    engine::WebReply reply{.status = fetched.status, .body = std::move(fetched.bytes)};
    if (reply.status != 200) {
        reply.result = reply.status == 0 ? Result::ConnectionError : Result::ProtocolError;
        reply.error = reply.status == 0 ? "the server does not answer" : fmt::format("status {}", reply.status);
    }
    co_return reply;
}

}  // namespace

SERVICE(ImageContentCacheSystem).MadeBy([](IContext& game) {
    const auto server = game.Find<IServerPictures>();
    // hasServer keeps what was true at the start, while server is tested at each call. Together
    // they tell a game that had no server, whose addresses all go to the web, from one whose
    // server has gone since.
    const auto fetch = [server, hasServer = bool(server)](const std::string& address) {
        if (!hasServer || !IServerPictures::IsOwn(address)) return FetchFromWeb(address);
        // A download that waited in line can outlive its game, and the web knows nothing of the server's pictures.
        if (!server) throw base::Cancelled("the game has ended");
        return AsWebReply(server->Fetch(address));
    };
    return std::make_shared<ImageContentCacheSystem>(engine::Folders::Writable(), fetch);
});

ImageContentCacheSystem::ImageContentCacheSystem(std::filesystem::path folder, Fetch fetch)
    : _folder(std::move(folder)), _fetch(std::move(fetch)) {
    if (!_fetch) _fetch = FetchFromWeb;
    engine::Application::LowMemory.Add(this, &ImageContentCacheSystem::CleanRamCacheForAllTags);
}

// The address is brought to https first, so both spellings of it lead to one file.
// TryGetCachedSprite does the same before it uses an address as a key.
std::filesystem::path ImageContentCacheSystem::ImageUriToLocalPath(const std::string& address) const {
    const std::string known = EnsureHttps(address);
    // Files of earlier versions, and those that came with the game, are named so. Anybody can find another address with
    // the same number, so a picture of others gets no such name: it would take the place of the game's own.
    if (IServerPictures::IsOwn(known) && !IServerPictures::IsUpload(known))
        return _folder / fmt::format("{}{}{}", imagePrefix, StringHash(known), imageExtension);
    return _folder / othersFolder / (base::Hash(known) + std::string(imageExtension));
}

// Looks whether the file exists without reading it, so true does not promise that it can be
// decoded. An error while asking counts as not there.
bool ImageContentCacheSystem::IsSpriteCached(const std::string& address) const {
    std::error_code error;
    return IsBuiltIn(address) || _cachedSprites.contains(EnsureHttps(address)) ||
           std::filesystem::exists(ImageUriToLocalPath(address), error);
}

// A picture that is already on the disk is left there: it is neither read into memory nor noted
// under the tag. A failure ends in the log, as nobody awaits the result.
void ImageContentCacheSystem::TryCacheSprite(const std::string& address, const std::string& tag) {
    if (IsSpriteCached(address)) return;
    TryGetCachedSprite(address, tag).Then([address](const auto& picture) {
        if (picture.Error()) BDebug::LogWarning(LogCat::Resources, "no picture at {}", address);
    });
}

base::Async<ImageContentCacheSystem::Picture> ImageContentCacheSystem::TryGetCachedSprite(std::string address,
                                                                                          std::string tag) {
    if (IsBuiltIn(address)) co_return Picture(address);
    address = EnsureHttps(address);
    if (!address.starts_with("https://")) throw base::BadData("HttpError");
    // Must come before the look into memory and before Load. A picture found in memory is thereby
    // noted under this tag too, and Load keeps a picture in memory only if some tag lists it.
    _tagToKeysCollectionMap[tag].insert(address);
    if (const Picture* cached = _cachedSprites.Find(address)) co_return *cached;
    // Those who want the same one share the work.
    auto& known = _loading[address];
    if (!known) known = std::make_shared<Task>();
    // A copy, not the reference: Load erases the entry from _loading when it ends, while this
    // coroutine still needs the task to lower the count.
    const auto task = known;
    task->receivers++;
    // Lowers the count on success, on failure and when the one who asked stops waiting. Download
    // watches for zero; someone who asks again before it looks joins the same task and keeps it
    // going.
    const Finally leave([&] { task->receivers--; });
    // Load gets the task as a weak pointer, because the task owns the running Load and a shared
    // one would make them keep each other alive.
    if (!task->picture) task->picture = Load(address, task);
    Picture loaded = co_await task->picture;
    co_return loaded;
}

base::Async<ImageContentCacheSystem::Picture> ImageContentCacheSystem::Load(std::string address,
                                                                            std::weak_ptr<Task> task) {
    // Whatever happens, the next one who asks begins anew.
    const Finally forget([&] { _loading.erase(address); });

    const auto file = ImageUriToLocalPath(address);
    // The worker gets a copy of the path and nothing of this object. A missing file and a damaged
    // one both give an empty Decoded, which leads to the download below; the damaged one is
    // removed first.
    auto stored = base::Work([file]() -> Decoded {
        auto bytes = base::ReadFile(file);
        if (!bytes) return {};
        try {
            return Decode(*bytes);
        } catch (const std::exception& error) {
            base::LogWarning("{} is damaged and fetched again: {}", file.string(), error.what());
            std::error_code ignored;
            std::filesystem::remove(file, ignored);
            return {};
        }
    });
    Decoded decoded = co_await stored;
    if (!decoded.texture) {
        std::string bytes = co_await Download(address, task);
        // The worker takes a copy, since the bytes are still needed for the disk afterwards.
        auto decoding = base::Work([bytes] { return Decode(bytes); });
        try {
            decoded = co_await decoding;
        } catch (const std::exception& error) {
            BDebug::LogError(LogCat::General, "Texture deserialization failure: {} ! Url: {}", error.what(), address);
        }
        if (!decoded.texture) throw base::BadData("DataProcessingError");
        // Stores the bytes as they were fetched, not the shrunken picture, and is not awaited, so
        // the picture need not wait for the disk.
        SaveDataToHardDrive(file, std::move(bytes));
    }
    // Fresh memory for a large texture takes milliseconds, so no frame makes two.
    while (decoded.isLarge && std::exchange(_madeLargeIn, base::Clock::Frame()) == base::Clock::Frame()) {
        co_await base::NextFrame();
    }
    Picture picture(std::make_shared<engine::Sprite>(engine::Sprite::Of(decoded.texture())));
    // If its tag was cleaned meanwhile, no later cleaning would ever find it.
    const auto wantsIt = [&](const auto& tagged) { return tagged.second.contains(address); };
    if (std::ranges::any_of(_tagToKeysCollectionMap, wantsIt)) _cachedSprites[address] = picture;
    co_return picture;
}

// Waits for its turn and then for the reply, looking once a frame. An address stands in the line
// once, since _loading lets one Load run for it at a time.
base::Async<std::string> ImageContentCacheSystem::Download(std::string address, std::weak_ptr<Task> task) {
    base::Async<engine::WebReply> request;
    _downloads.push_back(address);
    // Leaving by any way must take the address out of the line, or those behind it would never
    // reach the front. The request is declared earlier, so it still exists when this stops it.
    const Finally leave([&] {
        request.Stop();
        std::erase(_downloads, address);
    });
    while (!request || !request.IsDone()) {
        // Tested while waiting in line as well, so an unwanted picture is dropped before it is
        // ever requested. The lock needs no test: _loading holds the task until Load ends.
        if (task.lock()->receivers == 0) throw base::Cancelled("UserAbortedError");
        if (!request && _downloads.front() == address) request = _fetch(address);
        co_await base::NextFrame();
    }
    engine::WebReply reply = request.Take();
    if (reply.Succeeded()) co_return std::move(reply.body);
    const bool isNetwork = reply.result == engine::WebReply::Result::ConnectionError;
    // Without a network that is no news.
    if (isNetwork && Connectivity::Reachable) {
        BDebug::LogError(LogCat::General, "Network Error: {} ! Url: {}", reply.error, address);
    } else if (!isNetwork && !IsWithdrawn(address, reply)) {
        BDebug::LogError(LogCat::General, "Protocol Error: {} ! for {}", reply.error, address);
    }
    throw base::Unavailable(isNetwork ? "NetworkError" : "HttpError");
}

base::Async<std::string> ImageContentCacheSystem::FetchBytes(std::string address) {
    address = EnsureHttps(address);
    if (!address.starts_with("https://")) throw base::BadData("HttpError");
    auto request = _fetch(address);
    const Finally giveUp([&] { request.Stop(); });
    engine::WebReply reply = co_await request;
    if (reply.Succeeded()) co_return std::move(reply.body);
    throw base::Unavailable(reply.result == engine::WebReply::Result::ConnectionError ? "NetworkError" : "HttpError");
}

// 16 << 20 is 16,777,216 bytes. If the system cannot tell how much is free, the answer is yes, and
// the write itself shows whether there was room.
bool ImageContentCacheSystem::HasRoomFor(const std::filesystem::path& folder) {
    constexpr std::uintmax_t leftToSaves = 16 << 20;
    std::error_code unknown;
    const auto room = std::filesystem::space(folder, unknown);
    return unknown || room.available >= leftToSaves;
}

// A full disk only means that the picture is fetched again another day.
base::Async<> ImageContentCacheSystem::SaveDataToHardDrive(std::filesystem::path file, std::string bytes) {
    // Asks about the main folder, as the one for others' pictures may have been removed by a
    // cleaning.
    auto writing = base::Work([file, folder = _folder, bytes = std::move(bytes)] {
        if (HasRoomFor(folder)) base::WriteFile(file, bytes);
    });
    try {
        co_await writing;
    } catch (const base::Unavailable& error) {
        BDebug::LogWarning(LogCat::Resources, "{}", error.what());
    }
}

// An address that another tag lists too leaves memory as well; whoever asks next has it loaded
// again, from the disk if it is there.
void ImageContentCacheSystem::CleanRamCacheForTag(const std::string& tag) {
    auto* addresses = _tagToKeysCollectionMap.Find(tag);
    if (!addresses) return;
    for (const auto& address : *addresses) _cachedSprites.erase(address);  // who still shows one keeps it
    _tagToKeysCollectionMap.erase(tag);
}

void ImageContentCacheSystem::CleanRamCacheForAllTags() {
    _cachedSprites.clear();
    _tagToKeysCollectionMap.clear();
}

// Each line of the manifest must be a whole file name, as names are compared in full. Without a
// manifest nothing is kept.
void ImageContentCacheSystem::CleanPersistantCache() {
    std::set<std::string> kept;
    std::ifstream manifest(_folder / shippedFiles);
    for (std::string name; std::getline(manifest, name);) kept.insert(name);
    DropFiles(_folder, kept);
}

// The manifest goes first, so that it does not list files already removed if this is cut short. It
// uses no member of an object, which is what lets it run on any thread.
void ImageContentCacheSystem::DropAllFiles(const std::filesystem::path& folder) {
    std::error_code ignored;
    std::filesystem::remove(folder / shippedFiles, ignored);
    DropFiles(folder, {});
}

}  // namespace Zelk
