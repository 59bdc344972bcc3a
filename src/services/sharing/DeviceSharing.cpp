/*
 * Imitates a share sheet and a link shortening service on the device itself. Share asks the player
 * through a sheet and puts the outcome on the clipboard. Shorten derives a short link from the
 * long one and keeps the pair in a saved record, where Resolve finds it again.
 */
#include "services/sharing/DeviceSharing.h"

#include "base/File.h"
#include "base/Hash.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "engine/app/Clipboard.h"
#include "services/platform/PlatformSettings.h"

namespace Zelk {

DESCRIBE(DynamicLink, FIELD(longLink), FIELD(campaign), FIELD(content), FIELD(title), FIELD(description),
         FIELD(imageUrl));
DESCRIBE(ShortLinks, FIELD(links));
SERVICE(DeviceSharing);

constexpr size_t mostShortLinks = 200;

void DeviceSharing::InitializeByContext(IContext& context) {
    _context = &context;
    _shortLinks.Load(context, "links");
}

base::Async<ShareResult> DeviceSharing::Share(SharedContent content) {
    Sheet sheet{.kind = StandIn::Share};
    sheet.texts = {{"Subject", content.title}, {"Message", content.text}, {"Link", content.url}};
    if (!content.png.empty()) sheet.textIds = {{"Link", "SHEET_SHARE_PICTURE"}};
    const Answer answer = co_await _context->Resolve<StandIns>()->Ask(sheet);
    if (answer.outcome == Outcome::Decline) co_return ShareResult::NotShared;
    // An answer other than Accept or Decline leaves it open whether anything was shared. Up to
    // here nothing has been written or copied.
    if (answer.outcome != Outcome::Accept) co_return ShareResult::Unknown;
    try {
        // The path replaces the link, so of a shared picture only the path reaches the clipboard.
        if (!content.png.empty()) content.url = SavePicture(content.png);
    } catch (const base::Unavailable& error) {
        base::LogError("the shared picture is not saved: {}", error.what());
        co_return ShareResult::NotShared;
    }
    engine::Clipboard::SetText(content.url.empty() ? content.text : content.url);
    co_return ShareResult::Shared;
}

std::string DeviceSharing::SavePicture(const std::string& png) const {
    const auto folder = _context->Resolve<GameFacts>()->writableFolder / "shared";
    // The name comes from the content, so sharing the same picture again writes the same file.
    const auto file = folder / (base::Hash(png).substr(0, 8) + ".png");
    base::WriteFile(file, png);
    return file.string();
}

bool DeviceSharing::IsShortLink(std::string_view address) {
    // The slash keeps longer names out: with the prefix "abc", "abc/1" is a short link and
    // "abcd/1" is not.
    return address.starts_with(PlatformSettings::Read().DomainUriPrefix + "/");
}

base::Async<std::string> DeviceSharing::Shorten(DynamicLink link) {
    co_await base::NextFrame();
    if (StandIns::OutcomeOf(StandIn::ShortLink) == Outcome::Decline) throw base::Cancelled();
    if (!StandIns::SucceedsOnline(StandIn::ShortLink)) throw base::Unavailable("the link service cannot be reached");

    auto& links = _shortLinks->links;
    // The key is copied first, as it belongs to the entry that is being erased.
    if (links.size() >= mostShortLinks) links.erase(std::string(links.begin()->first));
    // Hashed before the move below takes the link's content. The same long link gives the same
    // short link, and so replaces its own entry.
    std::string shortLink = PlatformSettings::Read().DomainUriPrefix + "/" + base::Hash(link.longLink).substr(0, 10);
    links[shortLink] = std::move(link);
    if (!_shortLinks.Save()) throw base::Unavailable("the link could not be kept");
    co_return shortLink;
}

}  // namespace Zelk
