/*
 * Works out when a promotion runs, in seconds since the epoch, from its fixed start and end and
 * from a weekly list of days. The constructor turns the list into a first day and a length, from
 * which CurrentCycle finds the dates for a given moment. HasStarted joins both kinds of limit.
 */
#include "store/promotions/PromotionSchedule.h"

#include "base/Days.h"
#include "base/Trimmed.h"
#include "core/formats/EnumText.h"

namespace Zelk {

// The order matters: the values are handed to std::chrono::weekday, which counts from Sunday as 0.
ENUM(PromotionWeekday, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday);

// The time of day of `time`, on that day.
static double SecondsAt(base::Day day, const FBConfig::DayMonthYear& time) {
    // Only the hour and minute of `time` are used here, so a fixed date can also give the hours of
    // a weekly cycle.
    const base::Moment wall = day + std::chrono::hours(time.Hour) + std::chrono::minutes(time.Minute);
    return std::chrono::duration<double>((time.UseLocalTime ? base::FromLocal(wall) : wall).time_since_epoch()).count();
}

static double SecondsAt(const FBConfig::DayMonthYear& time) {
    return SecondsAt(base::Day(std::chrono::year(time.Year) / time.Month / time.Day), time);
}

std::vector<std::string> PiecesOf(std::string_view list, char separator) {
    std::vector<std::string> pieces;
    // A last piece without a separator ends at the end of the list. "a, b" gives "a" and "b", and
    // "a," gives "a" and an empty piece.
    for (size_t begin = 0; !list.empty() && begin <= list.size();) {
        const size_t end = std::min(list.find(separator, begin), list.size());
        pieces.emplace_back(base::Trimmed(list.substr(begin, end - begin)));
        begin = end + 1;
    }
    return pieces;
}

std::string InLowerCase(std::string name) {
    // The cast keeps bytes above 127 from reaching tolower as negative numbers, which is
    // undefined.
    for (char& letter : name) letter = char(std::tolower(uint8_t(letter)));
    return name;
}

PromotionSchedule::PromotionSchedule(const UnifiedPromotionConfig& row) : _start(row.StartTime), _end(row.EndTime) {
    std::vector<int> days;
    for (const std::string& name : PiecesOf(row.WeeklySchedule, ',')) {
        days.push_back(int(TryParseToEnum<PromotionWeekday>(name, true)));
    }
    if (days.empty()) return;
    _firstDay = std::chrono::weekday(unsigned(days.front()));
    // Only the first and last names count. "Friday, Sunday" gives 0 - 5 + 7 = 2 days, across the
    // turn of the week.
    _length = std::chrono::days(days.back() - days.front() + (days.back() > days.front() ? 0 : 7));
}

double PromotionSchedule::Now() {
    return std::chrono::duration<double>(base::Clock::ServerNow().time_since_epoch()).count();
}

bool PromotionSchedule::HasStarted(double now) const {
    if (_start && now < SecondsAt(*_start)) return false;
    // Between two cycles CurrentCycle gives the coming one, whose start is still ahead, so this is
    // false.
    return !IsCycled() || now >= CurrentCycle(now)->start;
}

std::optional<double> PromotionSchedule::End() const { return _end ? std::optional(SecondsAt(*_end)) : std::nullopt; }

std::optional<PromotionSchedule::Cycle> PromotionSchedule::CurrentCycle(double now) const {
    using namespace std::chrono;
    if (!_firstDay) return std::nullopt;
    const auto opens = _start.value_or(FBConfig::DayMonthYear{.UseLocalTime = true});
    const auto closes = _end.value_or(FBConfig::DayMonthYear{.Hour = 23, .Minute = 59, .UseLocalTime = true});

    const base::Day today = floor<days>(sys_seconds(seconds(int64_t(now))));
    // Begins two weeks early and steps forward to the first cycle that has not closed. For Friday
    // to Sunday, asked on Wednesday the 29th, it begins at Friday the 10th, passes the cycles
    // closing on the 12th, 19th and 26th, and stops at Friday the 31st.
    base::Day first = today - (weekday(today) - *_firstDay) - weeks(2);
    while (SecondsAt(first + _length, closes) <= now) first += weeks(1);
    return Cycle{SecondsAt(first, opens), SecondsAt(first + _length, closes)};
}

}  // namespace Zelk
