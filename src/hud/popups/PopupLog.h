#pragma once

#include "core/analytics/events/InteractionEvents.h"

// The analytics of a window that comes up by itself, for the families "game_event", "passport", "daily_trivia" …
namespace Zelk {

// For whoever opens it unasked.
inline void LogAutoPopup(const std::string& family, std::string_view item = "") {
    LogInteraction("auto_popups", family, item);
    TapOnAutoPopups::AwaitLogs({family + "_clicks", family + "_close"});
}

// For the window, however it came: only the first call after LogAutoPopup is reported.
inline void LogAutoPopupTap(const std::string& family, bool closedIntentionally, std::string_view item = "") {
    TapOnAutoPopups::LogIfExpected(family + (closedIntentionally ? "_close" : "_clicks"), item);
    TapOnAutoPopups::ClearAwaitLogs({family + "_clicks", family + "_close"});
}

}  // namespace Zelk
