/*
 * Turns a string with inline tags into a flat list of characters, each with an index into a table
 * of distinct looks. One parser walks the text once. A recognised tag changes the current look or
 * adds a character of its own, and anything else is decoded as UTF-8 and stored under the look in
 * force. Opened tags are kept on a list with the look before them, from which their closing tags
 * take back what they changed. Malformed tags are not errors but stay in the text as ordinary
 * characters.
 */
#include "engine/text/TextMarkup.h"

#include <algorithm>
#include <charconv>

namespace engine {

namespace {

// The next character of a UTF-8 text; what is not UTF-8 becomes U+FFFD, byte by byte.
char32_t NextCharacter(std::string_view& text) {
    // The text must not be empty, as the first byte is read unchecked. The cast keeps bytes from
    // 0x80 up from turning negative where char is signed.
    const auto byte = [&](std::size_t i) { return std::uint8_t(text[i]); };
    const std::uint8_t first = byte(0);
    std::size_t length = first < 0x80 ? 1 : first >= 0xf0 ? 4 : first >= 0xe0 ? 3 : first >= 0xc2 ? 2 : 0;
    // The shift leaves just the payload bits of the lead byte: 0x1f for two bytes, 0x0f for three,
    // 0x07 for four. So E2 82 AC starts as 2, becomes 0x82 and ends as 0x20AC.
    char32_t character = length == 1 ? first : length ? first & (0x7f >> length) : 0xfffd;
    if (length > text.size() || first > 0xf4) length = 0;
    for (std::size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xc0) != 0x80) {
            length = 0;
            break;
        }
        character = character << 6 | (byte(i) & 0x3f);
    }
    // The least value that needs each length; anything below is an overlong form, such as E0 80
    // 80. Such a sequence, or an encoded surrogate, is consumed whole and gives a single U+FFFD.
    constexpr char32_t smallest[5] = {0, 0, 0x80, 0x800, 0x10000};
    const bool wrong = length == 0 || character < smallest[length] || character > 0x10ffff ||
                       (character >= 0xd800 && character < 0xe000);
    // At least one byte goes even on failure, or the loop in Run would never end.
    text.remove_prefix(std::max<std::size_t>(length, 1));
    return wrong ? 0xfffd : character;
}

std::string_view Unquoted(std::string_view text) {
    // The length check keeps a lone quote from counting as both its own opening and closing one.
    if (text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front()) {
        return text.substr(1, text.size() - 2);
    }
    return text;
}

// The value after `name=` within a tag.
std::string_view Argument(std::string_view tag, std::string_view name) {
    for (std::size_t at = tag.find(name); at != std::string_view::npos; at = tag.find(name, at + 1)) {
        const std::size_t value = at + name.size();
        // A hit counts only as a whole word: at the start or after a space, and directly before
        // the equals sign. Otherwise the search goes on one character further.
        if ((at > 0 && tag[at - 1] != ' ') || value >= tag.size() || tag[value] != '=') continue;
        std::string_view rest = tag.substr(value + 1);
        const bool quoted = rest.starts_with('"') || rest.starts_with('\'');
        const std::size_t end = quoted ? rest.find(rest[0], 1) : rest.find(' ');
        // An unquoted value may run to the end of the tag, but a quote that is never closed yields
        // nothing.
        if (end == std::string_view::npos) return quoted ? std::string_view() : rest;
        return quoted ? rest.substr(1, end - 1) : rest.substr(0, end);
    }
    return {};
}

std::optional<float> Number(std::string_view text) {
    float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be a number, so "12px" and an empty value fail. from_chars also reads
    // "inf" and "nan", which would spoil later sizes.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return std::nullopt;
    return value;
}

class Parser {
public:
    Parser(TextMarkup& result, const TextStyle& style) : _result(result) {
        TextAttributes start;
        start.bold = style.bold;
        start.italic = style.italic;
        // Puts the block's own look at index 0, so that _current is valid before the first
        // character.
        Use(start);
    }

