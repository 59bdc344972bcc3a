/*
 * Builds and logs counted taps, and remembers which families of window exits are awaited, in one
 * set shared by the whole process.
 */
#include "core/analytics/events/InteractionEvents.h"

#include <set>

namespace Zelk {

namespace {

// A name awaited twice is held once, so a single ClearAwaitLogs ends both. The transparent
// comparison lets a string_view be looked up without a copy.
std::set<std::string, std::less<>> expectedLogs;

}  // namespace

BaseEvent DauInteractionsEvent(std::string_view category, std::string_view family, std::string_view item,
                               int notifierStatus) {
    // Only whether there was a badge is sent: 3 gives true, 0 gives false.
    return {"dau_interactions",
            {{"category", category}, {"family", family}, {"item", item}, {"notifer", notifierStatus > 0}}};
}

void LogInteraction(std::string_view category, std::string_view family, std::string_view item, int notifierStatus) {
    Analytics::LogEvent(DauInteractionsEvent(category, family, item, notifierStatus));
}

void TapOnAutoPopups::AwaitLogs(const std::vector<std::string>& familyNames) {
    expectedLogs.insert(familyNames.begin(), familyNames.end());
}

void TapOnAutoPopups::ClearAwaitLogs(const std::vector<std::string>& familyNames) {
    for (const auto& name : familyNames) expectedLogs.erase(name);
}

bool TapOnAutoPopups::IsAwaitingLog(std::string_view familyName) { return expectedLogs.contains(familyName); }

void TapOnAutoPopups::LogIfExpected(std::string_view family, std::string_view id) {
    // The name stays in the set, so a second call logs again until ClearAwaitLogs is called.
    if (IsAwaitingLog(family)) LogInteraction("tap_on_auto_popups", family, id);
}

}  // namespace Zelk
