/*
 * Lists services by group, each entry pairing a name with a function that makes the service and
 * registers it. AddServices walks through such a list and calls these functions in its order; an
 * entry without a function only keeps a name in its place. Services that need no arguments come
 * from the Service template, while those with arguments, several keys or a partner have an Add
 * function of their own. What is made goes into the context, and what it is made from is taken out
 * of the game, which therefore has to hold it beforehand.
 */
#include "app/Services.h"

#include "app/PlayerFacts.h"
#include "app/commands/AsyncCommandGenerator.h"
#include "app/commands/AsyncCommandManager.h"
#include "app/commands/ScreenCommandManager.h"
#include "app/device/ExternalLinksOpener.h"
#include "app/device/PerformanceManager.h"
#include "app/monitors/AnalyticsPropertiesMonitor.h"
#include "app/monitors/CurrencyMonitors.h"
#include "app/monitors/PlayerSaveGameMonitor.h"
#include "core/ClassName.h"
#include "engine/assets/Folders.h"
#include "level/LevelLoader.h"
#include "level/LevelLockManager.h"
#include "level/LevelStarter.h"
#include "level/LocationManager.h"
#include "player/BoostersManager.h"
#include "player/LivesManager.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfileLocal.h"
#include "player/database/CachedProfile.h"
#include "player/wallet/WalletManager.h"
#include "ui/effects/OverlayEffectRenderer.h"
#include "ui/images/ImageContentCacheSystem.h"
#include "ui/themes/ThemeManager.h"
#include "ui/widgets/GenericModalFactory.h"
#include "ui/widgets/ViewUtilities.h"

