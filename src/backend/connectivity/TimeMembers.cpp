// What expressions know as "time".
#include "backend/connectivity/TimeManager.h"
#include "logic/bindings/BoundMember.h"

namespace Zelk {

// The result keeps fractions of a second, because the duration is counted in double.
static double UnixSecondsOf(base::Moment moment) {
    return std::chrono::duration<double>(moment.time_since_epoch()).count();
}
// Two decimals are always written, so 12.5 seconds become "12.50".
static std::string StampText(base::Moment moment) { return fmt::format("{:.2f}", UnixSecondsOf(moment)); }

BOUND_MEMBER("time.DaysSinceInstall", &TimeManager::DaysSinceInstall);
BOUND_MEMBER("time.InstallDate", [](TimeManager& time) { return UnixSecondsOf(time.InstallDate()); });
// This stands still between two reports of the server, while CurrentTimeStamp below runs on, so
// their difference is the age of the last report.
BOUND_MEMBER("time.LastServerTimeStamp", [](TimeManager& time) { return UnixSecondsOf(time.LastServerTime()); });
BOUND_MEMBER("time:LastServerTimeStampString", [](TimeManager& time) { return StampText(time.LastServerTime()); });
BOUND_MEMBER("time:CurrentTimeStamp", [](TimeManager&) { return UnixSecondsOf(base::Clock::ServerNow()); });
BOUND_MEMBER("time:CurrentTimeStampString", [](TimeManager&) { return StampText(base::Clock::ServerNow()); });

}  // namespace Zelk
