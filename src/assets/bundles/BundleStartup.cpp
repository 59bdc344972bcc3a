/*
 * Sets up the bundle services at the start of the game and wires them to the engine, the server's
 * tables and the account. SetUpBundles registers the provider and the manager that
 * MergeBundleConfigs later resolves, so it has to run first. After a merge the provider tells the
 * engine which versions hold, and newer versions of shipped bundles are then fetched in the
 * background. CleanUpBundles removes installed bundles, and the hook at the end gives up the
 * downloads.
 */
#include "assets/bundles/AssetBundleManager.h"
#include "assets/bundles/CachedBundleInfoProvider.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "core/device/Preferences.h"
#include "engine/assets/Bundles.h"
#include "player/IAccountManager.h"

// What the start of the game does about bundles, in its order.
namespace Zelk {

SERVICE(BundlesConfigUpdater);

static base::Async<> SetUpBundles(IncrementalContext& game) {
    const auto provider = std::make_shared<CachedBundleInfoProvider>();
    const auto bundles = std::make_shared<AssetBundleManager>(game);
    // One provider and one manager are registered under several types, so whoever asks for an
    // interface shares the state of whoever asks for the class.
    game.AddServiceToRegister<CachedBundleInfoProvider>(provider);
    game.AddServiceToRegister<IBundleInfoProvider>(provider);
    game.AddServiceToRegister<ISpriteAtlasInfoProvider>(provider);
    game.AddServiceToRegister<AssetBundleManager>(bundles);
    game.AddServiceToRegister<IBundleDownloader>(bundles);
    game.RegisterContext();
    // The engine keeps this function in a static, so it tests its Ref at each call and throws
    // Unavailable when there is no manager, instead of calling through a dead one.
    engine::Bundles::Fetch = [bundles = base::Ref(bundles.get())](const std::string& name) {
        if (!bundles) throw base::Unavailable("nobody fetches the bundle '" + name + "'");
        return bundles->Load({name}, LoadPriority::Immediate);
    };
    return engine::Bundles::RemoveDamaged();
}
START_STEP("InitialAssetBundleCommand", SetUpBundles);

// Nobody would ask for these, since the versions that came with the game serve meanwhile.
static void FetchNewerVersionsOfShipped(AssetBundleManager& bundles) {
    auto names = engine::Bundles::Names();
    // Of a shipped bundle that is present, a shipped one that is not and one that never shipped,
    // only the second stays in the list.
    std::erase_if(names,
                  [](auto& name) { return !engine::Bundles::IsShipped(name) || engine::Bundles::IsPresent(name); });
    if (!names.empty()) bundles.DownloadBundleInBackground(names, AssetBundleManager::UsualRetries);
}

static base::Async<> MergeBundleConfigs(IncrementalContext& game) {
    const auto bundles = game.Resolve<AssetBundleManager>();
    const auto updater = game.Resolve<BundlesConfigUpdater>();
    // Apply is added ahead of the fetch because the fetch reads names and presence from
    // engine::Bundles, which Apply brings up to date. Both are added before Initialize, so a merge
    // that happens during it finds them.
    updater->OnMerged.Add(game.Resolve<CachedBundleInfoProvider>().Get(), &CachedBundleInfoProvider::Apply);
    updater->OnMerged.Add(bundles.Get(), [bundles] { FetchNewerVersionsOfShipped(*bundles); });
    updater->Initialize(game);
    game.Resolve<IAccountManager>()->Authenticated.Add(bundles.Get(),
                                                       &AssetBundleManager::CheckRemainingBundleNeedToBeDownloaded);
    co_return;
}
START_STEP("MergeBundleConfigsCommand", MergeBundleConfigs);

// A developer who has changed to another server starts without the bundles of the former one.
static base::Async<> CleanUpBundles(IncrementalContext& game) {
    constexpr const char* key = "LastSelectedEnvType";
    const auto facts = game.Resolve<GameFacts>();
    if (!facts->flags.ZelkDebug) return engine::Bundles::RemoveInstalled(false);
    const auto preferences = game.Resolve<Preferences>();
    const int environment = int(facts->environment);
    // Without a stored value the current environment is the default, so a first run counts as no
    // change. With 1 stored and 2 selected this is true once, as 2 is stored next.
    const bool hasChanged = preferences->GetInt(key, environment) != environment;
    preferences->SetInt(key, environment);
    preferences->Save();
    return engine::Bundles::RemoveInstalled(hasChanged);
}
START_STEP("BundleCleanupCommand", CleanUpBundles);

static void StopDownloads(IContext& context) {
    // Find may give nothing, as when the game ends before SetUpBundles has registered a manager,
    // and then there is nothing to stop.
    if (const auto bundles = context.Find<AssetBundleManager>()) bundles->Restart();
}
GAME_HOOK(Ending, Downloads, StopDownloads);

}  // namespace Zelk
