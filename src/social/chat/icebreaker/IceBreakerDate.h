#pragma once

#include <chrono>
#include <cstdio>
#include <optional>
#include <string>

// The Date of a row of IceBreakerConfig, for the game and for the content compiler.
namespace Zelk::IceBreakerDate {

inline constexpr std::string_view Any = "any";

// "3/14/2027".
inline std::optional<std::chrono::sys_days> Parse(const std::string& text) {
    unsigned month = 0, day = 0;
    int year = 0;
    char rest = 0;
    if (std::sscanf(text.c_str(), "%2u/%2u/%4d%c", &month, &day, &year, &rest) != 3) return std::nullopt;
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
    return date.ok() ? std::optional(std::chrono::sys_days(date)) : std::nullopt;
}

}  // namespace Zelk::IceBreakerDate
