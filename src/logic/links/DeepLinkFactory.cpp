/*
 * Builds deep links and reads them back into a type and parameters. Reading first checks the whole
 * address, then splits its query, then looks for a word that names a type. A refused address still
 * gives a result that holds the url, with type None and no parameters, so callers have to look at
 * the type and not only at whether there is a link.
 */
#include "logic/links/DeepLinkFactory.h"

#include "base/Utf8.h"

#include <fmt/core.h>

#include <algorithm>
#include <cctype>

namespace Zelk {

namespace {

constexpr size_t longestUrl = 2048;

// What a link holds goes into the save, the log and requests.
bool IsCleanText(const std::string& text) {
    // The text must survive decoding and encoding unchanged, so bytes that do not come back the
    // same are refused. Control characters below the space are refused too, except the line break.
    const std::u32string letters = base::FromUtf8(text);
    const auto isOdd = [](char32_t letter) {
        return (letter < ' ' && letter != '\n') || (letter >= 0xd800 && letter < 0xe000) || letter > 0x10ffff;
    };
    return base::ToUtf8(letters) == text && std::ranges::none_of(letters, isOdd);
}

// Nothing for a text that does not begin with a scheme.
std::optional<std::string> HostOf(std::string_view url) {
    const size_t end = url.find("://");
    const auto fitsScheme = [](unsigned char sign) {
        return std::isalnum(sign) || sign == '+' || sign == '-' || sign == '.';
    };
    // The cast to unsigned char in fitsScheme is needed because isalnum is undefined for negative
    // values.
    if (end == 0 || end == url.npos || !std::ranges::all_of(url.substr(0, end), fitsScheme)) return std::nullopt;
    url.remove_prefix(end + 3);
    return std::string(url.substr(0, url.find_first_of("/?#")));
}

}  // namespace

std::string DeepLinkData::Param(std::string_view name) const {
    const std::string* value = Params.Find(name);
    return value ? *value : std::string();
}

std::string DeepLinkData::ToString() const { return fmt::format("{}, {}", base::ToText(Type), Url); }

std::string DeepLinkFactory::GenerateUrl(const std::string& action, const std::string& actionParams) {
    return "vantormossgate://" + action + "?" + actionParams;
}

DeepLinkData DeepLinkFactory::GenerateFromAction(const std::string& action, const std::string& actionParams) {
    // May be dereferenced because the generated url is never empty, the one case that yields
    // nothing.
    return *GenerateFromUrl(GenerateUrl(action, actionParams));
}

std::optional<DeepLinkData> DeepLinkFactory::GenerateFromUrl(const std::string& url) {
    if (url.empty()) return std::nullopt;
    const auto host = HostOf(url);
    if (!host || url.size() > longestUrl || !IsCleanText(url)) return DeepLinkData{url};

    DeepLinkData link{.Url = url, .Params = QueryOfLink(url)};
    for (const auto& [name, value] : link.Params) {
        // One bad name or value discards all the parameters, not just its own pair.
        if (!IsCleanText(name) || !IsCleanText(value)) return DeepLinkData{url};
    }
    // The first word that names a type wins: host "promo" with link_type "gift" gives Promo.
    for (const std::string& word : {*host, link.Param("link_type"), link.Param("feature")}) {
        if (link.Type == DeepLinkType::None) link.Type = GetTypeFromPath(word);
    }
    return link;
}

bool DeepLinkFactory::IsValidUrl(const std::string& url) {
    const auto link = GenerateFromUrl(url);
    return link && link->Type != DeepLinkType::None;
}

DeepLinkType DeepLinkFactory::GetTypeFromPath(std::string path) {
    static const base::OrderedMap<std::string, DeepLinkType> types = {
        {"promo", DeepLinkType::Promo},         {"invite", DeepLinkType::Invite},
        {"buddygift", DeepLinkType::BuddyGift}, {"gift", DeepLinkType::GenericGift},
        {"poishare", DeepLinkType::PoiShare},   {"artselfieshareinstall", DeepLinkType::ArtSelfieShareInstall},
        {"modal", DeepLinkType::Modal}};
    // The whole word must match once lowered: "Gift" is found, "gifts" gives None. The cast keeps
    // tolower from getting a negative value.
    for (char& sign : path) sign = char(std::tolower(uint8_t(sign)));
    const DeepLinkType* type = types.Find(path);
    return type ? *type : DeepLinkType::None;
}

}  // namespace Zelk
