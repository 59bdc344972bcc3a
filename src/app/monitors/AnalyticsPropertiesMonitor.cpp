#include "app/monitors/AnalyticsPropertiesMonitor.h"

#include "player/Player.h"

namespace Zelk {

namespace {

const char* ToText(bool value) { return value ? "True" : "False"; }

}  // namespace

void AnalyticsPropertiesMonitor::InitializeByContext(IContext& context) {
    _dispatcher = context.Resolve<MessageDispatcher>();
    _analytics = context.Resolve<IAnalytics>();
    _playerManager = context.Resolve<IPlayerManager>();
    _walletManager = context.Resolve<IWalletManager>();
    _profile = context.Resolve<PlayerProfileLocal>();
    _userSettings = context.Resolve<UserSettings>();
    _dispatcher->AddListener(this, &AnalyticsPropertiesMonitor::OnFirstLevelMove);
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
    auto player = _playerManager->Player();
    if (!player) return base::LogError("Couldn't setup player analytics, IPlayer is null");
    SetPlayer(*player);
    SetWallet(*player);
    SetLastLevel();
}

void AnalyticsPropertiesMonitor::SetPlayer(const Player& player) {
    const auto& record = player.PlayerDO();
    _analytics->SetUserProperty("player_segment", GetPlayerSegment(record.TotalIAPUSD));
    _analytics->SetUserProperty("is_payer", ToText(player.IsPayer()));
    _analytics->SetUserProperty("is_whale", ToText(player.IsWhale()));
    _analytics->SetUserProperty("in_game_notif_settings", ToText(_userSettings->NotificationsON()));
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
    set("cards", player.CollectionCardsCount());
    set("wild_card_tokens", player.WildCardTokensCount());
    set("wild_cards", player.WildCardsCount());
}

void AnalyticsPropertiesMonitor::SetLastLevel() {
    const auto level = _profile->GetLastLevelPlayedData();
    if (level.LevelUid.empty()) return;
    _analytics->SetUserProperty("last_level_uid", level.LastPlayedMarkerUid);
    _analytics->SetUserProperty("last_level_tier", std::to_string(level.LevelStage));
    _analytics->SetUserProperty("last_level_outcome", std::to_string(int(level.LevelOutcome)));
    _analytics->SetUserProperty("last_level_num", fmt::format("{}", level.LevelNum));
    _analytics->SetUserProperty("last_location_played", level.Location);
}

}  // namespace Zelk
