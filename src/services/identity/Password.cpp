/*
 * Derives a user id from a name and a password with scrypt, salted with the normalized name.
 */
#include "services/identity/Password.h"

#include "base/Error.h"
#include "base/Hash.h"
#include "base/Trimmed.h"
#include "core/text/PlainLetters.h"

#include <fmt/format.h>
#include <openssl/evp.h>

namespace Zelk {

// Nothing here may change: nobody would find his account again.
std::string UserIdOf(const std::string& name, const std::string& password) {
    std::u32string letters = base::FromUtf8(ToPlainLetters(name));
    std::erase_if(letters, base::IsBlank);
    const std::string salt = "mossgate account " + base::ToUtf8(letters);
    // scrypt needs about 128 * 8 * 32768 bytes here, which is 32 MiB, and fails if the limit is
    // below its need; 64 MiB leaves room.
    constexpr uint64_t cost = 1 << 15, blockSize = 8, rounds = 3, mostMemory = 64 << 20;
    unsigned char secret[32];
    const bool isMade =
        EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                       salt.size(), cost, blockSize, rounds, mostMemory, secret, sizeof secret) == 1;
    if (!isMade) throw base::Unavailable("there is not enough memory for a password");
    // The part before the dot depends on the name alone; the 32 bytes give 64 hex digits after it.
    return fmt::format("{}.{:02x}", base::Hash(salt), fmt::join(secret, ""));
}

}  // namespace Zelk
