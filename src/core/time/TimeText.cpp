#include "core/time/TimeText.h"

namespace Zelk {

std::string SecondsToHms(int64_t seconds) {
    return base::Format("{0:00}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::string SecondsToHm(int64_t seconds) { return SecondsToMS(seconds / 60); }

std::string SecondsToMS(int64_t seconds) { return base::Format("{0:00}:{1:00}", seconds / 60, seconds % 60); }

std::string SecondsToStringFormat(int64_t seconds, TimeStringFormatType format, int qtyToShow) {
    if (seconds == 0) return "0s";
    struct Unit {
        TimeStringFormatType type;
        int64_t amount;
        const char* pattern;
    };
    const Unit units[] = {{TimeStringFormatType::Days, seconds / 86400, "{0:00}d "},
                          {TimeStringFormatType::Hours, seconds / 3600 % 24, "{0:00}h "},
                          {TimeStringFormatType::Minutes, seconds / 60 % 60, "{0:00}m "},
                          {TimeStringFormatType::Seconds, seconds % 60, "{0:00}s "}};
    std::string text;
    int shown = 0;
    int64_t larger = 0;  // a unit of 0 is shown behind one that is not
    for (auto& unit : units) {
        bool isAllowed = base::Bits(format) & base::Bits(unit.type);
        bool isFirst = unit.type == TimeStringFormatType::Days;
        if (isAllowed && (unit.amount >= 1 || larger >= 1) && (isFirst || shown < qtyToShow)) {
            text += base::Format(unit.pattern, unit.amount);
            shown++;
        }
        larger = unit.amount;
    }
    return text;
}

std::string ToLocalizedTimeFormat(int64_t seconds, ILocalizationManager& localizationManager) {
    int64_t days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    if (days < 1 && hours < 1) return SecondsToMS(seconds);
    if (days < 1) return localizationManager.getLocalizedTextWithArgs("GENERIC_TIME_HM", {hours, minutes});
    if (hours >= 1) return localizationManager.getLocalizedTextWithArgs("GENERIC_TIME_DH", {days, hours});
    return localizationManager.getLocalizedTextWithArgs(days > 1 ? "LOC_DAY_NUMBER" : "LOC_ONE_DAY_NUMBER", {days});
}

}  // namespace Zelk
