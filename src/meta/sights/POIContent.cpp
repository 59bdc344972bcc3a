/*
 * Turns a row of the posts table into a post that is ready to show. Create first settles the kind,
 * then copies the addresses and looks up the texts, with fallbacks for what the row leaves empty.
 * ShareUrl later picks the address by that kind.
 */
#include "meta/sights/POIContent.h"

#include "base/Log.h"
#include "config/tables/Map.h"

namespace Zelk {

namespace {

// Text of nothing but spaces, tabs and line ends becomes empty, so that later tests for empty
// suffice. Other text is returned unchanged, outer spaces included.
std::string UnlessBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == text.npos ? "" : text; }

// The letter case must match, unlike in ParsePOIEntityType: "video" is no kind.
std::optional<POIContentKind> KindOfCategory(const std::string& category) {
    for (auto kind : {POIContentKind::Text, POIContentKind::Image, POIContentKind::Video, POIContentKind::ArtSelfie}) {
        if (category == base::ToText(kind)) return kind;
    }
    return std::nullopt;
}

}  // namespace

std::optional<POIContent> POIContent::Create(const POIContentConfig& row, const POIEntityConfig& entity,
                                             ILocalizationManager& localization) {
    const auto kind = KindOfCategory(row.Category);
    if (!kind) {
        base::LogError("Content category is {} for content with uid {}", row.Category, row.Uid);
        return std::nullopt;
    }
    // A ratio of zero or less becomes 1, a square, and a post without a title takes the name of
    // its sight. SubTitle and Description stay empty until the steps below fill them.
    POIContent content{.Kind = *kind,
                       .Uid = row.Uid,
                       .PoiEntityUid = row.PoiEntityUid,
                       .AspectRatio = row.AspectRatio > 0 ? row.AspectRatio : 1,
                       .Title = localization.getLocalizedText(row.TitleText.empty() ? entity.Name : row.TitleText),
                       .PreviewText = UnlessBlank(row.PreviewText),
                       .ImageUrl = row.ImageUrl,
                       .VideoUrl = row.VideoUrl,
                       .SocialUrl = UnlessBlank(row.SocialUrl),
                       .AuthorAvatarUrl = UnlessBlank(row.AuthorAvatarUrl)};
    if (!row.TextUrl.empty()) content.Description = localization.getLocalizedText(row.TextUrl);
    // Only a video's preview text is an id to look up; for other kinds the row's text is shown as
    // it stands. Blank ones are already empty here, so they aren't looked up.
    if (*kind == POIContentKind::Video && !content.PreviewText.empty()) {
        content.PreviewText = localization.getLocalizedText(content.PreviewText, true);
    }
    // The author is named either by the id of a whole line, or by a name.
    if (const std::string& author = row.SocialUrlName; !author.empty()) {
        content.SubTitle = localization.ContainsLocalizableText(author)
                               ? localization.getLocalizedText(author)
                               : localization.getLocalizedTextWithArgs("SOCIAL_AUTHOR_VIDEO_TEXT", {author});
    }
    return content;
}

std::string POIContent::ShareUrl() const {
    if (Kind == POIContentKind::Image) return ImageUrl;
    // Text and ArtSelfie posts have no address to share and give an empty string.
    return Kind == POIContentKind::Video ? VideoUrl : "";
}

}  // namespace Zelk