namespace Zelk {

namespace {

// The service that answers for one interface, made without arguments.
template <class Key, class Made = Key>
ServiceEntry Service() {
    // Service<ILivesManager, LivesManager>() makes a LivesManager that is found as ILivesManager;
    // Service<PerformanceManager>() is found by its own class. Made must derive from Key for the
    // pointer to convert. The object is made when add is called, not when the list is built, so a
    // second call of add makes a fresh one.
    return {ClassName(typeid(Key)),
            [](ContextBase& context, IContext&) { context.AddServiceToRegister<Key>(std::make_shared<Made>()); }};
}

// Leaves add empty, so AddServices passes over it. The entry keeps the name in its place and tells
// who provides the service.
ServiceEntry FromInterface(const char* name) { return {.name = name, .elsewhere = "Interface::AddTo"}; }

// A service that is there already, for those that own it together with others.
template <class T>
std::shared_ptr<T> Share(const IContext& game) {
    // Joins the owners the object already has. A new shared_ptr made from the plain reference
    // would count on its own and delete the object a second time. The object must therefore
    // already be held by a shared_ptr, or shared_from_this throws.
    return std::static_pointer_cast<T>(game.Resolve<T>()->shared_from_this());
}

void AddAsyncCommands(ContextBase& context, IContext&) {
    // One object under two keys, so that whoever asks for the interface and whoever asks for the
    // class share the same state. Two calls of make_shared would split it.
    auto manager = std::make_shared<AsyncCommandManager>();
    context.AddServiceToRegister<IAsyncCommandManager>(manager);
    context.AddServiceToRegister<AsyncCommandManager>(manager);
}

void AddImages(ContextBase& context, IContext&) {
    // The folder is asked for when the service is added, so it has to be settled by then, but not
    // yet when the list is built.
    context.AddServiceToRegister<ImageContentCacheSystem>(
        std::make_shared<ImageContentCacheSystem>(engine::Folders::Writable()));
}

// Two services from one entry: CachedProfile stands in none of the lists below and is registered
// only here. Both keep to the same writable folder.
void AddDatabase(ContextBase& context, IContext&) {
    const auto folder = engine::Folders::Writable();
    context.AddServiceToRegister<DbManager>(std::make_shared<DbManager>(folder / "Cache.db"));
    context.AddServiceToRegister<CachedProfile>(std::make_shared<CachedProfile>(folder));
}

void AddThemes(ContextBase& context, IContext&) {
    auto themes = std::make_shared<ThemeManager>();
    context.AddServiceToRegister<IThemeManager>(themes);
    // PlayerFacts asks for ThemeManager by its class and not by the interface, so this second key
    // is needed.
    context.AddServiceToRegister<ThemeManager>(themes);
}

void AddOverlayEffects(ContextBase& context, IContext&) {
    // The instance exists apart from the context, and its address is registered instead of a newly
    // made object. Adding it again for another player therefore gives the same renderer, with
    // whatever state it has.
    context.AddServiceToRegister<OverlayEffectRenderer>(&OverlayEffectRenderer::Instance());
}

void AddLevelsOrdering(ContextBase& context, IContext&) {
    auto ordering = std::make_shared<LevelsOrderingManager>();
    // Has to be the very object registered below. With another one, level configs and the services
    // that ask the context could follow different orderings.
    LevelConfigExtension::SetOrdering(*ordering);
    context.AddServiceToRegister<ILevelsOrderingManager>(ordering);
    context.AddServiceToRegister<LevelsOrderingManager>(ordering);
}

// Shares the Preferences that the game already holds, because a second object for the same file
// would overwrite what the first has written.
void AddProfile(ContextBase& context, IContext& game) {
    context.AddServiceToRegister<PlayerProfileLocal>(std::make_shared<PlayerProfileLocal>(Share<Preferences>(game)));
}

void AddPlayerManager(ContextBase& context, IContext& game) {
    // The save comes from the game and is not made here, so LocalGameSave must be registered there
    // before this runs. The manager becomes one of its owners.
    auto manager = std::make_shared<PlayerManager>(Share<LocalGameSave>(game));
    context.AddServiceToRegister<IPlayerManager>(manager);
    context.AddServiceToRegister<PlayerManager>(manager);
}

}  // namespace

// Built at the first call and kept until the program ends, so the reference stays valid and later
// calls return the same list. The same holds for the lists below.
const std::vector<ServiceEntry>& PriorityManagers() {
    static const std::vector<ServiceEntry> services{
        FromInterface("IScreensManager"),
        FromInterface("IModalsManager"),
        FromInterface("TransitionManager"),
        FromInterface("IGenericModalsBlocker"),
        FromInterface("PopupManager"),
        FromInterface("IOrientationTracker"),
        {"IThemeManager", AddThemes},
        {"BundlesConfigUpdater"},
        {"LeanplumManager"},
        {"IRPCService"},
        {"IRaveController"},
        Service<ScreenCommandManager>(),
        {"IVibrationsWrapper"},
        Service<GenericModalFactory>(),
    };
    return services;
}

// Two entries register something: the levels' ordering, under two keys, and after it the
// LocationManager.
const std::vector<ServiceEntry>& StartupManagers() {
    static const std::vector<ServiceEntry> services{
        {"LuaManager"},
        {"ICommandFactory"},
        {"ILevelsOrderingManager", AddLevelsOrdering},
        Service<ILocationManager, LocationManager>(),
    };
    return services;
}

// Only the first two entries make anything. The others hold a name and are passed over when the
// list is added.
const std::vector<ServiceEntry>& InitialManagers() {
    static const std::vector<ServiceEntry> services{
        {"IAsyncCommandManager", AddAsyncCommands},
        Service<AsyncCommandGenerator>(),
        {"LocationBundleManager"},
        {"INotificationManager"},
        {"ILeaderboardManager"},
        {"WeeklyLeaderboardManager"},
        {"IHelpDeskManager"},
        {"DailyTriviaServerDataHandler"},
        {"IDeepLinkManager"},
        {"ServerErrorManager"},
        {"DeeplinkExecutionManager"},
        {"ScreenRecorder"},
    };
    return services;
}

// DbManager's entry brings CachedProfile with it, the images get the writable folder, and
// PerformanceManager is made without arguments. The entries with elsewhere name who does the work
// instead, and have no function to call.
const std::vector<ServiceEntry>& GlobalServices() {
    static const std::vector<ServiceEntry> services{
        {"FirebaseManager"},
        {"INotificationService"},
        {"CityResourceManager"},
        {"EpisodeResourceManager"},
        {"IGameEventResourceManager"},
        {"ICityAssetsProvider"},
        {"PersistantCacheController"},
        {"DbManager", AddDatabase},
        {"ICollectionResourceManager"},
        {"IMainProgressionResourceManager"},
        {"ImageContentCacheSystem", AddImages},
        Service<PerformanceManager>(),
        {"InboxManager"},
        {"CurrencyIconsLoader"},
        {"GameNotificationManager"},
        {"IOfflineAvatarProvider"},
        {.name = "SpawnerSettingsManager", .elsewhere = "ILevelLoader::Settings"},
        FromInterface("IInputManager"),
        {"AssetDownloadManager"},
        {.name = "Match3ResourceHelper", .elsewhere = "plain functions of the board"},
    };
    return services;
}

// Making these needs Preferences and LocalGameSave in the game already. IPlayerManager and
// IWalletManager stand well before IPlayerFacts, whose PlayerFacts resolves both as soon as it is
// initialised; keep that order when moving entries.
const std::vector<ServiceEntry>& PlayerServices() {
    static const std::vector<ServiceEntry> services{
        {"IPlayerManager", AddPlayerManager},
        Service<IWalletManager, WalletManager>(),
        Service<ILivesManager, LivesManager>(),
        Service<IBoosterManager, BoostersManager>(),
        {"PlayerProfileLocal", AddProfile},
        Service<PlayerSaveGameMonitor>(),
        Service<AnalyticsWalletMonitor>(),
        Service<AnalyticsInventoryMonitor>(),
        Service<AnalyticsPropertiesMonitor>(),
        Service<ILevelLoader, LevelLoader>(),
        {"POIManager"},
        {"ITutorialPlaybackController"},
        Service<CharactersIconsLoader>(),
        {"InfoModalFactory"},
        Service<ILockManager, LevelLockManager>(),
        {"QuestsSorter"},
        {"WondersManager"},
        {"VideoAdManager"},
        {"IapManager"},
        {"GachaManager"},
        {"QuestManager"},
        {"PoiParameterStack"},
        {"SimpleActionController"},
        {"POILikesManager"},
        {"FakeUsersManager"},
        {"PlayerComEventsManager"},
        {"LevelLocationManager"},
        Service<FlagsLoader>(),
        {"IUIWalletManager"},
        Service<IPlayerFacts, PlayerFacts>(),
        {"OverlayEffectRenderer", AddOverlayEffects},
        {"GenericHudManager"},
        FromInterface("IFloatingTextManager"),
        {"HudSlotsManager"},
        {"IAdsManager"},
        {"VideoAdsPlayer"},
        {"LevelNarrativeController"},
        {"IapPurchasesMonitor"},
        {"ScoreMultiplierProvider"},
        {"FurryPalsManager"},
        {"IGameEventManager"},
        {"IRaceEventManager"},
        {"IRoyaleEventManager"},
        {"ITeamEventManager"},
        {"BrainCloudAvatarsManager"},
        {"StealingManager"},
        {"WeeklyLeaderboardRewardsManager"},
        Service<IExternalLinksOpener, ExternalLinksOpener>(),
        {"PassportManager"},
        {"EndlessTreasureManager"},
        {"IButlerGiftManager"},
        {"ICollectionManager"},
        {"ILevelByFlowProvider"},
        {"AdCapManager"},
        {"RewardsContactDataManager"},
        {"VipProductsManager"},
        {"IAPBasketManager"},
        {"TipJarManager"},
        {"IapPurchaseProcessor"},
        {"PromotionManager"},
        {"AutoPopupManager"},
        {"FlowController"},
        {"AdLootboxManager"},
        {"DailyTriviaManager"},
        Service<LevelStarter>(),
        {"SideMapLevelStarter"},
        Service<DebugLevelStarter>(),
        {"IceBreakerManager"},
        {"ISocialManager"},
        {"IChatManager"},
        {"BannerManager"},
        {"IEpisodeTaskManager"},
        {"IEpisodicScenesManager"},
    };
    return services;
}

// Calls the functions strictly in the order of the list, so moving an entry changes when its
// service is registered. Names are not compared here: a name listed twice with a function would be
// added twice.
void AddServices(const std::vector<ServiceEntry>& services, ContextBase& context, IContext& game) {
    for (const auto& service : services) {
        // Entries with just a name, and those from FromInterface, have an empty add that must not
        // be called.
        if (service.add) service.add(context, game);
    }
}

}  // namespace Zelk
