#pragma once

#include "core/context/IContext.h"
#include "engine/assets/Kinds.h"
#include "engine/draw/Sprite.h"
#include "engine/web/Web.h"

#include <deque>
#include <filesystem>
#include <set>

namespace Zelk {

// Pictures from web addresses: avatars, photos, attachments. Each is fetched once, then kept in memory under the tag of
// whoever asked, and on the disk.
class ImageContentCacheSystem : public base::Service, public IContextReleasable {
public:
    using Picture = engine::Asset<engine::Sprite>;
    using Fetch = std::function<base::Async<engine::WebReply>(const std::string& address)>;

    explicit ImageContentCacheSystem(std::filesystem::path folder, Fetch fetch = nullptr);
    void ReleaseByContext(IContext&) override { CleanRamCacheForAllTags(); }

    // Done at once if it is in memory; so are the game's own avatars, which go by their names. Throws Unavailable or
    // BadData, whose text is "NetworkError", "HttpError" or "DataProcessingError". Downloads take turns; one that all
    // who asked for it have stopped is given up.
    base::Async<Picture> TryGetCachedSprite(std::string address, std::string tag);
    // In memory or on the disk.
    bool IsSpriteCached(const std::string& address) const;
    // Ahead of its use.
    void TryCacheSprite(const std::string& address, const std::string& tag);

    // For what is no picture, such as a film: fetched out of turn, and not kept. Throws as TryGetCachedSprite does.
    base::Async<std::string> FetchBytes(std::string address);

    void CleanRamCacheForTag(const std::string& tag);
    void CleanRamCacheForAllTags();
    // All files but those that came with the game.
    void CleanPersistantCache();
    // Those too: a start with room copies them again. On any thread.
    static void DropAllFiles(const std::filesystem::path& folder);
    // Pictures can be fetched again, so the last of a disk is left to what cannot.
    static bool HasRoomFor(const std::filesystem::path& folder);

    std::filesystem::path ImageUriToLocalPath(const std::string& address) const;

private:
    struct Task {
        base::Async<Picture> picture;
        int receivers = 0;
    };

    base::Async<Picture> Load(std::string address, std::weak_ptr<Task> task);
    base::Async<std::string> Download(std::string address, std::weak_ptr<Task> task);
    base::Async<> SaveDataToHardDrive(std::filesystem::path file, std::string bytes);

    std::filesystem::path _folder;
    Fetch _fetch;
    base::OrderedMap<std::string, Picture> _cachedSprites;  // by address
    base::OrderedMap<std::string, std::shared_ptr<Task>> _loading;
    uint64_t _madeLargeIn = ~uint64_t(0);  // the frame
    std::deque<std::string> _downloads;    // it is the turn of the first one
    base::OrderedMap<std::string, std::set<std::string>> _tagToKeysCollectionMap;
};

}  // namespace Zelk
