#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Zelk {

// --- Numbers as the player reads them ---

std::string ToCurrency(int64_t value);        // 1 234 567
std::string ToCurrencyPrefix(int64_t value);  // 999, 1.5K, 2.3M
std::string ToSignedValue(int64_t value);     // +1 500, 0, -20
std::string ToOrdinal(int number);            // 1st, 12th, 22nd; a plain number below 1
// For a number that is drawn apart from it; from 1000 up "th" has a blank.
std::string_view ToOrdinalEnding(int number);

// --- Names of levels, events and places, which carry numbers and versions ---

int GetIntNumber(std::string_view text);  // all its digits as one number: "level_10_5" is 105
std::string RemoveDigits(std::string_view text);
std::string_view RemoveVersion(std::string_view text);  // what stands before the first "_"

// --- What people write ---

std::string_view GetFirstName(std::string_view fullName);
std::string FirstCharToUpper(std::string_view text);  // in the Latin and Cyrillic alphabets
int GetLettersCount(std::string_view text);           // of a tag only the ">" counts

// At most that many UTF-16 units, as the servers count them; never half a letter.
std::string_view Truncate(std::string_view text, int maxLength);

bool IsValidEmail(std::string_view email);

}  // namespace Zelk
