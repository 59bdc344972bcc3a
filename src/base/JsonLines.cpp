/*
 * Walks a JSON text once, in the constructor, and notes on which line values begin. Value calls
 * itself for what lies inside and builds the places, while Next and Text move _at through the
 * text. Of only looks up what was noted.
 */
#include "base/JsonLines.h"

#include <algorithm>

namespace base {

JsonLines::JsonLines(std::string_view json) : _json(json) { Value(""); }

int JsonLines::Of(std::string place) const {
    while (true) {
        const auto found = _lines.find(place);
        if (found != _lines.end()) return found->second;
        // A place that was not noted loses its last part: "bomb.Price[2]" becomes "bomb.Price",
        // then "bomb".
        const size_t end = place.find_last_of(".[");
        if (end == place.npos) return 1;
        place.resize(end);
    }
}

char JsonLines::Next() {
    while (_at < _json.size()) {
        const std::string_view rest = _json.substr(_at);
        size_t skip = 1;
        if (rest.starts_with("//")) {
            skip = std::min(rest.find('\n'), rest.size());
        } else if (rest.starts_with("/*")) {
            skip = std::min(rest.find("*/"), rest.size() - 2) + 2;
        } else if (!std::isspace(static_cast<unsigned char>(rest[0]))) {
            return rest[0];
        }
        // A // comment is skipped up to its line break, which the next round then counts.
        _line += int(std::ranges::count(rest.substr(0, skip), '\n'));
        _at += skip;
    }
    return 0;
}

std::string JsonLines::Text() {
    std::string text;
    for (_at++; _at < _json.size() && _json[_at] != '"'; _at++) {
        // The sign after a backslash is taken unseen, so an escaped quote does not end the text.
        // Good JSON has no bare line breaks in texts, so _line can stay.
        if (_json[_at] == '\\') _at++;
        if (_at < _json.size()) text += _json[_at];
    }
    _at++;
    return text;
}

// The text is known to be good JSON.
void JsonLines::Value(const std::string& place) {
    char first = Next();
    // Next has moved to the value, so this is its line and not that of its name. For a repeated
    // name the first line stays.
    _lines.try_emplace(place, _line);
    if (first == '"') {
        Text();
    } else if (first == '{' || first == '[') {
        _at++;
        for (int i = 0;; i++) {
            char next = Next();
            if (next == ',') {
                _at++;
                next = Next();
            }
            if (next == '}' || next == ']' || next == 0) break;
            std::string name = "[" + std::to_string(i) + "]";
            if (first == '{') {
                std::string key = Text();
                name = (place.empty() ? "" : ".") + (key.empty() ? "''" : key);
                if (_lines.contains(place + name)) _repeated.push_back({place + name, _line});
                Next();
                _at++;  // the colon
            }
            Value(place + name);
        }
        _at++;
    } else {
        _at = std::min(_json.find_first_of(",]} \t\r\n/", _at), _json.size());
    }
}

}  // namespace base
