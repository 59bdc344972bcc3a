#include "app/monitors/AnalyticsPropertiesMonitor.h"

#include "core/analytics/Analytics.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/PlatformUtil.h"
#include "core/text/TextUtility.h"
#include "engine/app/Device.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(AnalyticsPropertiesMonitor);

static void UpdateProperties(IContext& context) {
    if (const auto monitor = context.Find<AnalyticsPropertiesMonitor>()) monitor->UpdatePlayerAnalyticsProperties();
}
GAME_HOOK(PlayerReady, 50, UpdateProperties);
GAME_HOOK(GoingToBackground, 50, UpdateProperties);

namespace {

const char* ToText(bool value) { return value ? "True" : "False"; }

// The help desk's fields.
constexpr int64_t playerSegmentField = 22741902727579, lastPlayedLevelField = 360009862814;

// Earlier versions have set these.
constexpr const char* unusedProperties[] = {"IsPayer",
                                            "IsWhale",
                                            "FacebookID",
                                            "wallet_art",
                                            "wallet_culture",
                                            "wallet_green",
                                            "wallet_life_inf",
                                            "current_level_played",
                                            "current_level_tier",
                                            "current_location_played",
                                            "powerup_linecrush",
                                            "powerup_bomb",
                                            "powerup_lightningstrike"};

}  // namespace

void AnalyticsPropertiesMonitor::InitializeByContext(IContext& context) {
    _dispatcher = context.Resolve<MessageDispatcher>();
    _playerManager = context.Resolve<IPlayerManager>();
    _walletManager = context.Resolve<IWalletManager>();
    _locationManager = context.Resolve<ILocationManager>();
    _profile = context.Resolve<PlayerProfileLocal>();
    _userSettings = context.Resolve<UserSettings>();
    _dispatcher->AddListener(this, &AnalyticsPropertiesMonitor::OnFirstLevelMove);
    _dispatcher->AddListener(this, &AnalyticsPropertiesMonitor::OnBoosterSpent);
    _dispatcher->AddListener(this, &AnalyticsPropertiesMonitor::OnLevelFinished);
}

void AnalyticsPropertiesMonitor::TransactionMade(const Transaction& transaction) {
    if (!transaction.IsDebug && !transaction.Category.empty()) UpdatePlayerAnalyticsProperties();
}

const char* AnalyticsPropertiesMonitor::GetPlayerSegment(double totalIapUsd) {
    if (totalIapUsd > 500) return "superfans_plus";
    if (totalIapUsd > 100) return "superfans";
    if (totalIapUsd > 20) return "fans";
    if (totalIapUsd > 5) return "supporters";
    return totalIapUsd > 0 ? "coffeebuyers" : "player";
}

void AnalyticsPropertiesMonitor::UpdatePlayerAnalyticsProperties() {
    for (const char* name : unusedProperties) Analytics::SetUserProperty(name, {});
    auto player = _playerManager->Player();
    if (!player) return base::LogError("Couldn't setup player analytics, IPlayer is null");
    SetPlayer(*player);
    SetWallet(*player);
    SetProgress(*player);
    const auto level = _profile->GetLastLevelPlayedData();
    base::OrderedMap<int64_t, std::string> helpDesk;
    helpDesk[playerSegmentField] = std::string("quelt_") + GetPlayerSegment(player->PlayerDO().TotalIAPUSD);
    if (!level.LevelUid.empty()) {
        SetLastLevel(level);
        helpDesk[lastPlayedLevelField] = level.LastPlayedMarkerUid;
    }
    if (!std::exchange(_hardwarePropertiesSet, true)) SetHardwareInformationInUserProperties();
}

