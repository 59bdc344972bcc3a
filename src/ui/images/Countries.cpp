/*
 * Turns a country's name or code into the table's key or its full name. Both ways go through
 * FindCode, which compares in lower case.
 */
#include "ui/images/Countries.h"

#include "engine/assets/Assets.h"

namespace Zelk {

DESCRIBE(Countries::Country, FIELD(Code3), FIELD(Name));
DESCRIBE(Countries, FIELD(ByCode));

namespace {

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return lower;
}

// Needs wanted in lower case already; the keys are compared as they stand, so they must be lower
// case too.
std::optional<std::string> FindCode(const std::string& wanted) {
    const engine::Asset<Countries> countries("Countries");
    if (countries->ByCode.contains(wanted)) return wanted;
    for (const auto& [code, country] : countries->ByCode) {
        if (Lower(country.Code3) == wanted || Lower(country.Name) == wanted) return code;
    }
    return std::nullopt;
}

}  // namespace

std::string Countries::ConvertCountryNameToCountryCode(std::string_view name) {
    const std::string whole = Lower(name), firstWord = whole.substr(0, whole.find(' '));
    auto code = FindCode(whole);
    // "Norway Kingdom" is sought whole first, then as "norway".
    if (!code && firstWord != whole) code = FindCode(firstWord);
    // Unknown names give their first two letters: "Atlantis" becomes "at".
    return code.value_or(whole.substr(0, 2));
}

std::string Countries::ConvertShortCountryNameToFullName(std::string_view name) {
    const auto code = FindCode(Lower(name));
    return code ? engine::Asset<Countries>("Countries")->ByCode.Find(*code)->Name : std::string(name);
}

}  // namespace Zelk
