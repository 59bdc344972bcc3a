/*
 * Writes lengths of time, either as digits with colons or as localized text with at most two
 * units. Nothing here handles negative lengths specially.
 */
#include "core/time/TimeText.h"

namespace Zelk {

std::string SecondsToHms(int64_t seconds) {
    // Hours are not wrapped into days, so 90000 seconds read "25:00:00".
    return base::Format("{0:00}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

// Given minutes in place of seconds, the other function splits them into hours and minutes: 90000
// seconds are 1500 minutes, "25:00".
std::string SecondsToHm(int64_t seconds) { return SecondsToMS(seconds / 60); }

std::string SecondsToMS(int64_t seconds) { return base::Format("{0:00}:{1:00}", seconds / 60, seconds % 60); }

std::string SpanText(int64_t seconds, ILocalizationManager& texts) {
    const int64_t days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    // Minutes are dropped once there are days: 90061 seconds give 1 day and 1 hour.
    if (days > 0 && hours > 0) return texts.getLocalizedTextWithArgs("GENERIC_TIME_DH", {days, hours});
    if (days > 0) return texts.getLocalizedTextWithArgs(days == 1 ? "LOC_ONE_DAY_NUMBER" : "LOC_DAY_NUMBER", {days});
    if (hours > 0 && minutes > 0) return texts.getLocalizedTextWithArgs("GENERIC_TIME_HM", {hours, minutes});
    if (hours > 0) return texts.getLocalizedTextWithArgs("GENERIC_TIME_H", {hours});
    return texts.getLocalizedTextWithArgs("GENERIC_TIME_M", {minutes});
}

std::string ToLocalizedTimeFormat(int64_t seconds, ILocalizationManager& localizationManager) {
    return seconds < 3600 ? SecondsToMS(seconds) : SpanText(seconds, localizationManager);
}

}  // namespace Zelk
