#pragma once

#include "base/Describe.h"
#include "engine/audio/AudioClip.h"

namespace Zelk {

struct AudioClipData {
    DESCRIBED;
    std::string Id;
    engine::Asset<engine::AudioClip> Clip;
};

// The sounds of one part of the game and the mixer that they go through:
// Asset<AudioContextSettings>("Audio/Match3SoundsContextSettings").
struct AudioContextSettings {
    DESCRIBED;
    std::string MixerName;
    std::vector<AudioClipData> Clips;
};

}  // namespace Zelk
