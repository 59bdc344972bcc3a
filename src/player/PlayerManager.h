#pragma once

#include "core/context/IContext.h"
#include "core/device/ResetPlayer.h"
#include "core/messages/MessageDispatcher.h"
#include "player/ILocationManager.h"
#include "player/IPlayerKeeper.h"
#include "player/IPlayerManager.h"
#include "player/LocalGameSave.h"
#include "player/wallet/IWalletManager.h"

namespace Zelk {

class IConfig;

// Sent after the save that comes before the game may be stopped. Others can store what they keep themselves.
struct OnSyncSavedEvent {};

class PlayerManager : public base::Service, public IPlayerManager, public IContextInitializable {
public:
    explicit PlayerManager(std::shared_ptr<LocalGameSave> localGameSave) : _localGameSave(std::move(localGameSave)) {}
    void InitializeByContext(IContext& context) override;
    // From now on it saves: the wallet stands over the player.
    void Init(IWalletManager& wallet) { _walletManager = &wallet; }

    std::shared_ptr<Zelk::Player> Player() const override {
        return _accountManager ? _accountManager->LocalPlayer() : nullptr;
    }
    base::Async<bool> Save() override;
    base::Async<bool> ForceSave() override;
    base::Hold HoldSaves() override { return _unfinishedChanges.Take("a change in several steps"); }
    // Returns when the player is safe on the disk: before the game goes to the background, restarts or ends.
    void SaveSync();
    bool DisableSave = false;

    void TransactionMade(const Transaction&) override { Save(); }
    bool IgnoreVisualTransactions() const override { return false; }

    std::string CurrentLocationUid() override;
    std::shared_ptr<Location> CurrentLocation() override;
    void SetCurrentLocation(const std::string& uid) override;
    std::shared_ptr<ILevel> CurrentLevel() const override { return _currentLevel; }
    void SetCurrentLevel(std::shared_ptr<ILevel> level) override;
    void OnLevelEnded(const LevelResult& result) override;
    void RecordIap(const std::string& uid, double priceUsd) override;

private:
    bool CanSave() const;
    base::Async<bool> SaveSoon();
    base::Async<bool> Store(int attempts = 2);
    base::Async<bool> StoreAgain(int attempts);
    PlayerSavedGame TakeState();
    bool IsOnMap(std::string_view uid) const;

    std::shared_ptr<LocalGameSave> _localGameSave;
    base::Ref<IPlayerKeeper> _accountManager;
    base::Ref<IWalletManager> _walletManager;
    base::Ref<ILocationManager> _locationManager;
    base::Ref<IConfig> _config;
    base::Ref<MessageDispatcher> _messages;
    base::Ref<ResetPlayer> _resetPlayer;

    base::Holds _unfinishedChanges;
    base::Async<bool> _pendingSave;  // asked for, and its state not taken yet
    base::Async<bool> _lastStore;
    std::shared_ptr<std::string> _bytes;
    std::shared_ptr<ILevel> _currentLevel;
    bool _boughtDuringLevel = false;
};

}  // namespace Zelk
