/*
 * Expands a comma-separated text into the names of single levels, in the order of the text. An
 * element with a dash is counted through by AddRange, one with a digit is taken as it stands, and
 * one without digits is numbered from 1 for as long as hasLevel agrees. A range that AddRange
 * cannot read adds nothing, and the elements after it are still handled.
 */
#include "match3/rules/balance/BalanceReportConfigObject.h"

#include "base/Log.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <ranges>

namespace Zelk {

namespace {

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

// One end of a range. Its digits may stand anywhere.
struct RangeEnd {
    std::string prefix;
    std::optional<int> number;

    // "harbour12" splits into "harbour" and 12. Without digits, or with a number too large for an
    // int, from_chars fails and number stays empty.
    explicit RangeEnd(std::string_view text) {
        std::string digits;
        for (const char letter : text) (IsDigit(letter) ? digits : prefix) += letter;
        if (int value = 0; std::from_chars(digits.data(), digits.data() + digits.size(), value).ec == std::errc())
            number = value;
    }
};

void AddRange(std::string_view range, std::vector<std::string>& uids) {
    const size_t dash = range.find('-');
    if (dash != range.rfind('-')) return base::LogError("Format error: more then one dash in a row");
    const RangeEnd first(range.substr(0, dash)), last(range.substr(dash + 1));
    if (first.prefix != last.prefix)
        return base::LogError("Format error: dash split locations {} {} are not the same", first.prefix, last.prefix);
    if (!first.number || !last.number)
        return base::LogError("Format error: one of dash split locations {} {} does not have numbers specified",
                              first.prefix, last.prefix);
    // Both ends belong to the range, and one that runs backwards gives nothing. The 64-bit counter
    // can step past the largest int, so the loop ends even there.
    for (int64_t number = *first.number; number <= *last.number; ++number)
        uids.push_back(first.prefix + std::to_string(number));
}

}  // namespace

std::vector<std::string>
BalanceReportConfigObject::GetLevelsToUse(const std::function<bool(const std::string& uid)>& hasLevel) const {
    // hasLevel is asked for bare places alone, and the first gap ends them: with levels 1, 2 and 4
    // only 1 and 2 are found.
    std::vector<std::string> uids;
    for (const auto part : std::views::split(LevelsToUse, ',')) {
        const std::string element(part.begin(), part.end());
        if (element.find('-') != std::string::npos)
            AddRange(element, uids);
        else if (std::any_of(element.begin(), element.end(), IsDigit))
            uids.push_back(element);
        else
            for (int number = 1; hasLevel(element + std::to_string(number)); ++number)
                uids.push_back(element + std::to_string(number));
    }
    return uids;
}

}  // namespace Zelk
