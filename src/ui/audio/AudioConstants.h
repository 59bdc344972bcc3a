#pragma once

#include <cmath>

namespace Zelk {

struct AudioConstants {
    static constexpr const char* MasterMixerName = "MasterMixer";
    // The player's three switches on it.
    static constexpr const char *MusicVolumeParam = "MasterMusic", *SoundsVolumeParam = "MasterSound",
                                *VOVolumeParam = "MasterVoiceover";
    static constexpr const char* Volume = "Volume";  // what every mixer has
    static constexpr float VolumeMinValue = -80, VolumeMaxValue = 0;
    static constexpr float MusicFadeTime = 0.5f;

    // Of a volume from 0 to 1.
    static float ToDecibels(float linear) { return linear >= 0.01f ? 20 * std::log10(linear) : VolumeMinValue; }
    static float FromDecibels(float decibels) { return std::pow(10.0f, decibels / 20); }
};

}  // namespace Zelk
