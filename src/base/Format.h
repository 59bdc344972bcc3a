#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

namespace base {

// One argument of a text from data.
using FormatArgument = std::variant<int64_t, uint64_t, double, std::string_view>;

// Fills texts that come from data (translations, tables): "{0} of {1}", "{0:00}:{1:00}", "{0:0.#}", "{0:N0}".
// It never fails: a place without an argument, and a brace that is none of ours, stay as they are. "{{" is "{".
std::string FormatText(std::string_view pattern, const std::vector<FormatArgument>& arguments);

// The part behind the colon: digits ("00", "0.##", "#,##0"), "D3", "N0", "F2", "X", "P0" or nothing. Halves go to the
// even digit.
std::string FormatNumber(double value, std::string_view pattern);
std::string FormatNumber(int64_t value, std::string_view pattern);

template <class T>
FormatArgument ToArgument(const T& value) {
    if constexpr (std::is_floating_point_v<T>) {
        return double(value);
    } else if constexpr (std::is_integral_v<T> && std::is_unsigned_v<T>) {
        return uint64_t(value);
    } else if constexpr (std::is_integral_v<T>) {
        return int64_t(value);
    } else {
        return std::string_view(value);
    }
}

template <class... Args>
std::string Format(std::string_view pattern, const Args&... args) {
    return FormatText(pattern, {ToArgument(args)...});
}

}  // namespace base
