/*
 * Writes names and values as a query string and reads them back. Escaping on the way out and
 * unescaping after the split on the way in let a value hold "&", "=" or "%" without being mistaken
 * for a separator. QueryOfLink cuts the query out of an address and hands it to FromQueryString.
 */
#include "core/formats/QueryString.h"

#include "base/Log.h"

#include <charconv>

namespace Zelk {

namespace {

std::string Escape(std::string_view text) {
    std::string escaped;
    for (char letter : text) {
        bool isPlain = (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
                       (letter >= 'A' && letter <= 'Z') ||
                       std::string_view("-._~").find(letter) != std::string_view::npos;
        if (isPlain) {
            escaped += letter;
        } else {
            // The cast keeps bytes above 127 from becoming negative numbers: the two bytes of "é"
            // in UTF-8 give "%C3%A9".
            escaped += fmt::format("%{:02X}", static_cast<unsigned char>(letter));
        }
    }
    return escaped;
}

}  // namespace

std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); i++) {
        unsigned char byte = 0;
        const char* digits = text.data() + i + 1;
        // Both digits must be there and be hexadecimal; otherwise the percent sign stays as it is,
        // as in "100%" or "%4G".
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            plain += char(byte);
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

std::string ToQueryString(const QueryArguments& arguments) {
    std::string query;
    for (auto& [name, value] : arguments) {
        if (!query.empty()) query += '&';
        query += Escape(name) + "=" + Escape(value);
    }
    return query;
}

QueryArguments FromQueryString(std::string_view query) {
    constexpr int mostArguments = 100;  // a stranger's could be millions
    QueryArguments arguments;
    if (query.starts_with('?')) query.remove_prefix(1);
    // Empty pairs, as in "a=1&&b=2", count towards the limit too.
    for (int i = 0; i < mostArguments && !query.empty(); i++) {
        std::string_view pair = query.substr(0, query.find('&'));
        // The "&" goes with its pair; the last pair has none, hence the minimum.
        query.remove_prefix(std::min(pair.size() + 1, query.size()));
        if (pair.empty()) continue;
        // Only the first "=" divides: "a=b=c" gives "a" the value "b=c", and a lone "a" gets an
        // empty one.
        size_t equals = std::min(pair.find('='), pair.size());
        std::string name = Unescape(pair.substr(0, equals));
        std::string value = Unescape(pair.substr(std::min(equals + 1, pair.size())));
        if (!arguments.emplace(name, std::move(value)).second)
            base::LogError("Argument {} exists multiple times in the url", name.substr(0, 100));
    }
    return arguments;
}

QueryArguments QueryOfLink(std::string_view link) {
    // The fragment goes first, so that a "?" inside it does not begin a query.
    link = link.substr(0, link.find('#'));
    const size_t start = link.find('?');
    return start == std::string_view::npos ? QueryArguments() : FromQueryString(link.substr(start));
}

}  // namespace Zelk
