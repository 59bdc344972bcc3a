#pragma once

#include "backend/braincloud/BrainCloudManager.h"
#include "player/IPlayerKeeper.h"
#include "player/LocalGameSave.h"
#include "player/SaveMemory.h"

#include <set>

namespace Zelk {

struct NumberedSave {
    PlayerSavedGame game;
    int number;  // among those of this device
};

// Takes the player's saves to the backend, one at a time and then only the newest, so that no older one arrives last.
// One that could not be sent waits for the next save or the next Resume.
class SaveUploader : public base::Object {
public:
    SaveUploader(base::Ref<BrainCloudManager> backend, base::Ref<LocalGameSave> localSave, SaveMemory memory)
        : _backend(std::move(backend)), _localSave(std::move(localSave)), _memory(memory) {}

    void Upload(NumberedSave save);
    base::Event<const BCSaveGameDataResponse&> Answered;

    // Nothing more leaves until Resume.
    void Pause() { _isPaused = true; }
    void Resume();
    // For a player who is no longer the current one: drops what waits, and the answer to what is under way.
    void Forget();

    base::Async<> UntilIdle();
    // The backend has not confirmed the newest save.
    bool IsBehind() const { return _newest || !_sending.IsDone(); }
    // True once the backend has accepted the newest save of now, or a later one. False if it does not answer, or
    // prefers its own.
    base::Async<bool> UntilAccepted();
    // Now or before the last start. So it is no other device's, though a late answer may offer it.
    bool HasSent(std::string_view text) const { return _sent.contains(base::Hash(text)) || _memory.IsLatecomer(text); }

private:
    base::Async<> SendNewest();

    base::Ref<BrainCloudManager> _backend;
    base::Ref<LocalGameSave> _localSave;
    SaveMemory _memory;
    std::optional<NumberedSave> _newest;
    std::set<std::string> _sent;  // the hashes of this run's
    base::Async<> _sending;
    int _generation = 0, _uploads = 0, _accepted = 0;
    bool _isPaused = false;
};

}  // namespace Zelk
