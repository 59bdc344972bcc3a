/*
 * Computes the SHA-1 signatures and checksums of the form protocol from texts and the keys in
 * GameSettings. WatchedVideoReport writes a signed report, and ViewerOfReport parses one and
 * computes the signature again for the uid in it. Both use VideoSignature, so a change there
 * reaches writer and reader alike.
 */
#include "protocol/forms/FormPost.h"

#include "core/formats/QueryString.h"
#include "protocol/GameSettings.h"

#include <fmt/format.h>
#include <openssl/sha.h>

namespace Zelk {

static std::string Sha1InHex(const std::string& text) {
    unsigned char digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest);
    // Two digits for each byte, so that 10 becomes "0a" and the 20 bytes give 40 digits.
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

// Over the key, the id as the report writes it, and the amount.
static std::string VideoSignature(const GameSettings& settings, const std::string& userId) {
    // The query string is built just for its escaping, and the leading "uid=" is cut off again.
    const std::string escapedId = ToQueryString({{"uid", userId}}).substr(std::string_view("uid=").size());
    // The 1 is the amount that WatchedVideoReport writes, so the two must change together.
    return Sha1InHex(settings.videoRewardKey + escapedId + "1");
}

std::string FormPost::Checksum(const GameSettings& settings, std::string_view data) {
    return Sha1InHex(settings.PreSalt + std::string(data) + settings.PostSalt);
}

std::string FormPost::WatchedVideoReport(const GameSettings& settings, const std::string& userId) {
    return ToQueryString({{"uid", userId},
                          {"currency_name", "Reward"},
                          {"currency_id", "reward"},
                          {"amount", "1"},
                          {"sid", VideoSignature(settings, userId)}});
}

std::optional<std::string> FormPost::ViewerOfReport(const GameSettings& settings, std::string_view report) {
    QueryArguments arguments = FromQueryString(report);
    const std::string userId = arguments["uid"];
    return arguments["sid"] == VideoSignature(settings, userId) ? std::optional(userId) : std::nullopt;
}

}  // namespace Zelk
