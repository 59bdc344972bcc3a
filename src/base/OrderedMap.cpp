/*
 * Hashes text with a key that is drawn from the system once per process, so hashes differ from run
 * to run but hold still within one.
 */
#include "base/OrderedMap.h"

#include <unistd.h>

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>

namespace base {

namespace {

using Secret = std::array<uint64_t, 2>;

Secret DrawSecret() {
    Secret secret{};
    if (getentropy(secret.data(), sizeof secret) != 0) throw Unavailable("the system gives no random numbers");
    return secret;
}

}  // namespace

// SipHash-1-3.
size_t SecretHash(std::string_view text) {
    // Drawn on the first call and then kept: the tables store these hashes, so another secret
    // would make their entries impossible to find.
    static const Secret secret = DrawSecret();
    uint64_t a = secret[0] ^ 0x736f6d6570736575, b = secret[1] ^ 0x646f72616e646f6d;
    uint64_t c = secret[0] ^ 0x6c7967656e657261, d = secret[1] ^ 0x7465646279746573;
    const auto mix = [&] {
        a += b, c += d;
        b = std::rotl(b, 13) ^ a, d = std::rotl(d, 16) ^ c;
        a = std::rotl(a, 32) + d, c += b;
        b = std::rotl(b, 17) ^ c, d = std::rotl(d, 21) ^ a;
        c = std::rotl(c, 32);
    };
    const auto take = [&](uint64_t word) {
        d ^= word;
        mix();
        a ^= word;
    };
    size_t at = 0;
    for (uint64_t word; text.size() - at >= sizeof word; at += sizeof word) {
        std::memcpy(&word, text.data() + at, sizeof word);
        take(word);
    }
    // The length modulo 256 fills the top byte, and the 0 to 7 bytes left over fill the low ones:
    // 11 bytes give one full word above and 3 here.
    uint64_t last = uint64_t(text.size()) << 56;
    if (at < text.size()) std::memcpy(&last, text.data() + at, text.size() - at);
    take(last);
    c ^= 0xff;
    for (int i = 0; i < 3; i++) mix();
    return size_t(a ^ b ^ c ^ d);
}

}  // namespace base
