/*
 * Provides the local player from the device's save, without any sign-in. Load builds the Player
 * from what LocalGameSave returns for the device's user id, and LocalPlayer is null until then.
 */
#pragma once

#include "core/device/MultiDevice.h"
#include "player/IAccountManager.h"
#include "player/LocalGameSave.h"

namespace Zelk {

// The account of a game without a server: its player is the one on this device.
class OfflineAccount : public base::Service, public IAccountManager {
public:
    OfflineAccount(std::shared_ptr<LocalGameSave> localGameSave, std::shared_ptr<MultiDevice> multiDevice)
        : _localGameSave(std::move(localGameSave)), _multiDevice(std::move(multiDevice)) {}
    // Makes a new Player each time, so a pointer taken from LocalPlayer before a second call still
    // refers to the old one.
    void Load();

    std::shared_ptr<Player> LocalPlayer() const override { return _player; }
    std::string UserId() const override { return _multiDevice->GetUserId(); }
    void ValidatePlayerState(Player& player) override;
    std::optional<int> TryGetPlayerProgress(Player& player) override;
    // There is no server to tell, so this completes at once.
    base::Async<> LocalGameSaved(PlayerSavedGame) override { co_return; }

private:
    std::shared_ptr<LocalGameSave> _localGameSave;
    std::shared_ptr<MultiDevice> _multiDevice;
    std::shared_ptr<Player> _player;
};

}  // namespace Zelk
