/*
 * Turns bytes into Base64 text and back through OpenSSL's block functions, which write into
 * strings that are sized beforehand and then cut to the true length.
 */
#include "core/formats/Base64.h"

#include <openssl/evp.h>

namespace Zelk {

std::string ToBase64(std::string_view bytes) {
    // Four characters for three bytes or a part of them, and one for the zero that EVP_EncodeBlock
    // appends: 4 bytes need 8 + 1.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    int size = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                               reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    text.resize(size_t(size));
    return text;
}

std::optional<std::string> FromBase64(std::string_view lines) {
    std::string text(lines);
    std::erase_if(text, [](char c) { return c == '\n' || c == '\r' || c == ' '; });
    std::string bytes(text.size() / 4 * 3, '\0');
    int size = text.size() % 4 ? -1
                               : EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                                 reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    if (size < 0) return std::nullopt;
    // Padding is decoded as zeros.
    while (text.ends_with('=')) {
        // "QQ==" decodes to three bytes, of which two are padding and go.
        text.pop_back();
        if (!bytes.empty()) bytes.pop_back();
    }
    return bytes;
}

}  // namespace Zelk
