/*
 * Takes the SHA-256 digest of the bytes and writes the first 16 of its 32 as hexadecimal.
 */
#include "base/Hash.h"

#include <fmt/format.h>
#include <openssl/sha.h>

namespace base {

std::string Hash(std::string_view bytes) {
    unsigned char digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
    return fmt::format("{:02x}", fmt::join(digest, digest + 16, ""));
}

}  // namespace base
