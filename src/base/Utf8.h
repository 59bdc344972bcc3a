#pragma once

#include <locale.h>
#include <wctype.h>

#include <string>
#include <string_view>

// For those who count or change letters, of which one may take several bytes.
namespace base {

// What is not valid UTF-8 is left out.
inline std::u32string FromUtf8(std::string_view text) {
    std::u32string letters;
    for (size_t i = 0; i < text.size();) {
        auto first = static_cast<unsigned char>(text[i++]);
        int more = first < 0x80 ? 0 : first >= 0xf0 && first < 0xf5 ? 3 : first >= 0xe0 ? 2 : first >= 0xc2 ? 1 : -1;
        if (more < 0 || first >= 0xf5 || i + size_t(more) > text.size()) continue;
        char32_t letter = more == 0 ? first : first & (0x3f >> more);
        int taken = 0;
        for (; taken < more && (text[i + size_t(taken)] & 0xc0) == 0x80; taken++) {
            letter = letter << 6 | (text[i + size_t(taken)] & 0x3f);
        }
        if (taken < more) continue;
        i += size_t(more);
        letters += letter;
    }
    return letters;
}

inline std::string ToUtf8(std::u32string_view letters) {
    std::string text;
    for (char32_t letter : letters) {
        if (letter < 0x80) {
            text += char(letter);
        } else if (letter < 0x800) {
            text += {char(0xc0 | letter >> 6), char(0x80 | (letter & 0x3f))};
        } else if (letter < 0x10000) {
            text += {char(0xe0 | letter >> 12), char(0x80 | (letter >> 6 & 0x3f)), char(0x80 | (letter & 0x3f))};
        } else {
            text += {char(0xf0 | letter >> 18), char(0x80 | (letter >> 12 & 0x3f)), char(0x80 | (letter >> 6 & 0x3f)),
                     char(0x80 | (letter & 0x3f))};
        }
    }
    return text;
}

// Of every alphabet, whatever the language of the machine.
inline const locale_t AllAlphabets = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);

inline std::string InCapitals(std::string_view text) {
    std::u32string letters = FromUtf8(text);
    for (char32_t& letter : letters) letter = char32_t(towupper_l(wint_t(letter), AllAlphabets));
    return ToUtf8(letters);
}

// For comparing what people type. By way of the capitals, since some have several small forms.
inline std::string InSmallLetters(std::string_view text) {
    std::u32string letters = FromUtf8(text);
    for (char32_t& letter : letters)
        letter = char32_t(towlower_l(towupper_l(wint_t(letter), AllAlphabets), AllAlphabets));
    return ToUtf8(letters);
}

}  // namespace base
