#pragma once

#include "base/Async.h"
#include "core/device/Preferences.h"
#include "player/SaveFolder.h"

namespace Zelk {

// Keeps the player on this device, without ever making the main thread wait for the disk.
class LocalGameSave : public base::Service {
public:
    // `makeRoom` drops what can be had again; it runs on another thread when the disk refuses a save.
    LocalGameSave(SaveFolder folder, std::shared_ptr<Preferences> preferences, std::function<void()> makeRoom = {});
    ~LocalGameSave() override { Finish(); }

    // True once it is safe on the disk. What is stored later is written later.
    base::Async<bool> StoreAsync(std::shared_ptr<const std::string> pbBytes, std::string userId);
    // Waits until everything is on the disk: before the process may end.
    void Finish();

    // The newest save that is whole, or a new player. Who stored it does not matter.
    std::shared_ptr<PBGame::PBPlayer> Load(const std::string& userId);
    static std::shared_ptr<PBGame::PBPlayer> GetInitialPbPlayer();
    bool HasSave() const;
    void Delete();

    // For those who tell the player.
    bool WasSaveSetAside() const { return _wasSaveSetAside; }  // since the start
    bool HasStoreFailed() const { return _hasStoreFailed; }    // the last time

    // While the save is on its way to the server.
    void MarkRemoteSavingInProgress(bool value) { _preferences->SetInt("RemoteSavingInProgress", value); }

private:
    struct Queue;
    void NoteWritten();

    std::shared_ptr<Queue> _queue;  // the writing thread holds it too
    std::shared_ptr<Preferences> _preferences;
    bool _wasSaveSetAside = false, _hasStoreFailed = false;
};

}  // namespace Zelk
