#pragma once

#include "base/Async.h"
#include "engine/scene/Template.h"
#include "ui/audio/AudioContextSettings.h"

namespace Zelk {

// Loads behind the curtain what a level may show or play, and holds it, so that no turn waits for the disk.
class Match3ResourceProvider : public base::Object {
public:
    static constexpr const char* Match3SoundsContext = "Audio/Match3SoundsContextSettings";
    static constexpr const char* Match3VoiceoverContext = "Audio/Match3VoiceoverContextSettings";

    base::Async<> CacheResources();
    void DisposeResources();
    // The sounds of the board can be heard as long as it is seen.
    void SetAudioContexts(bool on);

private:
    std::vector<engine::Asset<engine::Template>> _views;
    std::vector<engine::Asset<AudioContextSettings>> _sounds;  // that are heard now
};

}  // namespace Zelk
