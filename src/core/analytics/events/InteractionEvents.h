#pragma once

#include "core/analytics/Analytics.h"

namespace Zelk {

// A counted tap, by three words that belong to the feature: ("tap_on_hud", "menu", "Settings"). `notifierStatus` is the
// number on the badge of what was tapped.
BaseEvent DauInteractionsEvent(std::string_view category, std::string_view family, std::string_view item = "",
                               int notifierStatus = 0);

// Makes that event and logs it.
void LogInteraction(std::string_view category, std::string_view family, std::string_view item = "",
                    int notifierStatus = 0);

// How a window is left counts only if it came up by itself. Whoever opens it unasked says:
//
//     LogInteraction("auto_popups", "daily_trivia", uid);
//     TapOnAutoPopups::AwaitLogs({"daily_trivia_clicks", "daily_trivia_close"});
//
// and the window, however it came, calls LogIfExpected with one of the two as it hides, then ClearAwaitLogs.
class TapOnAutoPopups {
public:
    static void AwaitLogs(const std::vector<std::string>& familyNames);
    static void ClearAwaitLogs(const std::vector<std::string>& familyNames);
    static bool IsAwaitingLog(std::string_view familyName);
    static void LogIfExpected(std::string_view family, std::string_view id);
};

}  // namespace Zelk
