/*
 * Works out when a theme last began, seen from the one moment given to the constructor, and from
 * that whether it still runs. Each kind of schedule has its own way to the start, and all but
 * Debug begin at the hour and minute of the meta table.
 */
#include "ui/themes/ThemeSchedule.h"

#include <strings.h>

namespace Zelk {

using namespace std::chrono;

namespace {

ThemeScheduling KindOf(const ThemeConfig& theme) {
    // A type that cannot be parsed becomes None, and such a theme never runs.
    return base::Parse<ThemeScheduling>(theme.SchedulingType).value_or(ThemeScheduling::None);
}

sys_days DayOf(const auto& date) { return year(date.Year) / date.Month / date.Day; }

// "Friday,Saturday" begins on Friday; what is no day counts as Sunday.
weekday FirstDayOf(const std::string& schedule) {
    constexpr const char* names[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    const std::string first = schedule.substr(0, schedule.find(','));
    const auto found = std::ranges::find_if(names, [&](auto* name) { return strcasecmp(name, first.c_str()) == 0; });
    // With no match the index is 7, and 7 % 7 is Sunday. The comparison ignores case but does not
    // trim spaces.
    return weekday(unsigned(found - names) % 7);
}

}  // namespace

ThemeSchedule::ThemeSchedule(const IConfig& config, base::Moment now)
    : _themes(config.Get<ThemeConfig>()), _meta(config.GetDefault<ThemeMetaConfig>()), _now(now) {}

bool ThemeSchedule::IsRunning(const ThemeConfig& theme) const {
    const auto start = GetLastStartTime(theme);
    // Both ends are excluded: at the very moment of the start the theme is not running yet.
    return start && *start < _now && _now < *start + days(theme.DurationInDays);
}

std::optional<base::Moment> ThemeSchedule::GetLastStartTime(const ThemeConfig& theme) const {
    // Also keeps the remainder in the Debug case from dividing by zero.
    if (theme.DurationInDays < 1) return {};
    switch (KindOf(theme)) {
    case ThemeScheduling::Absolute:
        if (!theme.AbsoluteStartTime) return {};
        return AtStartHour(DayOf(*theme.AbsoluteStartTime));
    case ThemeScheduling::Relative:
        return RelativeStart(theme);
    case ThemeScheduling::Weekday:
        return WeekdayStart(theme);
    case ThemeScheduling::Debug: {  // every so many minutes of the hour
        const auto minute = floor<minutes>(_now);
        // At 10:47 with 15, 47 % 15 is 2, so the start is 10:45. The count begins anew each hour.
        return minute - (minute - floor<hours>(_now)) % theme.DurationInDays;
    }
    default:
        return {};
    }
}

base::Moment ThemeSchedule::AtStartHour(sys_days day) const {
    return day + hours(_meta->UtcHourToStart) + minutes(_meta->UtcMinuteToStart);
}

int ThemeSchedule::GetTotalPrecedingDuration(int64_t relativeSortIndex) const {
    int total = 0;
    for (const auto& [uid, theme] : _themes) {
        const bool counts = KindOf(*theme) == ThemeScheduling::Relative && theme->RelativeSortIndex < relativeSortIndex;
        if (counts) total += theme->DurationInDays;
    }
    return total;
}

std::optional<base::Moment> ThemeSchedule::RelativeStart(const ThemeConfig& theme) const {
    // The largest index takes in the whole cycle.
    const days cycle(GetTotalPrecedingDuration(INT64_MAX));
    if (cycle <= days(0) || !_meta->RelativeTimelineStart) return {};
    const base::Moment timeline = AtStartHour(DayOf(*_meta->RelativeTimelineStart));
    if (timeline > _now) return {};
    // With themes of 7, 7 and 14 days the cycle is 28. On day 40 one cycle is complete, so the
    // second began on day 7 + 28 = 35. The third would begin on day 42, which is still ahead, so
    // its last start is day 14.
    const base::Moment start =
        timeline + days(GetTotalPrecedingDuration(theme.RelativeSortIndex)) + cycle * ((_now - timeline) / cycle);
    return start < _now ? start : start - cycle;
}

base::Moment ThemeSchedule::WeekdayStart(const ThemeConfig& theme) const {
    const sys_days today = floor<days>(_now);
    // Weekdays subtract to 0 to 6 days: from a Monday back to Friday is 3.
    const base::Moment start = AtStartHour(today - (weekday(today) - FirstDayOf(theme.WeekdaysSchedule)));
    // A start counts once a full minute has passed; until then last week's holds.
    return start + minutes(1) <= _now ? start : start - weeks(1);
}

}  // namespace Zelk
