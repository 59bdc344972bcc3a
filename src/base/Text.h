#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace base {

// A text that may be absent, which is not the same as empty: stored records and callers tell them apart.
class Text : public std::optional<std::string> {
public:
    Text() = default;
    Text(std::nullopt_t) {}
    Text(std::nullptr_t) {}
    Text(const char* text) {
        if (text) emplace(text);
    }
    Text(std::string text) : optional(std::move(text)) {}
    Text(std::string_view text) : optional(std::in_place, text) {}

    bool IsEmpty() const { return !has_value() || (*this)->empty(); }
    // The text, or nothing at all as an empty one.
    std::string_view View() const { return has_value() ? std::string_view(**this) : std::string_view(); }
    friend bool operator==(const Text& a, const Text& b) {
        return a.has_value() == b.has_value() && a.View() == b.View();
    }
    const std::string& Or(const std::string& other) const { return has_value() ? **this : other; }
};

}  // namespace base
