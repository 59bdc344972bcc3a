/*
 * Packs saves and sends them from a single loop, SendNewest, which Upload and Resume start only
 * when none is running. Callers leave their save in _newest, and the loop takes what it finds
 * there on its next turn: if saves 2 and 3 come while 1 is on its way, only 3 follows. Forget
 * raises _generation, and the loop compares it after its waits to drop what belongs to the former
 * player.
 */
#include "backend/account/SaveUploader.h"

#include "config/ProtobufSerializer.h"
#include "core/formats/Base64.h"

namespace Zelk {

namespace {

struct PackedSave {
    std::string text;
    Belongings belongings;
};

PackedSave Pack(const std::string& save) { return {ToBase64(ProtobufSerializer::Compress(save)), BelongingsOf(save)}; }

}  // namespace

void SaveUploader::Upload(NumberedSave save) {
    // SendNewest reads MaxLevel unchecked, so a save without one must not get into the queue.
    if (!save.game.MaxLevel) return;
    _newest = std::move(save);
    _uploads++;
    if (_sending.IsDone()) _sending = SendNewest();
}

void SaveUploader::Resume() {
    _isPaused = false;
    if (_sending.IsDone()) _sending = SendNewest();
}

void SaveUploader::Forget() {
    _generation++;
    _newest.reset();
    _sent.clear();
}

base::Async<> SaveUploader::UntilIdle() {
    while (!_sending.IsDone()) co_await base::NextFrame();
}

base::Async<bool> SaveUploader::UntilAccepted() {
    // Both are noted at the call, so a later upload does not lengthen the wait, while its
    // acceptance counts for this one too.
    const int generation = _generation, save = _uploads;
    while (_accepted < save && generation == _generation && !_sending.IsDone()) co_await base::NextFrame();
    if (generation != _generation) co_return false;
    co_return _accepted >= save;
}

base::Async<> SaveUploader::SendNewest() {
    while (_newest && !_isPaused && _backend->IsAuthenticated()) {
        const NumberedSave save = *std::exchange(_newest, std::nullopt);
        const int generation = _generation, number = _uploads;
        auto packing = base::Work([bytes = save.game.Bytes] { return Pack(*bytes); });
        const PackedSave packed = co_await packing;
        // Forget may have come during the packing, and then this save must not leave any more.
        if (generation != _generation) continue;
        const BCPlayerProgressEntity upload{{*save.game.MaxLevel}, packed.text};
        _memory.Note(packed.belongings, save.number);
        const bool isUntouched = _memory.IsUntouched();

        std::optional<BCSaveGameDataResponse> reply;
        _localSave->MarkRemoteSavingInProgress(true);
        _sent.insert(base::Hash(packed.text));
        _memory.NoteUnanswered(packed.text);  // the game may end before the answer comes
        try {
            auto sending = _backend->Send(Backend::SaveGame, upload);
            if (!isUntouched) _memory.Remember(packed.text, packed.belongings);  // perhaps only the answer gets lost
            reply = co_await sending;
        } catch (const BackendError&) {  // the client has logged what is worth it
        }
        _localSave->MarkRemoteSavingInProgress(false);
        if (reply) _memory.NoteAnswered(packed.text);
        // The request is over for the local save and the memory, but its answer concerns a former
        // player, so it reaches neither _accepted nor Answered.
        if (generation != _generation) continue;
        if (reply) {
            // An empty GameData means that the save was taken. Otherwise _accepted stays as it
            // was, and the listeners of Answered get the reply.
            if (reply->GameData.IsEmpty()) {
                _memory.Remember(packed.text, packed.belongings);
                _accepted = number;
            } else if (!isUntouched) {
                _memory.Forget();
            }
            Answered.Guarded(*reply);
        } else if (!_newest) {
            // Back in the queue for the next Upload or Resume. Looping on instead would repeat a
            // failing request without pause. If a newer save waits, the loop goes on with that
            // one.
            _newest = save;
            co_return;
        }
    }
}

}  // namespace Zelk
