#pragma once

#include "core/context/IContext.h"
#include "core/messages/MessageDispatcher.h"
#include "level/LevelMessages.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/PlayerProfileLocal.h"
#include "player/wallet/IWalletManager.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {

// Keeps analytics informed of who the player is: what that one has, has paid and has reached.
class AnalyticsPropertiesMonitor : public base::Service,
                                   public IWalletTransactionObserver,
                                   public IContextInitializable,
                                   public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext&) override { _dispatcher->Unsubscribe(this); }

    void TransactionMade(const Transaction& transaction) override;
    bool IgnoreVisualTransactions() const override { return true; }

    void UpdatePlayerAnalyticsProperties();
    static const char* GetPlayerSegment(double totalIapUsd);

private:
    void OnFirstLevelMove(const FirstLevelMoveEvent&) { UpdatePlayerAnalyticsProperties(); }
    void OnBoosterSpent(const BoosterSpentEvent&) { UpdatePlayerAnalyticsProperties(); }
    void OnLevelFinished(const LevelFinishedEvent&) { UpdatePlayerAnalyticsProperties(); }
    void SetPlayer(const Player& player);
    void SetWallet(const Player& player);
    void SetProgress(const Player& player);
    void SetLastLevel(const LastLevelPlayedData& level);
    void SetHardwareInformationInUserProperties();

    base::Ref<MessageDispatcher> _dispatcher;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<IWalletManager> _walletManager;
    base::Ref<PlayerProfileLocal> _profile;
    base::Ref<UserSettings> _userSettings;
    base::Ref<ILocationManager> _locationManager;
    bool _hardwarePropertiesSet = false;
};

}  // namespace Zelk
