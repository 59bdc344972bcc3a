/*
 * Stands in for the keeper of the player's account, with nothing behind it but the local save.
 * Load() reads the save of the device's user into a player, which the game then shares through
 * LocalPlayer(). Saves that the game reports are only counted.
 */
#pragma once

#include "core/device/MultiDevice.h"
#include "player/IPlayerKeeper.h"
#include "player/LocalGameSave.h"
#include "player/Player.h"
#include "player/profile/LevelProgress.h"

namespace Zelk {

// Keeps the player of this device, and counts what would go to the server.
class TestAccount : public base::Service, public IPlayerKeeper {
public:
    TestAccount(std::shared_ptr<LocalGameSave> save, std::shared_ptr<MultiDevice> device)
        : _save(std::move(save)), _device(std::move(device)) {}
    // Has to be called before anybody asks for the local player, who is null until then. A second
    // call makes a new player; whoever holds the old one keeps that.
    void Load() { _player = std::make_shared<Player>(_save->Load(UserId())); }

    std::shared_ptr<Player> LocalPlayer() const override { return _player; }
    std::string UserId() const override { return _device->GetUserId(); }
    void ValidatePlayerState(Player& player) override { UpdateMetagameProgression(player); }
    void LocalGameSaved(PlayerSavedGame savedGame) override {
        uploads++;
        lastMaxLevel = savedGame.MaxLevel;
    }

    int uploads = 0;
    // Empty until the first save is reported.
    std::optional<int> lastMaxLevel;

private:
    std::shared_ptr<LocalGameSave> _save;
    std::shared_ptr<MultiDevice> _device;
    std::shared_ptr<Player> _player;
};

}  // namespace Zelk