    void Run(std::string_view text, bool tags) {
        while (!text.empty()) {
            if (tags && text[0] == '<') {
                const std::size_t end = text.find('>');
                // On a refusal only the "<" is taken as text and parsing resumes right behind it.
                // In "1 < 2 <b>" the first try sees " 2 <b" and fails, yet the real tag is still
                // found later.
                if (end != std::string_view::npos && Tag(text.substr(1, end - 1))) {
                    text.remove_prefix(end + 1);
                    continue;
                }
            }
            const char32_t character = NextCharacter(text);
            if (character != '\r') Add(character);
        }
    }

private:
    void Add(char32_t character) {
        _result.characters.push_back(character);
        _result.attributeOf.push_back(_current);
    }

    void Use(const TextAttributes& attributes) {
        auto& all = _result.attributes;
        // Equal looks share one entry, so returning to an earlier look also returns to its index.
        // Entries are only ever appended, which keeps the indices already stored valid.
        const auto found = std::find(all.begin(), all.end(), attributes);
        _current = int(found - all.begin());
        if (found == all.end()) all.push_back(attributes);
    }

    // Changes one attribute until its closing tag.
    template <class T>
    bool Open(std::string_view name, T TextAttributes::* field, T value) {
        // A copy, since Use may grow the vector and would leave a reference dangling.
        TextAttributes next = _result.attributes[std::size_t(_current)];
        _open.push_back({std::string(name), next});
        next.*field = std::move(value);
        Use(next);
        return true;
    }

    // False when what stands between < and > is no tag, and so is shown.
    bool Tag(std::string_view tag) {
        if (_literal) {
            if (tag != "/noparse") return false;
            _literal = false;
            return true;
        }
        if (tag.starts_with('/')) return Close(tag.substr(1));
        if (tag.starts_with('#')) {
            const auto color = Color::Parse(tag);
            return color && Open("color", &TextAttributes::color, color);
        }
        const std::size_t nameEnd = tag.find_first_of("= ");
        const std::string_view name = tag.substr(0, nameEnd);
        // In <sprite name=coin> a space ends the name, so the value stays empty and Picture looks
        // for the argument instead.
        const std::string_view value = nameEnd == std::string_view::npos || tag[nameEnd] != '='
                                           ? std::string_view()
                                           : Unquoted(tag.substr(nameEnd + 1));
        if (name == "b") return Open(name, &TextAttributes::bold, true);
        if (name == "i") return Open(name, &TextAttributes::italic, true);
        if (name == "u") return Open(name, &TextAttributes::underline, true);
        if (name == "s") return Open(name, &TextAttributes::strike, true);
        if (name == "nobr") return Open(name, &TextAttributes::together, true);
        if (name == "br") return Add('\n'), true;
        if (name == "noparse") return _literal = true;
        if (name == "sprite") return Picture(tag, value);
        if (name == "size") return Size(value);
        if (name == "color") {
            const auto color = Color::Parse(value);
            return color && Open(name, &TextAttributes::color, color);
        }
        if (name == "alpha") {
            // Set behind six colour digits, the value can be read by the colour parser, of which
            // only the alpha is kept.
            const auto color = Color::Parse("#000000" + std::string(value.starts_with('#') ? value.substr(1) : value));
            return color && Open(name, &TextAttributes::alpha, color->a);
        }
        if (name == "align") return Align(value);
        if (name == "link") {
            // Each link tag gets its own entry, even for a repeated target, so the last index
            // belongs to this one.
            _result.links.emplace_back(value);
            return Open(name, &TextAttributes::link, int(_result.links.size()) - 1);
        }
        return false;
    }

