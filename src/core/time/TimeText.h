#pragma once

#include "base/Clock.h"
#include "core/text/ILocalizationManager.h"

#include <cmath>

namespace Zelk {

std::string SecondsToHms(int64_t seconds);  // 25:00:00
std::string SecondsToHm(int64_t seconds);   // 25:00
std::string SecondsToMS(int64_t seconds);   // 61:40

// In the player's language, and never with a part that is nothing: "5m", "2h 3m", "2h", "1d 5h", "3 days".
std::string SpanText(int64_t seconds, ILocalizationManager& texts);
// The same for a clock that runs, which reads "02:05" within the hour.
std::string ToLocalizedTimeFormat(int64_t seconds, ILocalizationManager& localizationManager);

// Whole seconds since 1970, as the servers and the saves count.
inline int64_t ToUnixTimeSeconds(base::Moment moment) {
    return std::chrono::floor<std::chrono::seconds>(moment).time_since_epoch().count();
}
// The server's time, as the player's record keeps it.
inline int64_t ServerSeconds() { return ToUnixTimeSeconds(base::Clock::ServerNow()); }
inline base::Moment FromUnixTimeSeconds(double seconds) {
    return base::Moment(std::chrono::milliseconds(std::llround(seconds * 1000)));
}

}  // namespace Zelk
