#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "ui/modals/IModalsManager.h"

namespace engine {
class SceneObject;
}

// The ways from the HUD and its windows into features that lie above it. Each feature fills its own with a SERVICE.
namespace Zelk {

struct StoreVisit {
    std::string purchasePath = {};  // where it began, for analytics; empty: the path goes on
    ShowMode mode = ShowMode::Delayed;
    bool hideTabs = false;
    bool followBadges = false;      // scrolls to what has a badge
    bool endsWithPurchase = false;  // a detour: the player only lacks coins for something else
    std::string category = "regular";
    std::string itemUid = {};  // opens the tab that has this tile instead, and scrolls to it
    bool focusInstantly = false;
    std::string tag = "Iap";  // of the modal
};

class IStoreOpener {
public:
    virtual ~IStoreOpener() = default;
    virtual void StartPurchasePath(const std::string& origin) = 0;
    virtual void AppendToPurchasePath(const std::string& /*step*/) {}
    // Done when the player is back, in whatever way.
    virtual base::Async<> OpenStore(StoreVisit visit) = 0;
};

// Through the IStoreOpener, or else the plain modal.
base::Async<> VisitStore(IContext& context, StoreVisit visit);
// For a player who cannot pay for something: the store opens over what he is doing.
inline base::Async<> DetourThroughStore(IContext& context) {
    return VisitStore(context, {.mode = ShowMode::Immediate, .hideTabs = true, .endsWithPurchase = true});
}

// Videos that the player watches for a reward. Whoever keeps their limits fills this.
class IRewardedVideos {
public:
    virtual ~IRewardedVideos() = default;

    // A no is reported to analytics, unless the player is still offered another one.
    virtual bool IsAdAvailable(const std::string& placement, bool reportsRefusal = true) = 0;
    // True if it was watched to its end and counts. `source` is for analytics, where the placement does not say enough.
    virtual base::Async<bool> TryToPlayVideoAd(std::string placement, std::string source = {}) = 0;
};

// The banners under the window for a player without lives.
class IOutOfLivesBanners {
public:
    // A banner that leads elsewhere hands over that way. The window gives way, and comes back unless lives came of it.
    using Detour = std::function<void(std::function<base::Async<>()> way)>;
    virtual ~IOutOfLivesBanners() = default;
    // False if there are none. The window destroys the container's children when it closes.
    virtual bool FillContainerWithBanners(engine::SceneObject& container, Detour detour) = 0;
};

// The cards that a reward has brought.
class ICardRewards {
public:
    virtual ~ICardRewards() = default;
    virtual bool IsCollectionReward(const std::string& currencyUid) const = 0;
    virtual base::Async<> ShowCardsRewardScreen() = 0;  // done at once if no cards wait
};

}  // namespace Zelk
