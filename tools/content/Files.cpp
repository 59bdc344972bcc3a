#include "content/Files.h"

#include "base/Error.h"
#include "base/File.h"

#include <openssl/sha.h>

#include <algorithm>
#include <utility>

namespace content {

std::string ReadFile(const std::filesystem::path& file) {
    auto bytes = base::ReadFile(file);
    if (!bytes) throw base::Unavailable("cannot read " + file.string());
    return std::move(*bytes);
}

std::string Hash(std::string_view bytes) {
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
    std::string text;
    for (int i = 0; i < 16; ++i) {
        text += "0123456789abcdef"[digest[i] >> 4];
        text += "0123456789abcdef"[digest[i] & 15];
    }
    return text;
}

int LineAt(std::string_view text, size_t position) {
    return 1 + static_cast<int>(std::ranges::count(text.substr(0, position), '\n'));
}

}  // namespace content
