#pragma once

#include "base/Hold.h"
#include "base/OrderedMap.h"
#include "core/context/IContext.h"
#include "engine/assets/Kinds.h"
#include "ui/screens/ISpecializedResourceManager.h"

namespace Zelk {

// The pictures of the cards are a download, and in memory only while a window of the collection needs them. The windows
// themselves come with the game, so a pack can be opened without the network.
class CollectionResourceManager : public base::Service, public ISpecializedResourceManager {
public:
    static constexpr const char* CardsBundle = "downloadable/collection/cards";
    using Picture = engine::Asset<engine::Sprite>;

    void Init(IContext& playerContext);
    base::Async<> TryReload(std::string screenName, ScreenType screen) override;
    bool IsRequired() const override { return false; }

    bool IsLoaded() const;  // the pictures are on this device
    // Empty if it cannot be had. It stays in memory until the last user has gone.
    base::Async<Picture> GetCardIcon(std::string spriteName);
    // For a window that would rather open with its pictures. A slow download is not waited for.
    base::Async<> LoadCardsAtlases(std::vector<std::string> setUids);
    void PreWarm() { LoadCardsAtlases({"collection_set_1", "collection_set_2"}); }

    base::Hold Use() { return _users.Take("window"); }

private:
    void FetchPictures();
    void OnConnectivityChanged(bool isConnected);
    base::Async<> UnloadWhenWindowsHaveLeft();
    void UnloadResources();

    base::Ref<IContext> _context;
    base::OrderedMap<std::string, Picture> _pictures;
    base::Holds _users;
};

}  // namespace Zelk
