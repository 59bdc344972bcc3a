#pragma once

#include "config/tables/Records.h"

#include <optional>
#include <string>
#include <vector>

// The device, its sound, and loose settings.
namespace Zelk::PBConfig {

struct PBAnimationArea {
    DESCRIBED;
    std::optional<PBConfig::Point> Point1;
    std::optional<PBConfig::Point> Point2;
};

struct MiscRewards {
    DESCRIBED;
    std::string ReplaySharingReward;
};

struct ReplayRecordingSettings {
    DESCRIBED;
    std::string CaptureMethod;
    int FrameRate = 0;
    int PlaybackFrameRate = 0;
    float ScaleFactor = 0;
    std::string GifColorTable;
    std::string SharingStrategy;
};

}  // namespace Zelk::PBConfig

namespace Zelk {

// What a device must have at least for the grade that is the row's name. The first row that it fulfils counts.
struct DeviceGradingConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int GraphicsMemorySize = 0;
    int GraphicsShaderLevel = 0;
    int ProcessorFrequency = 0;
    int ProcessorCount = 0;
    int SystemMemorySize = 0;
};

// The row's name is that of a mixer.
struct AudioMixerConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    base::OrderedMap<std::string, float> ValuesDict;
};

struct AnimationsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Prefab;
    std::vector<PBConfig::PBAnimationArea> AnimationAreas;
    float SpawnPeriod = 0;
    int Count = 0;
};

struct VideoCaptionConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::vector<std::string> Captions;
    int Position = 0;
    int CaptionStartTime = 0;
    int CaptionDurationTime = 0;
};

struct MiscConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::optional<PBConfig::MiscRewards> MiscRewards;
    std::optional<PBConfig::ReplayRecordingSettings> ReplayRecordingSettings;
    std::string SocialMetaImageUrl;
};

struct FeedbackConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string MailSubject;
    std::string MailBodyPlaceholder;
    std::string MailTo;
    int CoinReward = 0;
    std::string ShowingPredicate;
    std::string HidingPredicate;
};

}  // namespace Zelk
