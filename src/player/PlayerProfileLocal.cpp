/*
 * Keeps switches in the device's preferences and the data of the last played level as Base64 text
 * in the player's record. InitializeByContext has to run before the tutorial switch is read or
 * level data is set, because both go through the references it fills.
 */
#include "player/PlayerProfileLocal.h"

#include "base/Record.h"
#include "core/context/Services.h"
#include "core/device/Unasked.h"
#include "core/formats/Base64.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(PlayerProfileLocal).MadeBy([](IContext& game) {
    return std::make_shared<PlayerProfileLocal>(Share<Preferences>(game));
});

DESCRIBE(LastLevelPlayedData, FIELD(1, AnimationsBaseLevelUid), FIELD(2, LastPlayedMarkerUid), FIELD(3, LevelStage),
         FIELD(4, ProgressUpdate), FIELD(5, LevelOutcome), FIELD(6, Location), FIELD(7, LevelUid), FIELD(8, LevelNum),
         FIELD(9, FillingAnimationPlayed), FIELD(10, NewStageAnimationPlayed), FIELD(11, FireworkAnimationPlayed),
         FIELD(12, CurrencyDropAnimationPlayed), FIELD(13, NarrativeShown), FIELD(14, WasUsed));

void PlayerProfileLocal::InitializeByContext(IContext& context) {
    _context = &context;
    _playerManager = context.Resolve<IPlayerManager>();
}

bool PlayerProfileLocal::IsTutorialEnabled() const {
    // The fallback is worked out on each call, even when a value is stored, so _context is needed
    // either way.
    return _preferences->GetInt("TutorialEnabled", Unasked::Of(*_context).lessons) == 1;
}

void PlayerProfileLocal::Set(const char* key, bool value) {
    // Stored as 1 or 0, which is what the getters compare with.
    _preferences->SetInt(key, value);
    _preferences->Save();
}

LastLevelPlayedData PlayerProfileLocal::GetLastLevelPlayedData() const {
    auto player = _playerManager ? _playerManager->Player() : nullptr;
    auto bytes = player ? FromBase64(player->PlayerDO().LastLevelPlayedData.View()) : std::nullopt;
    if (!bytes) return {};
    try {
        return base::Decode<LastLevelPlayedData>(*bytes);
    } catch (const base::BadData&) {
        // Only BadData ends here; other exceptions reach the caller.
        return {};
    }
}

void PlayerProfileLocal::SetLastLevelPlayedData(const LastLevelPlayedData& data) {
    // Without a player the data is dropped silently.
    if (auto player = _playerManager->Player()) player->PlayerDO().LastLevelPlayedData = ToBase64(base::Encode(data));
}

void PlayerProfileLocal::MarkDataUsed() {
    // This is a decoded copy, so it must be written back. If nothing could be read, an otherwise
    // default value is stored with the mark set.
    auto data = GetLastLevelPlayedData();
    data.WasUsed = true;
    SetLastLevelPlayedData(data);
}

}  // namespace Zelk
