/*
 * Gathers facts about the player, the wallet, the profile and the progress, and gives them out in
 * two ways. UpdatePlayerAnalyticsProperties pushes them to Analytics as user properties and then
 * informs the help desk, while TakeSnapshot returns them to its caller. Both build on
 * PresentProperties and JourneyProperties. The snapshot keeps the journey part in _journey until a
 * level is passed, a location is unlocked or the last level's record changes; the push works it
 * out anew each time. Pushes are set off by two game hooks, four messages and TransactionMade.
 */
#include "app/monitors/AnalyticsPropertiesMonitor.h"

#include "core/analytics/Analytics.h"
#include "core/analytics/metrics/NetworkMetricsManager.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "level/LevelHelper.h"
#include "level/LevelMessages.h"
#include "player/Player.h"
#include "services/ads/AdsManager.h"
#include "services/notifications/NotificationManager.h"
#include "services/reporting/VantorGameReporting.h"

namespace Zelk {

SERVICE(AnalyticsPropertiesMonitor, IPlayerSnapshot);

static void UpdateProperties(IContext& context) {
    // Find allows for a context without this service, where the hook does nothing.
    if (const auto monitor = context.Find<AnalyticsPropertiesMonitor>()) monitor->UpdatePlayerAnalyticsProperties();
}
GAME_HOOK(PlayerReady, Features, UpdateProperties);
GAME_HOOK(GoingToBackground, Features, UpdateProperties);

namespace {

// Some flags are sent as these words and others as plain bools: is_payer goes through here,
// notif_permissions does not. Changing one alters the type of the value that is sent.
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

// The content of the message is ignored: whatever has happened, the whole set of properties is
// sent again.
template <class Message>
void AnalyticsPropertiesMonitor::UpdateOn() {
    _dispatcher->AddListener<Message>(this, [this](const Message&) { UpdatePlayerAnalyticsProperties(); });
}

void AnalyticsPropertiesMonitor::InitializeByContext(IContext& context) {
    _context = &context;
    _accountManager = context.Resolve<IAccountManager>();
    // UpdateOn registers with _dispatcher, so this has to be set before the first call of it
    // below.
    _dispatcher = context.Resolve<MessageDispatcher>();
    _playerManager = context.Resolve<IPlayerManager>();
    _walletManager = context.Resolve<IWalletManager>();
    _locationManager = context.Resolve<ILocationManager>();
    _profile = context.Resolve<PlayerProfileLocal>();
    _userSettings = context.Resolve<UserSettings>();
    UpdateOn<FirstLevelMoveEvent>();
    UpdateOn<BoosterSpentEvent>();
    UpdateOn<LevelFinishedEvent>();
    UpdateOn<AdWatchedEvent>();
    // The journey is only thrown away here; the next TakeSnapshot builds it again, with the new
    // location counts.
    _locationManager->LevelPassed.Add(this, [this](const auto&...) { _journey.reset(); });
    _locationManager->LocationUnlocked.Add(this, [this](const std::string& uid) {
        _journey.reset();
        Analytics::SetUserProperty("last_location_unlocked", uid);
    });
}

void AnalyticsPropertiesMonitor::TransactionMade(const Transaction& transaction) {
    // A debug transaction or one without a category sets off no update, but its effect on the
    // balances is read with the next one.
    if (!transaction.IsDebug && !transaction.Category.empty()) UpdatePlayerAnalyticsProperties();
}

const char* AnalyticsPropertiesMonitor::GetPlayerSegment(double totalIapUsd) {
    // The bounds are exclusive and tried from the top: exactly 500 gives superfans, 20 gives
    // supporters, 5 still gives coffeebuyers, and 0 gives player.
    if (totalIapUsd > 500) return "superfans_plus";
    if (totalIapUsd > 100) return "superfans";
    if (totalIapUsd > 20) return "fans";
    if (totalIapUsd > 5) return "supporters";
    return totalIapUsd > 0 ? "coffeebuyers" : "player";
}

void AnalyticsPropertiesMonitor::UpdatePlayerAnalyticsProperties() {
    // These names get an empty value on each update, before the check for a player, so this
    // happens even when there is none. No name in the list is set again below.
    for (const char* name : unusedProperties) Analytics::SetUserProperty(name, {});
    if (!_playerManager->Player()) return base::LogError("Couldn't setup player analytics, IPlayer is null");
    const auto lastLevel = _profile->GetLastLevelPlayedData();
    AnalyticsParameters properties = PresentProperties(*_playerManager->Player());
    properties.AddMissing(JourneyProperties(lastLevel));
    properties.Set("assets_download_total_size_in_session",
                   _context->Resolve<NetworkMetricsManager>()->AssetsDownloadTotalSizeInSession());
    // exchange raises the flag on the first pass, so the hardware facts go out once in the life of
    // this monitor, with the first update that has a player.
    if (!std::exchange(_hardwarePropertiesSet, true)) {
        properties.AddMissing(*_context->Resolve<PerformanceMetricsManager>()->DeviceHardwareInformation());
    }
    for (const auto& [name, value] : properties) Analytics::SetUserProperty(name, value);
    TellHelpDesk(lastLevel);
}

AnalyticsParameters AnalyticsPropertiesMonitor::TakeSnapshot() {
    const auto player = _playerManager->Player();
    // Without a player the snapshot is empty, and a journey kept from before stays as it is.
    if (!player) return {};
    // The record is compared as well because it may change without LevelPassed or LocationUnlocked
    // being raised; a journey built from the old record would then be out of date.
    if (!_journey || _journeysLastLevel != player->PlayerDO().LastLevelPlayedData) {
        _journeysLastLevel = player->PlayerDO().LastLevelPlayedData;
        const auto lastLevel = _profile->GetLastLevelPlayedData();
        // JourneyProperties gives the outcome as an int, and that is what the push to Analytics
        // sends. The text is set on the snapshot's copy alone, so the two differ in type under the
        // same name.
        _journey = JourneyProperties(lastLevel);
        // The publisher wants the outcome by its name.
        if (!lastLevel.LevelUid.empty()) _journey->Set("last_level_outcome", base::ToText(lastLevel.LevelOutcome));
    }
    // This part is read afresh on each call, so balances and settings are current even when the
    // journey comes from the cache.
    AnalyticsParameters snapshot = PresentProperties(*player);
    snapshot.AddMissing(*_journey);
    return snapshot;
}

AnalyticsParameters AnalyticsPropertiesMonitor::PresentProperties(const Player& player) const {
    AnalyticsParameters properties = PlayerProperties(player);
    properties.AddMissing(WalletProperties(player));
    properties.AddMissing(ProfileProperties());
    return properties;
}

AnalyticsParameters AnalyticsPropertiesMonitor::JourneyProperties(const LastLevelPlayedData& lastLevel) const {
    AnalyticsParameters journey;
    // With no last level its five properties are left out altogether, not sent as empty values.
    if (!lastLevel.LevelUid.empty()) {
        journey = {{"last_level_uid", lastLevel.LastPlayedMarkerUid},
                   {"last_level_tier", lastLevel.LevelStage},
                   {"last_level_outcome", int(lastLevel.LevelOutcome)},
                   {"last_level_num", lastLevel.LevelNum},
                   {"last_location_played", lastLevel.Location}};
    }
    // The counts are set after the block above because its assignment replaces the whole of
    // journey. They are there with or without a last level, and go out as text.
    journey.Set("no_of_locations_completed", std::to_string(_locationManager->GetCompletedLocationsCount()));
    journey.Set("no_of_locations_unlocked", std::to_string(_locationManager->GetUnlockedLocationsCount(true)));
    return journey;
}

AnalyticsParameters AnalyticsPropertiesMonitor::PlayerProperties(const Player& player) const {
    const auto& record = player.PlayerDO();
    // The player's own setting and the status from the notification manager are sent one by one
    // and combined: with the setting on and the status false, notifications_enabled is false.
    const bool wantsNotifications = _userSettings->NotificationsON();
    const bool mayNotify = _context->Resolve<NotificationManager>()->GetNotificationStatus();
    // A null team means the player is in none. The id and the size are then sent as empty text, so
    // they replace the values of a team that was left.
    const RPC::TeamData* team = _accountManager->Profile().CurrentTeam();
    return {{"player_segment", GetPlayerSegment(record.TotalIAPUSD)},
            {"is_payer", ToText(player.IsPayer())},
            {"is_whale", ToText(player.IsWhale())},
            {"in_game_notif_settings", wantsNotifications},
            {"notif_permissions", mayNotify},
            {"notifications_enabled", wantsNotifications && mayNotify},
            {"is_bgm_on", ToText(_userSettings->MusicOn())},
            {"is_team_player", ToText(team != nullptr)},
            {"current_team_id", team ? team->TeamUid.View() : ""},
            {"current_team_size", team ? std::to_string(team->Members.size()) : ""},
            {"number_ads_watched", record.Stats->AdsWatched},
            {"win_after_iap_levels", record.WinAfterIapLevels},
            {"win_rate_after_iap_levels", record.WinRateAfterIapLevels},
            {"assist_system_uid_after_iap_levels", record.AssistUidAfterIapLevels}};
}

AnalyticsParameters AnalyticsPropertiesMonitor::WalletProperties(const Player& player) const {
    AnalyticsParameters wallet;
    // Puts the common prefix before each name, so "bomb" becomes wallet_bomb.
    const auto set = [&](const char* name, AnalyticsValue amount) {
        wallet.Set(std::string("wallet_") + name, std::move(amount));
    };
    // The ids are also the keys for the lookup, and each list has its own source: currencies come
    // from the wallet manager's balance, boosters and items from the inventory. A new id has to
    // join the list of the source that knows it.
    for (const char* id : {"regular", "premium", "vip", "life"})
        set(id, _walletManager->Balance().GetCurrencyDelta(id));
    const auto& inventory = player.Inventory();
    for (const char* id : {"linecrush", "bomb", "propeller", "lightningstrike", "shovel", "vertical", "horizontal"}) {
        set(id, inventory.GetBoosterAmount(id));
    }
    for (const char* id : {"plusone", "extra_moves_5"}) set(id, inventory.GetItemCount(id));
    set("cards", std::to_string(player.CollectionCardsCount()));
    set("wild_card_tokens", std::to_string(player.WildCardTokensCount()));
    set("wild_cards", std::to_string(player.WildCardsCount()));
    return wallet;
}

AnalyticsParameters AnalyticsPropertiesMonitor::ProfileProperties() const {
    const Profile& profile = _accountManager->Profile();
    // An empty id means that no level has been passed; highest_passed_level then gets an empty
    // AnalyticsValue in place of empty text.
    const std::string& highest = profile.HighestPassedLevelId();
    // The LocationUnlocked listener sends last_location_unlocked under the same name as soon as it
    // changes, so the two names have to stay alike.
    return {{"last_location_unlocked", profile.LastUnlockedLocationId()},
            {"highest_passed_level", highest.empty() ? AnalyticsValue() : highest},
            {"highest_passed_level_num", LevelHelper::GetLevelSortOrder(*_context->Resolve<IConfig>(), highest)},
            {"trophies", profile.Trophies()},
            {"wallet_stars", _playerManager->StarCount()},
            {"vantor_bucket_id", _accountManager->VantorBucketId()}};
}

// A player has to be there, as the segment is read from the record;
// UpdatePlayerAnalyticsProperties has checked this before it calls.
void AnalyticsPropertiesMonitor::TellHelpDesk(const LastLevelPlayedData& lastLevel) const {
    base::OrderedMap<int64_t, std::string> fields;
    // The help desk gets the same segment as Analytics but with a prefix, so total purchases of
    // 150 arrive as quelt_superfans.
    fields[playerSegmentField] =
        std::string("quelt_") + GetPlayerSegment(_playerManager->Player()->PlayerDO().TotalIAPUSD);
    // Without a last level the field is not in the map at all, and the segment is sent alone.
    if (!lastLevel.LevelUid.empty()) fields[lastPlayedLevelField] = lastLevel.LastPlayedMarkerUid;
    _context->Resolve<VantorGameReporting>()->setCustomData(fields);
}

}  // namespace Zelk
