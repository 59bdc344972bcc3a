/*
 * Declares the service that turns the player's state into analytics parameters and listens to the
 * wallet. The parts of a snapshot are put together by separate const methods, which take the
 * player or the last played level as an argument, so each can be changed by itself. The wallet
 * gets this object as its second monitor when InitWallet runs.
 */
#pragma once

#include "core/context/IContext.h"
#include "core/messages/MessageDispatcher.h"
#include "player/IAccountManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/PlayerProfileLocal.h"
#include "player/wallet/IWalletManager.h"
#include "services/analytics/LumenportAnalyticsWrapper.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {

// Keeps analytics informed of who the player is: what that one has, has paid and has reached.
class AnalyticsPropertiesMonitor : public base::Service,
                                   public IPlayerSnapshot,
                                   public IWalletTransactionObserver,
                                   public IContextInitializable,
                                   public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    // Unsubscribing goes by the object and not by message, so a further UpdateOn needs no line
    // here. The dispatcher must have been resolved before.
    void ReleaseByContext(IContext&) override { _dispatcher->Unsubscribe(this); }

    void TransactionMade(const Transaction& transaction) override;
    bool IgnoreVisualTransactions() const override { return true; }

    void UpdatePlayerAnalyticsProperties();
    AnalyticsParameters TakeSnapshot() override;
    // Static, so a segment can be asked for with nothing but a total at hand.
    static const char* GetPlayerSegment(double totalIapUsd);

private:
    // No parameter tells the message type, so a call has to spell it out between the angle
    // brackets.
    template <class Message>
    void UpdateOn();
    AnalyticsParameters PresentProperties(const Player& player) const;
    AnalyticsParameters PlayerProperties(const Player& player) const;
    AnalyticsParameters WalletProperties(const Player& player) const;
    AnalyticsParameters ProfileProperties() const;
    AnalyticsParameters JourneyProperties(const LastLevelPlayedData& lastLevel) const;
    void TellHelpDesk(const LastLevelPlayedData& lastLevel) const;

    base::Ref<IContext> _context;
    base::Ref<IAccountManager> _accountManager;
    base::Ref<MessageDispatcher> _dispatcher;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<IWalletManager> _walletManager;
    base::Ref<PlayerProfileLocal> _profile;
    base::Ref<UserSettings> _userSettings;
    base::Ref<ILocationManager> _locationManager;
    bool _hardwarePropertiesSet = false;

    // The part of a snapshot that is slow to collect, kept until a level is played or a location opens.
    std::optional<AnalyticsParameters> _journey;
    base::Text _journeysLastLevel;
};

}  // namespace Zelk