void AnalyticsPropertiesMonitor::SetPlayer(const Player& player) {
    const auto& record = player.PlayerDO();
    Analytics::SetUserProperty("player_segment", GetPlayerSegment(record.TotalIAPUSD));
    Analytics::SetUserProperty("is_payer", ToText(player.IsPayer()));
    Analytics::SetUserProperty("is_whale", ToText(player.IsWhale()));
    Analytics::SetUserProperty("in_game_notif_settings", ToText(_userSettings->NotificationsON()));
    const bool mayNotify = PlatformUtil::Facts().isPushNotificationEnabled;
    Analytics::SetUserProperty("notif_permissions", ToText(mayNotify));
    Analytics::SetUserProperty("notifications_enabled", ToText(mayNotify && _userSettings->NotificationsON()));
    Analytics::SetUserProperty("number_ads_watched", std::to_string(record.Stats->AdsWatched));
    Analytics::SetUserProperty("is_bgm_on", ToText(_userSettings->MusicOn()));
    Analytics::SetUserProperty("win_after_iap_levels", std::to_string(record.WinAfterIapLevels));
    Analytics::SetUserProperty("win_rate_after_iap_levels", std::to_string(record.WinRateAfterIapLevels));
    Analytics::SetUserProperty("assist_system_uid_after_iap_levels", std::to_string(record.AssistUidAfterIapLevels));
}

void AnalyticsPropertiesMonitor::SetWallet(const Player& player) {
    auto set = [&](const char* name, int64_t amount) {
        Analytics::SetUserProperty(std::string("wallet_") + name, std::to_string(amount));
    };
    for (const char* id : {"regular", "premium", "vip", "life"})
        set(id, _walletManager->Balance().GetCurrencyDelta(id));
    const auto& inventory = player.Inventory();
    for (const char* id : {"linecrush", "bomb", "propeller", "lightningstrike", "shovel", "vertical", "horizontal"}) {
        set(id, inventory.GetBoosterAmount(id));
    }
    for (const char* id : {"plusone", "extra_moves_5"}) set(id, inventory.GetItemCount(id));
    set("stars", inventory.GetItemCount("star"));
    set("cards", player.CollectionCardsCount());
    set("wild_card_tokens", player.WildCardTokensCount());
    set("wild_cards", player.WildCardsCount());
}

void AnalyticsPropertiesMonitor::SetProgress(const Player& player) {
    Analytics::SetUserProperty("last_location_unlocked", _locationManager->GetLastUnlockedLocation());
    const auto& levels = player.PlayerDO().LevelStates;
    const auto passed =
        std::find_if(levels.rbegin(), levels.rend(), [](const auto& state) { return state->Stage > 0; });
    const std::string uid(passed == levels.rend() ? "" : (*passed)->SourceUid.View());
    Analytics::SetUserProperty("highest_passed_level", uid);
    Analytics::SetUserProperty("highest_passed_level_num", std::to_string(GetIntNumber(uid)));
}

void AnalyticsPropertiesMonitor::SetHardwareInformationInUserProperties() {
    const auto hardware = engine::Device::ReadHardware();
    Analytics::SetUserProperty("device_model", PlatformUtil::Facts().deviceModel);
    Analytics::SetUserProperty("operating_system", PlatformUtil::Facts().PlatformVersion());
    for (auto [name, value] : {std::pair("system_memory_size", hardware.systemMemory),
                               {"processor_count", hardware.processorCount},
                               {"processor_frequency", hardware.processorFrequency},
                               {"graphics_shader_level", hardware.shaderLevel}}) {
        if (value) Analytics::SetUserProperty(name, std::to_string(*value));
    }
}

void AnalyticsPropertiesMonitor::SetLastLevel(const LastLevelPlayedData& level) {
    Analytics::SetUserProperty("last_level_uid", level.LastPlayedMarkerUid);
    Analytics::SetUserProperty("last_level_tier", std::to_string(level.LevelStage));
    Analytics::SetUserProperty("last_level_outcome", std::to_string(int(level.LevelOutcome)));
    Analytics::SetUserProperty("last_level_num", fmt::format("{}", level.LevelNum));
    Analytics::SetUserProperty("last_location_played", level.Location);
}

}  // namespace Zelk
