#include "protocol/forms/FormPost.h"

#include "protocol/GameSettings.h"

#include <fmt/format.h>
#include <openssl/sha.h>

namespace Zelk {

std::string FormPost::Checksum(const GameSettings& settings, std::string_view data) {
    const std::string salted = settings.PreSalt + std::string(data) + settings.PostSalt;
    unsigned char digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(salted.data()), salted.size(), digest);
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

}  // namespace Zelk
