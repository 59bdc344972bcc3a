#include "backend/account/SaveUploader.h"

#include "config/ProtobufSerializer.h"
#include "core/formats/Base64.h"

namespace Zelk {

void SaveUploader::Upload(PlayerSavedGame save) {
    if (!save.MaxLevel) return;
    _newest = std::move(save);
    if (_sending.IsDone()) _sending = SendNewest();
}

void SaveUploader::Resume() {
    _isPaused = false;
    if (_sending.IsDone()) _sending = SendNewest();
}

void SaveUploader::Forget() {
    _generation++;
    _newest.reset();
}

base::Async<> SaveUploader::UntilIdle() {
    while (!_sending.IsDone()) co_await base::NextFrame();
}

base::Async<> SaveUploader::SendNewest() {
    while (_newest && !_isPaused && _backend->IsAuthenticated()) {
        const PlayerSavedGame save = *std::exchange(_newest, std::nullopt);
        const int generation = _generation;
        auto packing = base::Work([bytes = save.Bytes] { return ToBase64(ProtobufSerializer::Compress(*bytes)); });
        BCPlayerProgressEntity upload{.PlayerProgress = {*save.MaxLevel}};
        upload.GameData = co_await packing;
        if (generation != _generation) continue;

        std::optional<BCSaveGameDataResponse> reply;
        _localSave->MarkRemoteSavingInProgress(true);
        try {
            reply = co_await _backend->Send(Backend::SaveGame, std::move(upload));
        } catch (const BackendError&) {  // the client has logged what is worth it
        }
        _localSave->MarkRemoteSavingInProgress(false);
        if (generation != _generation) continue;
        if (reply) {
            Answered.Guarded(*reply);
        } else if (!_newest) {
            _newest = save;
            co_return;
        }
    }
}

}  // namespace Zelk
