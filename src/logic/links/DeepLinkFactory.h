#pragma once

#include "base/Enum.h"
#include "core/formats/QueryString.h"

#include <optional>

namespace Zelk {

ENUM(DeepLinkType, None, Promo, Invite, BuddyGift, GenericGift, PoiShare, ArtSelfieShareInstall, Modal);

struct DeepLinkData {
    std::string Url;  // as it came
    DeepLinkType Type = DeepLinkType::None;
    QueryArguments Params = {};
    // From a notification or message of the game itself, and so nothing that somebody has typed.
    bool IsOwn = false;

    // These are saved until they are carried out, and the backend decides what they are worth.
    bool IsGift() const { return Type == DeepLinkType::BuddyGift || Type == DeepLinkType::GenericGift; }
    std::string Param(std::string_view name) const;  // empty if there is none
    std::string ToString() const;
};

// Writes and reads links: "vantormossgate://gift?uid=welcome", or any web address whose "link_type" or "feature" names
// the type. What is no address, is too long or is no clean text has the type None.
class DeepLinkFactory {
public:
    static constexpr const char* IMMEDIATE_SHOW_MODE_PARAMETER = "immediate";
    static constexpr const char* SCREEN_PARAMETER = "screen";

    // The parameters must be escaped already.
    static std::string GenerateUrl(const std::string& action, const std::string& actionParams);
    static DeepLinkData GenerateFromAction(const std::string& action, const std::string& actionParams);
    static std::optional<DeepLinkData> GenerateFromUrl(const std::string& url);  // nothing only for an empty text
    static bool IsValidUrl(const std::string& url);
    static DeepLinkType GetTypeFromPath(std::string path);
};

}  // namespace Zelk
