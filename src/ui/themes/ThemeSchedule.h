#pragma once

#include "base/Clock.h"
#include "config/IConfig.h"
#include "config/tables/Map.h"

#include <optional>

namespace Zelk {

ENUM(ThemeScheduling, None, Absolute, Relative, Weekday, Debug);

// When themes run: from a date, on a weekday, or one after the other in a cycle that repeats.
class ThemeSchedule {
public:
    ThemeSchedule(const IConfig& config, base::Moment now);

    // Nothing for a row that never runs, or lacks what its kind needs.
    std::optional<base::Moment> GetLastStartTime(const ThemeConfig& theme) const;
    bool IsRunning(const ThemeConfig& theme) const;

private:
    int GetTotalPrecedingDuration(int64_t relativeSortIndex) const;
    std::optional<base::Moment> RelativeStart(const ThemeConfig& theme) const;
    base::Moment WeekdayStart(const ThemeConfig& theme) const;
    base::Moment AtStartHour(std::chrono::sys_days day) const;

    ConfigDict<ThemeConfig> _themes;
    std::shared_ptr<const ThemeMetaConfig> _meta;
    base::Moment _now;
};

}  // namespace Zelk
