/*
 * Encrypts texts with AES-128 in CBC mode, under a key derived once in the constructor from
 * password and salt. A blob is the random vector followed by the encrypted data; Encrypt joins
 * them and Decrypt takes them apart, both by way of Run. The derivation and the layout must stay
 * as they are for stored blobs to remain readable.
 */
#include "services/liveops/client/SimpleEncrypt.h"

#include "base/Error.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <memory>

namespace Zelk {

namespace {

constexpr size_t cipherBlockSize = 16, shortestSalt = 8;
// Part of the key derivation: another count gives other keys, and stored files no longer decrypt.
constexpr int keyIterations = 1000;
constexpr char saltFiller = '#';  // another one makes the stored files unreadable

unsigned char* BytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* BytesOf(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

}  // namespace

SimpleEncrypt::SimpleEncrypt(std::string_view password, std::string salt) {
    // Each letter beyond ASCII becomes one question mark.
    std::erase_if(salt, [](unsigned char byte) { return (byte & 0xC0) == 0x80; });
    // "Zoë" loses its last byte in the step above, and the one left of "ë" becomes "?": the salt
    // is "Zo?", filled up below to "Zo?#####".
    std::ranges::replace_if(salt, [](unsigned char byte) { return byte >= 0x80; }, '?');
    if (salt.size() < shortestSalt) salt.resize(shortestSalt, saltFiller);
    if (!PKCS5_PBKDF2_HMAC_SHA1(password.data(), int(password.size()), BytesOf(salt), int(salt.size()), keyIterations,
                                int(_key.size()), _key.data())) {
        throw base::Unavailable("no key can be derived");
    }
}

std::string SimpleEncrypt::Encrypt(std::string_view plainData) const {
    std::string vector(cipherBlockSize, '\0');
    // A new vector for each call makes equal texts give different blobs. It need not be secret,
    // and Decrypt needs it, so it is stored in front.
    if (RAND_bytes(BytesOf(vector), int(vector.size())) != 1) throw base::Unavailable("there are no random numbers");
    return vector + Run(true, vector, plainData).value();
}

std::optional<std::string> SimpleEncrypt::Decrypt(std::string_view encryptedBlob) const {
    // Too short to hold even the vector.
    if (encryptedBlob.size() < cipherBlockSize) return std::nullopt;
    return Run(false, encryptedBlob.substr(0, cipherBlockSize), encryptedBlob.substr(cipherBlockSize));
}

std::optional<std::string> SimpleEncrypt::Run(bool encrypts, std::string_view vector, std::string_view input) const {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes: 5 bytes become 16, and 16 become 32. One spare block is
    // therefore enough in both directions.
    std::string output(input.size() + cipherBlockSize, '\0');
    int length = 0, lastLength = 0;
    // With a wrong key the padding check in the last call usually fails, and the result is empty.
    // LiveOpsCache::Get treats a text that is no JSON the same way.
    const bool isDone =
        cipher && EVP_CipherInit_ex(cipher.get(), EVP_aes_128_cbc(), nullptr, _key.data(), BytesOf(vector), encrypts) &&
        EVP_CipherUpdate(cipher.get(), BytesOf(output), &length, BytesOf(input), int(input.size())) &&
        EVP_CipherFinal_ex(cipher.get(), BytesOf(output) + length, &lastLength);
    if (!isDone) return std::nullopt;
    // Cuts off the part of the buffer that was not filled.
    output.resize(size_t(length + lastLength));
    return output;
}

}  // namespace Zelk
