#include "core/text/PlainLetters.h"

#include "base/Utf8.h"

namespace Zelk {

std::string ToPlainLetters(std::string_view text) {
    constexpr std::string_view fromGraveA = "aaaaaaaceeeeiiiidnooooo*ouuuuypsaaaaaaaceeeeiiiidnooooo/ouuuuypy";
    std::u32string letters = base::FromUtf8(text);
    for (char32_t& letter : letters) {
        if (letter >= U'A' && letter <= U'Z') letter += U'a' - U'A';
        if (letter >= U'À' && letter <= U'ÿ') letter = char32_t(fromGraveA[letter - U'À']);
        if (letter >= U'ァ' && letter <= U'ヶ') letter -= U'ァ' - U'ぁ';
    }
    return base::ToUtf8(letters);
}

}  // namespace Zelk
