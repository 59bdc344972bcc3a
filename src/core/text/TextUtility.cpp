/*
 * Formats numbers for display, cuts and changes short texts, and checks the form of e-mail
 * addresses. Texts are UTF-8 and are walked byte by byte, with longer letters told by their lead
 * and continuation bytes. The address check splits name from domain and hands each to the helper
 * for its form. No state is kept between calls, and a view of a shortened text points into the
 * caller's, which must outlive it.
 */
#include "core/text/TextUtility.h"

#include "base/Error.h"
#include "base/Format.h"

#include <algorithm>

namespace Zelk {

namespace {

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }
// Letters beyond ASCII count as letters: domains may be written in any script.
bool IsLetterOrDigit(char letter) {
    return IsDigit(letter) || (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') || letter < 0;
}

// Beyond ASCII, in the languages of the game.
int CapitalOf(int letter) {
    auto isIn = [letter](int first, int last) { return letter >= first && letter <= last; };
    if ((isIn(0xE0, 0xFE) && letter != 0xF7) || isIn(0x430, 0x44F)) return letter - 0x20;
    if (isIn(0x450, 0x45F)) return letter - 0x50;
    // Capitals and small letters take turns here.
    if (isIn(0x100, 0x12F) || isIn(0x14A, 0x177) || isIn(0x490, 0x4BF)) return letter & ~1;
    // Here the odd code is the capital: 0x13A gives (0x13A - 1) | 1 = 0x139, and 0x139 stays as it
    // is.
    if (isIn(0x139, 0x148) || isIn(0x179, 0x17E)) return (letter - 1) | 1;
    return letter;
}

bool IsQuotedName(std::string_view name) {
    if (name.size() < 3 || name.front() != '"' || name.back() != '"' || name[name.size() - 2] == '\\') return false;
    return name.find_first_of("\r\n") == std::string_view::npos;
}

bool IsPlainName(std::string_view name) {
    if (name.empty() || !IsLetterOrDigit(name.front()) || !IsLetterOrDigit(name.back())) return false;
    if (name.find("..") != std::string_view::npos) return false;
    return std::all_of(name.begin(), name.end(), [](char letter) {
        return IsLetterOrDigit(letter) ||
               std::string_view("._-!#$%&'*+/=?^`{}|~").find(letter) != std::string_view::npos;
    });
}

// [192.168.0.1]
bool IsAddressLiteral(std::string_view domain) {
    if (domain.size() < 2 || domain.back() != ']') return false;
    int groups = 1, digits = 0;
    for (char letter : domain.substr(1, domain.size() - 2)) {
        if (IsDigit(letter) && digits < 3) {
            digits++;
        } else if (letter == '.' && digits > 0) {
            groups++;
            digits = 0;
        } else {
            return false;
        }
    }
    // The last group needs its own check, since no dot follows it: "[1.2.3.]" counts four groups
    // but ends without a digit.
    return groups == 4 && digits > 0;
}

bool IsDomain(std::string_view domain) {
    if (domain.size() > 255) return false;
    for (int labels = 1;; labels++) {
        std::string_view label = domain.substr(0, domain.find('.'));
        if (label.empty() || label.size() > 63 || !IsLetterOrDigit(label.front())) return false;
        if (!std::all_of(label.begin(), label.end(), [](char at) { return IsLetterOrDigit(at) || at == '-'; }))
            return false;
        // With no dot left the label is the whole rest, so this is the last one. It needs another
        // before it and a length of 2 to 24 bytes.
        if (label.size() == domain.size())
            return labels > 1 && label.size() >= 2 && label.size() <= 24 && IsLetterOrDigit(label.back());
        domain.remove_prefix(label.size() + 1);
    }
}

}  // namespace

std::string ToCurrency(int64_t value) {
    std::string text = base::FormatNumber(value, "N0");
    std::replace(text.begin(), text.end(), ',', ' ');
    return text;
}

std::string ToCurrencyPrefix(int64_t value) {
    if (value >= 1'000'000) return base::FormatNumber(double(value) / 1e6, "0.#") + "M";
    // Divided as a double to keep the decimal: 1'500 gives "1.5K".
    if (value >= 1'000) return base::FormatNumber(double(value) / 1e3, "0.#") + "K";
    return std::to_string(value);
}

std::string ToSignedValue(int64_t value) { return (value > 0 ? "+" : "") + ToCurrency(value); }

std::string ToOrdinal(int number) {
    std::string text = std::to_string(number);
    if (number < 1) return text;
    std::string_view ending = ToOrdinalEnding(number);
    // The ending may begin with a space, as " th" does for 1004; it is dropped here, which gives
    // "1004th".
    return text.append(ending.substr(ending.find_first_not_of(' ')));
}

std::string_view ToOrdinalEnding(int number) {
    // In every hundred 11 to 13 take "th", so 112 does not end in "nd" as its last digit would
    // have it.
    bool isTeen = number % 100 >= 11 && number % 100 <= 13;
    if (!isTeen && number > 0) {
        if (number % 10 == 1) return "st";
        if (number % 10 == 2) return "nd";
        if (number % 10 == 3) return "rd";
    }
    return number >= 1000 ? " th" : "th";
}

// Joins the digits wherever they stand: "a1b2" gives 12, "-5" gives 5, and a text without digits
// gives 0.
int GetIntNumber(std::string_view text) {
    uint32_t number = 0;  // a long one wraps
    for (char letter : text) {
        if (IsDigit(letter)) number = number * 10 + uint32_t(letter - '0');
    }
    return int(number);
}

std::string RemoveDigits(std::string_view text) {
    std::string rest(text);
    std::erase_if(rest, IsDigit);
    return rest;
}

std::string_view RemoveVersion(std::string_view text) { return text.substr(0, text.find('_')); }

std::string_view GetFirstName(std::string_view fullName) { return fullName.substr(0, fullName.find(' ')); }

std::string FirstCharToUpper(std::string_view text) {
    if (text.empty()) throw base::BadCall("input cannot be empty");
    std::string upper(text);
    if (upper[0] >= 'a' && upper[0] <= 'z') upper[0] += 'A' - 'a';
    // An ASCII letter is done by now. Only a lead byte of the form 110xxxxx opens a two-byte
    // letter; longer ones stay as they are.
    if (upper.size() < 2 || (upper[0] & 0xE0) != 0xC0) return upper;
    const int letter = CapitalOf((upper[0] & 0x1F) << 6 | (upper[1] & 0x3F));  // these take two bytes
    // Both bytes are written anew, as the lead byte can change too: Cyrillic р, 0x440, is D1 80,
    // and its capital 0x420 is D0 A0. CapitalOf stays among the two-byte codes, so the size holds.
    upper[0] = char(0xC0 | letter >> 6);
    upper[1] = char(0x80 | (letter & 0x3F));
    return upper;
}

int GetLettersCount(std::string_view text) {
    int count = 0;
    bool isTag = false;
    for (char byte : text) {
        if (byte == '<' || byte == '>') isTag = byte == '<';
        count += !isTag && (byte & 0xC0) != 0x80;
    }
    return count;
}

std::string_view Truncate(std::string_view text, int maxLength) {
    int length = 0;
    for (size_t i = 0; i < text.size(); i++) {
        auto byte = static_cast<unsigned char>(text[i]);
        if ((byte & 0xC0) == 0x80) continue;  // belongs to the letter before
        // A four-byte letter counts as two and is never split: with maxLength 3, "ab" and an emoji
        // reach 4, and "ab" is returned.
        length += byte >= 0xF0 ? 2 : 1;
        if (length > maxLength) return text.substr(0, i);
    }
    return text;
}

bool IsValidEmail(std::string_view email) {
    bool isQuoted = email.starts_with('"');
    // In a quoted name an @ may stand inside the quotes, so the split is at the quote and @
    // together, searched for after the opening quote.
    size_t at = isQuoted ? email.find("\"@", 1) : email.find('@');
    if (at == std::string_view::npos) return false;
    // Moves from the closing quote to the @, so that the name keeps both quotes, as IsQuotedName
    // expects.
    if (isQuoted) at++;
    std::string_view name = email.substr(0, at), domain = email.substr(at + 1);
    if (!(isQuoted ? IsQuotedName(name) : IsPlainName(name))) return false;
    return domain.starts_with('[') ? IsAddressLiteral(domain) : IsDomain(domain);
}

}  // namespace Zelk
