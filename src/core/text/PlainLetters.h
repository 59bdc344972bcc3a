#pragma once

#include <string>
#include <string_view>

namespace Zelk {

// For searching and sorting: small letters without marks, and hiragana. "Österreich" is "osterreich", "ŞEHİR" "sehir".
// Accounts are found by it too, so what it makes of a letter never changes.
std::string ToPlainLetters(std::string_view text);

}  // namespace Zelk
