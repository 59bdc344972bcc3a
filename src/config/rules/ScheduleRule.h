/*
 * Checks the schedule of any event type with these fields. SchedulingType decides what else is
 * needed: any value but "None" asks for a positive duration, "Absolute" also for a start time, and
 * "Weekday" for matching days.
 */
#pragma once

#include "config/rules/TablesCheck.h"
#include "config/tables/Match3.h"
#include "core/time/Schedule.h"

#include <algorithm>

namespace Zelk {

// What all events share: when they run, and from which level on.
template <class Event>
void CheckEventSchedule(const Event& event, RowCheck& row) {
    row.NeedSet({"SchedulingType"});
    row.Names(Named::OneOf<SchedulingType>, event.SchedulingType, "SchedulingType");
    if (event.SchedulingType != "None") row.NeedPositive({"DurationInDays"});
    if (event.SchedulingType == "Absolute") row.NeedSet({"AbsoluteStartTime"});
    if (event.SchedulingType == "Weekday") {
        // Counts commas: "Mon,Wed" makes 2 days, and an empty text 0.
        const auto days = event.WeekdaysSchedule.empty() ? 0 : std::ranges::count(event.WeekdaysSchedule, ',') + 1;
        row.Need(days == event.DurationInDays, "WeekdaysSchedule", "needs as many days as DurationInDays");
    }
    row.Names(Named::RowOf<ProgressionLevelConfig>, event.RequiredLevelUid, "RequiredLevelUid");
}

}  // namespace Zelk
