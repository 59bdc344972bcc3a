/*
 * Decodes UTF-8 to 16-bit units and feeds them in turn to two running hashes, which are joined at
 * the end; a zero letter ends the text early.
 */
#include "core/text/StringHash.h"

namespace Zelk {

int32_t StringHash(std::string_view text) {
    uint32_t hashes[2] = {5381, 5381};
    size_t unit = 0;
    auto add = [&](uint32_t code) {
        uint32_t& hash = hashes[unit++ % 2];
        // Unsigned, so overflow wraps. "a" takes the first hash to (5381 * 33) ^ 97 = 177604.
        hash = (hash * 33) ^ code;
    };
    // It counts 16-bit units.
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i++]);
        uint32_t letter = first;
        const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
        if (more > 0) letter = first & (0x3F >> more);
        for (int k = 0; k < more && i < text.size(); k++) letter = (letter << 6) | (uint32_t(text[i++]) & 0x3F);
        if (letter == 0) break;
        if (letter >= 0x10000) {
            // A surrogate pair: U+1F600 adds 0xD83D and then 0xDE00.
            add(0xD800 + ((letter - 0x10000) >> 10));
            add(0xDC00 + ((letter - 0x10000) & 0x3FF));
        } else {
            add(letter);
        }
    }
    return int32_t(hashes[0] + hashes[1] * 1566083941u);
}

}  // namespace Zelk