    bool Close(std::string_view name) {
        // Searches from the innermost tag outwards, so nested tags of one name close in the right
        // order.
        const auto found = std::find_if(_open.rbegin(), _open.rend(), [&](const Opened& o) { return o.name == name; });
        if (found == _open.rend()) {
            // A closing tag too many is a slip in a translation: nobody should see it.
            constexpr std::string_view known[] = {"b",    "i",     "u",     "s",     "nobr",
                                                  "size", "color", "alpha", "align", "link"};
            return std::find(std::begin(known), std::end(known), name) != std::end(known);
        }
        // Only this tag's own attribute goes back, so that <b><i></b></i> works too.
        TextAttributes now = _result.attributes[std::size_t(_current)];
        const TextAttributes& before = found->before;
        if (name == "b") now.bold = before.bold;
        if (name == "i") now.italic = before.italic;
        if (name == "u") now.underline = before.underline;
        if (name == "s") now.strike = before.strike;
        if (name == "nobr") now.together = before.together;
        if (name == "color") now.color = before.color;
        if (name == "alpha") now.alpha = before.alpha;
        if (name == "align") now.align = before.align;
        if (name == "link") now.link = before.link;
        if (name == "size") {
            now.points = before.points;
            now.share = before.share;
            now.more = before.more;
        }
        // base() points one past the element a reverse iterator means, hence the step. `before`
        // refers into this element, so it must be read first.
        _open.erase(std::next(found).base());
        Use(now);
        return true;
    }

    bool Size(std::string_view value) {
        // A minus sign stays on for the number to carry, while a plus must go because from_chars
        // does not accept it.
        const bool relative = value.starts_with('+') || value.starts_with('-');
        const bool percent = value.ends_with('%');
        if (value.starts_with('+')) value.remove_prefix(1);
        if (percent) value.remove_suffix(1);
        const auto number = Number(value);
        if (!number) return false;
        TextAttributes next = _result.attributes[std::size_t(_current)];
        _open.push_back({"size", next});
        // Relative sizes add up: 20, then +4, then +2 gives 26. An absolute size or a percentage
        // starts afresh, and zero points makes the share count, so 50% in a block of 30 gives 15.
        if (relative) {
            next.more += *number;
        } else {
            next.points = percent ? 0 : *number;
            next.share = percent ? *number / 100 : 1;
            next.more = 0;
        }
        Use(next);
        return true;
    }

    bool Align(std::string_view value) {
        constexpr std::pair<std::string_view, TextAlign> names[] = {{"left", TextAlign::Left},
                                                                    {"center", TextAlign::Centre},
                                                                    {"centre", TextAlign::Centre},
                                                                    {"right", TextAlign::Right},
                                                                    {"justified", TextAlign::Justified}};
        for (const auto& [name, align] : names) {
            // Wrapped in an optional so that the value has the very type of the field, as the
            // template deduces T from both.
            if (value == name) return Open("align", &TextAttributes::align, std::optional(align));
        }
        return false;
    }

    // <sprite name=coin>, <sprite=coin> or <sprite="sheet" name="coin">.
    bool Picture(std::string_view tag, std::string_view value) {
        const std::string_view named = Argument(tag, "name");
        const std::string_view name = named.empty() ? value : named;
        if (name.empty()) return false;
        auto sprite = TextBlock::FindSprite ? TextBlock::FindSprite(name) : nullptr;
        // An unknown picture vanishes without a trace, whereas a tag without any name is shown as
        // text.
        if (!sprite) return true;
        // Must come before Add, while the count of characters is still the index the mark will
        // get.
        _result.pictures.emplace_back(int(_result.characters.size()), std::move(sprite));
        Add(TextMarkup::PictureMark);
        return true;
    }

    struct Opened {
        std::string name;
        TextAttributes before;
    };

    TextMarkup& _result;
    int _current = 0;
    bool _literal = false;
    // In order of opening; what is still open at the end of the text simply lasts until there.
    std::vector<Opened> _open;
};

}  // namespace

TextMarkup TextMarkup::Parse(std::string_view text, const TextStyle& style) {
    TextMarkup result;
    Parser(result, style).Run(text, style.tags);
    return result;
}

}  // namespace engine
