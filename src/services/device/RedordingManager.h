#pragma once

#include "core/analytics/AnalyticsValue.h"

#include <functional>

namespace Zelk {

// Marks for the recording of a session. The game binds no recording service (see ScreenRecorder), so they go nowhere.
struct RedordingManager {
    struct RecordingEvent {
        std::string Name, Properties;  // the second is JSON
    };
    static inline std::function<void(const RecordingEvent&)> Recorder;

    static void SendLevelStartedEvent(const std::string& levelId, const AnalyticsParameters& properties) {
        if (Recorder) Recorder({"level_started_" + levelId, properties.ToJson()});
    }
    static void SendLevelEndedEvent(const std::string& levelId, const AnalyticsParameters& properties) {
        if (Recorder) Recorder({"level_ended_" + levelId, properties.ToJson()});
    }
};

}  // namespace Zelk
