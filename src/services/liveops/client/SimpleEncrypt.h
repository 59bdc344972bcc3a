#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

namespace Zelk {

// AES-128 in CBC mode, under a key from PBKDF2. A blob is 16 random bytes, followed by the ciphertext.
class SimpleEncrypt {
public:
    SimpleEncrypt(std::string_view password, std::string salt);

    std::string Encrypt(std::string_view plainData) const;
    // Nothing for a blob that is damaged, or was made under another key.
    std::optional<std::string> Decrypt(std::string_view encryptedBlob) const;

private:
    std::optional<std::string> Run(bool encrypts, std::string_view vector, std::string_view input) const;

    std::array<unsigned char, 16> _key{};
};

}  // namespace Zelk
