#include "app/monitors/AnalyticsPropertiesMonitor.h"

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
    _analytics = context.Resolve<IAnalytics>();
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
    for (const char* name : unusedProperties) _analytics->ClearUserProperty(name);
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
    _analytics->SetCustomData(helpDesk);
    if (!std::exchange(_hardwarePropertiesSet, true)) SetHardwareInformationInUserProperties();
}

void AnalyticsPropertiesMonitor::SetPlayer(const Player& player) {
    const auto& record = player.PlayerDO();
    _analytics->SetUserProperty("player_segment", GetPlayerSegment(record.TotalIAPUSD));
    _analytics->SetUserProperty("is_payer", ToText(player.IsPayer()));
    _analytics->SetUserProperty("is_whale", ToText(player.IsWhale()));
    _analytics->SetUserProperty("in_game_notif_settings", ToText(_userSettings->NotificationsON()));
    const bool mayNotify = PlatformUtil::Facts().isPushNotificationEnabled;
    _analytics->SetUserProperty("notif_permissions", ToText(mayNotify));
    _analytics->SetUserProperty("notifications_enabled", ToText(mayNotify && _userSettings->NotificationsON()));
    _analytics->SetUserProperty("number_ads_watched", std::to_string(record.Stats->AdsWatched));
    _analytics->SetUserProperty("is_bgm_on", ToText(_userSettings->MusicOn()));
    _analytics->SetUserProperty("win_after_iap_levels", std::to_string(record.WinAfterIapLevels));
    _analytics->SetUserProperty("win_rate_after_iap_levels", std::to_string(record.WinRateAfterIapLevels));
    _analytics->SetUserProperty("assist_system_uid_after_iap_levels", std::to_string(record.AssistUidAfterIapLevels));
}

void AnalyticsPropertiesMonitor::SetWallet(const Player& player) {
    auto set = [&](const char* name, int64_t amount) {
        _analytics->SetUserProperty(std::string("wallet_") + name, std::to_string(amount));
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
    _analytics->SetUserProperty("last_location_unlocked", _locationManager->GetLastUnlockedLocationUid());
    const auto& levels = player.PlayerDO().LevelStates;
    const auto passed =
        std::find_if(levels.rbegin(), levels.rend(), [](const auto& state) { return state->Stage > 0; });
    const std::string uid(passed == levels.rend() ? "" : (*passed)->SourceUid.View());
    _analytics->SetUserProperty("highest_passed_level", uid);
    _analytics->SetUserProperty("highest_passed_level_num", std::to_string(GetIntNumber(uid)));
}

void AnalyticsPropertiesMonitor::SetHardwareInformationInUserProperties() {
    const auto hardware = engine::Device::ReadHardware();
    _analytics->SetUserProperty("device_model", PlatformUtil::Facts().deviceModel);
    _analytics->SetUserProperty("operating_system", PlatformUtil::Facts().PlatformVersion());
    for (auto [name, value] : {std::pair("system_memory_size", hardware.systemMemory),
                               {"processor_count", hardware.processorCount},
                               {"processor_frequency", hardware.processorFrequency},
                               {"graphics_shader_level", hardware.shaderLevel}}) {
        if (value) _analytics->SetUserProperty(name, std::to_string(*value));
    }
}

void AnalyticsPropertiesMonitor::SetLastLevel(const LastLevelPlayedData& level) {
    _analytics->SetUserProperty("last_level_uid", level.LastPlayedMarkerUid);
    _analytics->SetUserProperty("last_level_tier", std::to_string(level.LevelStage));
    _analytics->SetUserProperty("last_level_outcome", std::to_string(int(level.LevelOutcome)));
    _analytics->SetUserProperty("last_level_num", fmt::format("{}", level.LevelNum));
    _analytics->SetUserProperty("last_location_played", level.Location);
}

}  // namespace Zelk
