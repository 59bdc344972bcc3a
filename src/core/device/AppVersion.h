#pragma once

#include <compare>
#include <optional>
#include <string_view>
#include <vector>

namespace Zelk {

// Two to four numbers. One that is left out is below any that is there: 1.2 < 1.2.0.
struct AppVersion {
    std::vector<int> components;

    // The first version in a text such as "2.10.1 (455)". Nothing, and an error in the log, if there is none.
    static std::optional<AppVersion> Parse(std::string_view text);

    auto operator<=>(const AppVersion&) const = default;
};

}  // namespace Zelk
