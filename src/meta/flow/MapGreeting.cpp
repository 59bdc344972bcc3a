/*
 * Starts the map's music and then, unless the last level was lost, plays a random opening line,
 * with a voiceover audio context added just around that call.
 */
#include "meta/flow/MapGreeting.h"

#include "engine/assets/Assets.h"
#include "player/PlayerProfileLocal.h"
#include "ui/audio/AudioContextSettings.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

void PlayMapMusicAndGreeting(IContext& context, const std::string& musicId) {
    AudioProxy::PlayMusic(musicId.empty() ? "Main" : musicId);
    const LastLevelPlayedData last = context.Resolve<PlayerProfileLocal>()->GetLastLevelPlayedData();
    // Without a uid there is no level to have lost, so the player is greeted.
    if (!last.LevelUid.empty() && last.Lose()) return;
    const engine::Asset<AudioContextSettings> voice("Audio/MapVoiceoverContextSettings");
    AudioProxy::AddContext(*voice);
    AudioProxy::PlayRandomSound("VO_Opening_");
    AudioProxy::RemoveContext(*voice);
}

}  // namespace Zelk
