#pragma once

#include "base/Clock.h"
#include "base/Enum.h"
#include "core/text/ILocalizationManager.h"

#include <cmath>

namespace Zelk {

std::string SecondsToHms(int64_t seconds);  // 25:00:00
std::string SecondsToHm(int64_t seconds);   // 25:00
std::string SecondsToMS(int64_t seconds);   // 61:40

ENUM(TimeStringFormatType, Days = 1, Hours = 2, Minutes = 4, Seconds = 8, All = 15, Hms = 14, Hm = 6);

// "02d 05h ": the largest qtyToShow units of those allowed, each followed by a blank. "0s" for nothing.
// Without Days, whole days are left out, not turned into hours.
std::string SecondsToStringFormat(int64_t seconds, TimeStringFormatType format = TimeStringFormatType::Hms,
                                  int qtyToShow = 4);

// In the player's language: "02:05" within the hour, then hours and minutes, then days and hours.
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
