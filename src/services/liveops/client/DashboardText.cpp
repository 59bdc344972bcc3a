/*
 * Cuts and reads texts typed by hand: trimming, splitting at a separator, and reading integers,
 * with an empty result in place of an error.
 */
#include "services/liveops/client/DashboardText.h"

#include "base/Numbers.h"

#include <nlohmann/json.hpp>

namespace Zelk::DashboardText {

std::string Trimmed(std::string_view text) {
    constexpr const char* blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(blanks);
    return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(blanks) + 1 - first));
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    // "a,,b" gives "a", "" and "b". After "a," begin equals the size, which still passes, and so
    // the last empty piece is counted.
    for (size_t begin = 0; !text.empty() && begin <= text.size();) {
        const size_t end = std::min(text.find(separator, begin), text.size());
        pieces.emplace_back(text.substr(begin, end - begin));
        begin = end + 1;
    }
    return pieces;
}

std::optional<int> ToInteger(std::string_view text) {
    // "+5" is read as 5.
    if (text.starts_with('+')) text.remove_prefix(1);
    return base::ToNumber(text);
}

std::string Of(const base::Json& value) { return value.is_string() ? Trimmed(value.get<std::string>()) : ""; }

}  // namespace Zelk::DashboardText
