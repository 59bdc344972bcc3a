#pragma once

#include <charconv>
#include <cmath>
#include <string_view>

// For the short texts in which motions are written.
namespace engine {

// Takes the next word between spaces; false at the end.
inline bool TakeWord(std::string_view& text, std::string_view& word) {
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    word = text.substr(0, text.find(' '));
    text.remove_prefix(word.size());
    return !word.empty();
}

// Takes the number at the front, and a colon behind it, which more must follow.
inline bool TakeNumber(std::string_view& text, float& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || !std::isfinite(number)) return false;
    text.remove_prefix(size_t(end - text.data()));
    if (text.empty()) return true;
    if (text.front() != ':' || text.size() == 1) return false;
    text.remove_prefix(1);
    return true;
}

// A word that is nothing but a number.
inline bool IsNumber(std::string_view word, float& number) { return TakeNumber(word, number) && word.empty(); }

}  // namespace engine
