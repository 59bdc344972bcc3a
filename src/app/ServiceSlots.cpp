/*
 * Holds the table that decides in which order services are added, and matches it with the services
 * that have registered themselves. A service either fills a slot by one of its names or comes
 * after a slot it mentions. ServicesAt makes that match, and the functions after it build on it:
 * one adds the services of a stage, one compares table and registry, one prints them. AddServices
 * itself reports neither a gap nor a double, so only CheckServiceSlots finds these.
 */
#include "app/ServiceSlots.h"

#include "core/context/Services.h"

namespace Zelk {

namespace {

// A slot without elsewhere needs exactly one service that fills it. One with elsewhere may stay
// unfilled, and then only marks the place for services that come after it.
struct Slot {
    std::string_view name;
    std::string_view elsewhere = {};  // who provides it instead of a SERVICE
};

// The stage is what AddServices looks for, and the title is only printed. The order of the slots
// counts when adding; the order of the stages themselves does not, as the caller asks for one
// stage at a time.
struct SlotsOfStage {
    ServiceStage stage;
    std::string_view title;
    std::vector<Slot> slots;
};

// The order in which services need each other: each finds the earlier ones initialised.
// clang-format off
const SlotsOfStage stages[] = {
    {ServiceStage::Platform, "The device's services", {
        {"NotificationCenter"},
        {"StandIns"},
        {"VantorManager"},
        {"FirebaseInitializer"},
        {"VantorRave"},
        {"VantorPurchase"},
        {"VantorGameReporting"},
        {"VantorCrashlytics"},
        {"DeviceSharing"},
        {"AndroidPermissionsController"},
        {"NotificationTray"},
    }},
    {ServiceStage::Priority, "Priority managers", {
        {"ILocalizationManager"},
        {"IScreensManager", "Interface::AddTo"},
        {"IModalsManager", "Interface::AddTo"},
        {"TransitionManager", "ScreensManager"},
        {"IGenericModalsBlocker", "Interface::AddTo"},
        {"PopupManager", "Interface::AddTo"},
        {"IOrientationTracker", "Interface::AddTo"},
        {"IThemeManager"},
        {"BundlesConfigUpdater"},
        {"LeanplumManager"},
        {"ConnectivityStatusManager"},
        {"RpcComm"},
        {"RPCService"},
        {"RaveController", "the step RaveInitializerCommand"},
        {"ScreenCommandManager"},
        {"IVibrationsWrapper"},
        {"GenericModalFactory"},
    }},
    {ServiceStage::Startup, "Startup managers", {
        {"DbManager"},
        {"IAccountManager"},
        {"LuaManager"},
        {"ICommandFactory", "the function CarryOut of the links"},
        {"ILevelsOrderingManager"},
        {"ILocationManager"},
    }},
    {ServiceStage::Initial, "Initial managers", {
        {"IPlayerManager"},
        {"IAsyncCommandManager"},
        {"AsyncCommandGenerator"},
        {"LocationBundleManager"},
        {"NotificationManager"},
        {"HelpDeskManager"},
        {"DailyTriviaServerDataHandler", "IAccountManager::LastTrivia"},
        {"DeepLinkManager"},
        {"ServerErrorManager"},
        {"DeeplinkExecutionManager"},
        {"ScreenRecorder"},
    }},
    {ServiceStage::Global, "Other services of the game", {
        {"FirebaseManager"},
        {"NotificationService"},
        {"CityResourceManager"},
        {"EpisodeResourceManager", "CityResourceManager"},
        {"GameEventResourceManager"},
        {"CityAssetProviderWrapper", "CityResourceManager"},
        {"PersistantCacheController", "CityResourceManager"},
        {"CollectionResourceManager"},
        {"MainProgressionResourceManager"},
        {"ImageContentCacheSystem"},
        {"PerformanceManager"},
        {"InboxManager"},
        {"CurrencyIconsLoader", "the function CurrencyIcon"},
        {"GameNotificationManager"},
        {"IOfflineAvatarProvider", "the sprites of DefaultAvatars"},
        {"SpawnerSettingsManager", "ILevelLoader::Settings"},
        {"IInputManager", "Interface::AddTo"},
        {"AssetDownloadManager"},
        {"Match3ResourceHelper", "plain functions of the board"},
    }},
    {ServiceStage::Player, "Services of the player", {
        {"ILockManager"},
        {"IWalletManager"},
        {"ILivesManager"},
        {"IBoosterManager"},
        {"PlayerProfileLocal"},
        {"PlayerSaveGameMonitor"},
        {"AnalyticsWalletMonitor"},
        {"AnalyticsInventoryMonitor"},
        {"AnalyticsPropertiesMonitor"},
        {"ILevelLoader"},
        {"POIManager"},
        {"ITutorialPlaybackController"},
        {"CharactersIconsLoader"},
        {"InfoModalFactory", "ShowGiftInfoModal"},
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
        {"FlagsLoader"},
        {"IUIWalletManager"},
        {"IPlayerFacts"},
        {"OverlayEffectRenderer"},
        {"GenericHudManager"},
        {"IFloatingTextManager", "Interface::AddTo"},
        {"HudSlotsManager"},
        {"AdsManager"},
        {"VideoAdsPlayer"},
        {"LevelNarrativeController"},
        {"IapPurchasesMonitor"},
        {"ScoreMultiplierProvider", "GetScoreStageMult"},
        {"FurryPalsManager"},
        {"GameEventManager"},
        {"RaceEventManager"},
        {"RoyaleEventManager"},
        {"TeamEventManager"},
        {"BrainCloudAvatarsManager"},
        {"StealingManager"},
        {"WeeklyLeaderboardManager"},
        {"LeaderboardManager"},
        {"IExternalLinksOpener"},
        {"PassportManager"},
        {"EndlessTreasureManager"},
        {"ButlerGiftManager"},
        {"CollectionManager"},
        {"ILevelByFlowProvider", "LevelSelectionHelper"},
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
        {"LevelStarter"},
        {"SideMapLevelStarter"},
        {"DebugLevelStarter"},
        {"IceBreakerManager"},
        {"ISocialManager"},
        {"BrainCloudChatManager"},
        {"BannerManager"},
        {"IEpisodeTaskManager"},
        {"IEpisodicScenesManager"},
    }},
};
// clang-format on

bool Fills(const ServiceEntry& service, const Slot& slot) {
    // A service that comes after another never fills a slot, even if one of its names is the
    // slot's. A service can have several names, and any one of them is enough.
    return service.after.empty() && std::ranges::count(service.names, slot.name) > 0;
}

// The one that fills it, then those that come after it.
std::vector<const ServiceEntry*> ServicesAt(const Slot& slot) {
    // Points into the registry instead of copying. CheckServiceSlots compares these addresses, so
    // the entries must stay where they are between two calls of All.
    std::vector<const ServiceEntry*> found;
    for (const auto& item : base::Registry<ServiceEntry>::All()) {
        // Put in front, because the registry may list a follower before the service it follows.
        // With follower X, filler F and follower Y registered in that order, the list grows from X
        // to F, X and then to F, X, Y.
        if (Fills(item.entry, slot)) found.insert(found.begin(), &item.entry);
        // No entry is added twice here: one that fills the slot has an empty after, and no slot's
        // name is empty. Followers of the same slot keep the order of the registry.
        if (item.entry.after == slot.name) found.push_back(&item.entry);
    }
    return found;
}

}  // namespace

void AddServices(ServiceStage stage, ContextBase& context, IContext& game) {
    // The result of the search is used unchecked, so each value of ServiceStage needs its row in
    // the table. A new stage without one would read past the end.
    for (const Slot& slot : std::ranges::find(stages, stage, &SlotsOfStage::stage)->slots) {
        // For a slot provided elsewhere this adds just what comes after it, if there is anything.
        for (const ServiceEntry* service : ServicesAt(slot)) service->add(context, game);
    }
}

// Looks from both sides: first that each slot has what it needs, then that each registered service
// has exactly one place. The first mismatch throws, so further ones show up only after that one is
// settled.
void CheckServiceSlots() {
    std::vector<const ServiceEntry*> placed;
    for (const auto& stage : stages) {
        for (const Slot& slot : stage.slots) {
            const auto services = ServicesAt(slot);
            // Services that fill the slot stand before those that follow it, so two of them always
            // take the first two places and looking at the second is enough.
            if (services.size() > 1 && Fills(*services[1], slot)) {
                throw base::BadCall(fmt::format("{} and {} both fill the slot {}", services[0]->names[0],
                                                services[1]->names[0], slot.name));
            }
            // If the first service does not fill the slot, none does, and there are only
            // followers. The test for empty comes first, so that services[0] exists when it is
            // read.
            if (slot.elsewhere.empty() && (services.empty() || !Fills(*services[0], slot)))
                throw base::BadCall(fmt::format("nobody fills the slot {}", slot.name));
            // Repeats are kept on purpose: the count below needs them.
            placed.insert(placed.end(), services.begin(), services.end());
        }
    }
    for (const auto& item : base::Registry<ServiceEntry>::All()) {
        // 0 means that neither a name nor the after of the service matches the table. 2 can come
        // from a service with two names that each have a slot.
        const auto slots = std::ranges::count(placed, &item.entry);
        if (slots != 1) throw base::BadCall(fmt::format("the service {} has {} slots; say After(…)", item.key, slots));
    }
}

// Gives each slot a line and puts the services that come after it below, indented further. It
// checks nothing, so it also describes a table that CheckServiceSlots would refuse.
std::string DescribeServices() {
    std::string text;
    for (const auto& stage : stages) {
        text += fmt::format("\n{}:\n\n", stage.title);
        for (const Slot& slot : stage.slots) {
            const auto services = ServicesAt(slot);
            // Leads to "IScreensManager: Interface::AddTo" for a slot provided elsewhere, and to
            // the bare name for the others.
            text += fmt::format("    {}{}{}\n", slot.name, slot.elsewhere.empty() ? "" : ": ", slot.elsewhere);
            for (const ServiceEntry* service : services) {
                // The service that fills the slot is left out, since the slot's own line already
                // stands for it.
                if (!Fills(*service, slot)) text += fmt::format("        {}\n", service->names[0]);
            }
        }
    }
    return text;
}

}  // namespace Zelk
