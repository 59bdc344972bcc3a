#include "base/Format.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace base {

namespace {

// "1234567" -> "1,234,567"
std::string Grouped(std::string digits) {
    for (int at = int(digits.size()) - 3; at > 0; at -= 3) digits.insert(size_t(at), ",");
    return digits;
}

// Without its sign. Whole numbers do not go through a double, which would lose the last digits of large ones.
template <class T>
std::string Magnitude(T value, size_t decimals) {
    if constexpr (std::is_floating_point_v<T>) {
        return fmt::format("{:.{}f}", std::fabs(value), decimals);
    } else {
        std::string digits = fmt::format("{}", value);
        if (digits[0] == '-') digits.erase(0, 1);
        return decimals == 0 ? digits : digits + "." + std::string(decimals, '0');
    }
}

// A pattern of digits: 0 always shows one, # only if it counts, "," in the whole part groups by thousands.
template <class T>
std::string FillDigits(T value, std::string_view pattern) {
    auto isDigit = [](char c) { return c == '0' || c == '#'; };
    auto first = std::find_if(pattern.begin(), pattern.end(), isDigit);
    if (first == pattern.end()) return std::string(pattern);
    auto end = std::find_if(first, pattern.end(), [&](char c) { return !isDigit(c) && c != '.' && c != ','; });
    std::string_view digits(&*first, size_t(end - first));

    auto dot = std::min(digits.find('.'), digits.size());
    auto whole = digits.substr(0, dot), fraction = digits.substr(std::min(dot + 1, digits.size()));
    size_t least = size_t(std::count(whole.begin(), whole.end(), '0'));
    size_t leastFraction = fraction.rfind('0') + 1;

    std::string number = Magnitude(value, fraction.size());
    auto point = std::min(number.find('.'), number.size());
    std::string left = number.substr(0, point), right = number.substr(std::min(point + 1, number.size()));
    while (right.size() > leastFraction && right.back() == '0') right.pop_back();
    if (left == "0") left.clear();
    if (left.size() < least) left.insert(0, least - left.size(), '0');
    if (whole.find(',') != whole.npos) left = Grouped(left);

    bool isZero = number.find_first_not_of("0.") == number.npos;
    std::string result(pattern.begin(), first);
    if (double(value) < 0 && !isZero) result.insert(0, "-");
    result += left;
    if (!right.empty()) result += "." + right;
    return result.append(end, pattern.end());
}

template <class T>
std::string Number(T value, std::string_view pattern) {
    if constexpr (std::is_floating_point_v<T>) {
        if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
    }
    if (pattern.empty()) return fmt::format("{}", value);
    int digits = -1;
    bool isLetter = std::isalpha(static_cast<unsigned char>(pattern[0])) && pattern.size() <= 3;
    for (char c : pattern.substr(1)) {
        isLetter = isLetter && std::isdigit(static_cast<unsigned char>(c));
        if (isLetter) digits = std::max(digits, 0) * 10 + (c - '0');
    }
    if (!isLetter) return FillDigits(value, pattern);
    double real = double(value);
    switch (std::toupper(static_cast<unsigned char>(pattern[0]))) {
    case 'D': {
        std::string number = std::is_integral_v<T> ? Magnitude(value, 0) : Magnitude(std::trunc(real), 0);
        if (int(number.size()) < digits) number.insert(0, size_t(digits) - number.size(), '0');
        return value < 0 ? "-" + number : number;
    }
    case 'F':
        return fmt::format("{:.{}f}", real, digits < 0 ? 2 : digits);
    case 'N': {
        std::string number = Magnitude(value, size_t(digits < 0 ? 2 : digits));
        auto point = std::min(number.find('.'), number.size());
        return (value < 0 ? "-" : "") + Grouped(number.substr(0, point)) + number.substr(point);
    }
    case 'P':
        return Number(real * 100, "N" + std::to_string(digits < 0 ? 2 : digits)) + "%";
    case 'X':
        return fmt::format(fmt::runtime(pattern[0] == 'X' ? "{:0{}X}" : "{:0{}x}"), uint64_t(int64_t(value)),
                           std::max(digits, 0));
    default:
        return fmt::format("{}", value);
    }
}

std::string Shown(const FormatArgument& argument, std::string_view pattern) {
    return std::visit(
        [&](const auto& value) -> std::string {
            if constexpr (std::is_arithmetic_v<std::remove_cvref_t<decltype(value)>>) {
                return Number(value, pattern);
            } else {
                return std::string(value);
            }
        },
        argument);
}

}  // namespace

std::string FormatNumber(double value, std::string_view pattern) { return Number(value, pattern); }
std::string FormatNumber(int64_t value, std::string_view pattern) { return Number(value, pattern); }

std::string FormatText(std::string_view pattern, const std::vector<FormatArgument>& arguments) {
    std::string text;
    for (size_t i = 0; i < pattern.size(); i++) {
        char c = pattern[i];
        if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
            text += c;
            i++;
            continue;
        }
        size_t end = c == '{' ? pattern.find('}', i) : pattern.npos;
        if (end != pattern.npos) {
            auto place = pattern.substr(i + 1, end - i - 1);
            auto colon = std::min(place.find(':'), place.size());
            auto index = place.substr(0, colon);
            bool isNumber = !index.empty() && index.size() < 4 &&
                            std::all_of(index.begin(), index.end(), [](char d) { return d >= '0' && d <= '9'; });
            size_t number = 0;
            for (char digit : index) number = number * 10 + size_t(digit - '0');
            if (isNumber && number < arguments.size()) {
                text += Shown(arguments[number], place.substr(std::min(colon + 1, place.size())));
                i = end;
                continue;
            }
        }
        text += c;
    }
    return text;
}

}  // namespace base
