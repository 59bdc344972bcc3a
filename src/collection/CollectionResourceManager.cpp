/*
 * Downloads the bundle of card pictures in the background and hands out single sprites, which it
 * keeps in _pictures while a hold from Use is alive. Entering a screen that leads to the
 * collection, or regaining the network on one, starts the download through FetchPictures. A window
 * has to take its hold before it loads, since GetCardIcon keeps nothing without a user. When the
 * last hold goes, the pictures are dropped after a short delay.
 */
#include "collection/CollectionResourceManager.h"

#include "assets/bundles/AssetBundleManager.h"
#include "base/Patience.h"
#include "collection/CollectionManager.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/app/Application.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundles.h"
#include "engine/scene/Template.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

SERVICE(CollectionResourceManager);

static void JoinCardPictures(IContext& context) { context.Resolve<CollectionResourceManager>()->Init(context); }
GAME_HOOK(PlayerServicesMade, Features, JoinCardPictures);

static constexpr double longestWaitForPictures = 4, secondsUntilWindowHasLeft = 0.5;

static bool LeadsToCollection(ScreenType screen) {
    return screen == ScreenType::EpisodeScreen || screen == ScreenType::SideMapScreen ||
           screen == ScreenType::PopupCityScreen;
}

void CollectionResourceManager::Init(IContext& playerContext) {
    // The newest context is stored in any case, but the handlers are added only the first time, so
    // a second call does not register them twice.
    if (std::exchange(_context, &playerContext)) return;
    playerContext.Resolve<ScreensManager>()->AddResourceManager(this);
    Connectivity::Changed.Add(this, &CollectionResourceManager::OnConnectivityChanged);
    engine::Application::LowMemory.Add(this, &CollectionResourceManager::UnloadResources);
    _users.Changed.Add(this, [this](bool isUsed) {
        if (!isUsed) UnloadWhenWindowsHaveLeft();
    });
}

bool CollectionResourceManager::IsLoaded() const { return engine::Bundles::IsPresent(CardsBundle); }

base::Async<> CollectionResourceManager::TryReload(std::string, ScreenType screen) {
    if (!_context || !LeadsToCollection(screen) || _context->Resolve<CollectionManager>()->IsLocked()) co_return;
    FetchPictures();
}

void CollectionResourceManager::OnConnectivityChanged(bool isConnected) {
    const auto screens = _context ? _context->Find<IScreensManager>() : nullptr;
    if (isConnected && screens && LeadsToCollection(screens->TargetScreen())) FetchPictures();
}

// Does not test _context itself; both callers make sure of it first.
void CollectionResourceManager::FetchPictures() {
    if (IsLoaded() || !Connectivity::Reachable || _context->Resolve<CollectionManager>()->IsLocked()) return;
    _context->Resolve<AssetBundleManager>()->DownloadBundleInBackground({CardsBundle},
                                                                        AssetBundleManager::UsualRetries);
}

base::Async<CollectionResourceManager::Picture> CollectionResourceManager::GetCardIcon(std::string spriteName) {
    if (const Picture* kept = _pictures.Find(spriteName)) co_return *kept;
    if (!IsLoaded() && !Connectivity::Reachable) co_return Picture();
    try {
        const Picture picture = co_await engine::Assets::Load<engine::Sprite>(spriteName);
        // An empty result is not stored, so a later call tries again, and a load that ends after
        // the last user has gone leaves nothing in the map.
        if (picture && _users.Any()) _pictures[spriteName] = picture;
        co_return picture;
    } catch (const base::Cancelled&) {  // the game restarts
    } catch (const std::exception& error) {
        BDebug::LogError(LogCat::Resources, "Exception in CollectionResourceManager: {}", error.what());
    }
    co_return Picture();
}

base::Async<> CollectionResourceManager::LoadCardsAtlases(std::vector<std::string> setUids) {
    std::vector<base::Async<Picture>> loads;
    const CardCatalog& catalog = _context->Resolve<CollectionManager>()->Catalog();
    for (const std::string& uid : setUids) {
        if (const CardSetRow set = catalog.FindSet(uid)) loads.push_back(GetCardIcon(set->SpriteName));
        for (const CardRow& card : catalog.GetCardsOfSet(uid)) loads.push_back(GetCardIcon(card->SpriteName));
    }
    // One patience covers the whole list: the four seconds are shared by all pictures, not granted
    // to each.
    base::Patience patience("the cards' pictures", longestWaitForPictures);
    for (const auto& load : loads) {
        while (!load.IsDone() && patience.Lasts()) co_await base::NextFrame();
    }
}

base::Async<> CollectionResourceManager::UnloadWhenWindowsHaveLeft() {
    // A window may take a new hold during this half second, for instance between two packs.
    // UnloadResources then finds a user and keeps the pictures.
    co_await base::RealSeconds(secondsUntilWindowHasLeft);
    if (_context) UnloadResources();
}

void CollectionResourceManager::UnloadResources() {
    // Low memory leads here too, and pictures in use must stay even then.
    if (_users.Any() || _pictures.empty()) return;
    // The map's own handles must go first, or the pictures would still count as used.
    _pictures.clear();
    engine::Assets::FreeUnused();
}

}  // namespace Zelk
