#include "core/device/AppVersion.h"

#include "core/log/BDebug.h"

#include <algorithm>
#include <charconv>

namespace Zelk {

// Takes the numbers at the start of the text that full stops join, four at most. One that is too large is -1.
static std::vector<int> TakeVersionNumbers(std::string_view& text) {
    constexpr std::string_view digits = "0123456789";
    std::vector<int> numbers;
    text.remove_prefix(std::min(text.find_first_of(digits), text.size()));
    while (numbers.size() < 4 && text.find_first_of(digits) == 0) {
        const char* end = std::from_chars(text.data(), text.data() + text.size(), numbers.emplace_back(-1)).ptr;
        text.remove_prefix(end - text.data());
        if (text.starts_with('.')) text.remove_prefix(1);
    }
    return numbers;
}

std::optional<AppVersion> AppVersion::Parse(std::string_view text) {
    if (text.empty()) {
        BDebug::LogError(LogCat::General, "can't parse empty app version string");
        return {};
    }
    std::vector<int> numbers;
    while (!text.empty() && numbers.size() < 2) numbers = TakeVersionNumbers(text);
    if (numbers.size() >= 2 && std::ranges::min(numbers) >= 0) return AppVersion{numbers};
    BDebug::LogError(LogCat::General, "can't find app version, using default");
    return {};
}

}  // namespace Zelk
