#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace base {

// The number that the whole text is; nothing for any other text, and for a number that does not fit.
template <class Number = int>
std::optional<Number> ToNumber(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace base
