#pragma once

#include "core/context/IContext.h"
#include "core/device/GameFacts.h"
#include "core/device/Preferences.h"

namespace Zelk {

// Whether a win that a developer forces may be filmed, as one that is played always may. Kept on the device.
struct DebugMatch3Settings {
    static bool IsDebugRecording(IContext& context) {
        return context.Resolve<GameFacts>()->flags.ZelkDebug && context.Resolve<Preferences>()->GetInt(_key) == 1;
    }
    static void SetDebugRecording(IContext& context, bool on) {
        const auto preferences = context.Resolve<Preferences>();
        preferences->SetInt(_key, on);
        preferences->Save();
    }

private:
    static constexpr const char* _key = "match3/recording";
};

}  // namespace Zelk
