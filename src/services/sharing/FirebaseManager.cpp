/*
 * Builds, shares and receives the links between players. On the way out, MakeLink puts a kind and
 * its arguments into a long link, Shorten gets the short form, and Share registers the pair with
 * the backend before it opens the sheet. On the way in, a short link is resolved from this
 * device's record or else through the backend, and Deliver hands the long form to the queue and to
 * analytics. The list of received links makes a repeated one count once, unless it opens a modal.
 */
#include "services/sharing/FirebaseManager.h"

#include "base/Hash.h"
#include "config/IConfig.h"
#include "config/tables/Device.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/events/PurchaseEvents.h"
#include "core/context/Services.h"
#include "core/device/MultiDevice.h"
#include "core/text/ILocalizationManager.h"
#include "engine/app/Application.h"
#include "protocol/backend/NamedUser.h"
#include "services/platform/FirebaseInitializer.h"
#include "services/platform/PlatformSettings.h"
#include "services/sharing/IDeepLinkNotifier.h"

namespace Zelk {

SERVICE(FirebaseManager);

namespace {

// A link that opens a modal may be used again and again.
bool IsModalLink(std::string link) {
    // Lower case lets "Feature=Modal" match too. The cast is needed because tolower is undefined
    // for a negative char.
    for (char& letter : link) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return link.find("feature=modal") != std::string::npos || link.find("/modal?") != std::string::npos;
}

}  // namespace

void FirebaseManager::InitializeByContext(IContext& context) {
    _context = &context;
    _sharing = context.Resolve<DeviceSharing>();
    // The task is kept so that ReleaseByContext can stop it while it still waits for Firebase.
    _start = ReceiveLinks();
}

void FirebaseManager::ReleaseByContext(IContext&) {
    _start.Stop();
    engine::Application::LinkOpened.RemoveAll(this);
}

base::Async<> FirebaseManager::ReceiveLinks() {
    const bool isUsable = co_await _context->Resolve<FirebaseInitializer>()->Usable();
    if (!isUsable) co_return;
    engine::Application::LinkOpened.Add(this, &FirebaseManager::OnLinkOpened);
    // Taken, so that a restart does not open it again.
    if (DeviceSharing::IsShortLink(engine::Application::LaunchLink)) {
        OnLinkOpened(std::exchange(engine::Application::LaunchLink, ""));
    }
}

void FirebaseManager::OnLinkOpened(const std::string& address) {
    // A link made on this device needs no backend. An address that is neither in the record nor of
    // the short form is ignored.
    if (const DynamicLink* found = _sharing->Resolve(address)) {
        Deliver(found->longLink);
    } else if (DeviceSharing::IsShortLink(address)) {
        AskBackendFor(address);
    }
}

// The link is taken by value, since the caller's string may be gone when the coroutine resumes.
base::Async<> FirebaseManager::AskBackendFor(std::string shortLink) {
    co_await base::NextFrame();  // at the start, the registry is made after this service
    const auto registry = _context ? _context->Find<IDeeplinkRegistry>() : nullptr;
    if (!registry) co_return;
    const std::string link = co_await registry->LongLinkOf(shortLink);
    // The context is tested anew, because the wait for the backend may outlast it.
    if (_context && !link.empty()) Deliver(link);
}

void FirebaseManager::Deliver(const std::string& link) {
    // A link is recorded at its first arrival, before its feature is looked at. At a later one
    // only a modal link goes on, and it is not recorded twice.
    if (std::ranges::count(_receivedDeepLinks, link) == 0) {
        _receivedDeepLinks.push_back(link);
    } else if (!IsModalLink(link)) {
        return;
    }
    const QueryArguments query = QueryOfLink(link);
    const std::string* feature = query.Find("feature");
    if (!feature) return;
    if (const auto queue = _context->Find<IDeepLinkNotifier>()) queue->NotifyUrl(link);
    Analytics::LogEvent(DeepLinkReceivedEvent(*feature, link));
}

// Without the part that is made of the password: whoever has the link could try passwords at home.
std::string FirebaseManager::PublicId(const std::string& userId) {
    const std::string name(NameInUserId(userId));
    // An id in which no name is found is hashed whole. The word in front sets this hash apart from
    // others, such as that of a gift.
    return base::Hash("link " + (name.empty() ? userId : name));
}

std::string FirebaseManager::SenderId() const { return PublicId(_context->Resolve<MultiDevice>()->GetUserId()); }

DynamicLink FirebaseManager::MakeLink(const std::string& kind, const QueryArguments& arguments,
                                      DynamicLink link) const {
    const auto settings = PlatformSettings::Read();
    const auto texts = _context->Resolve<ILocalizationManager>();
    // What the caller has filled in stays, and defaults only close the gaps. The picture has two
    // of them: the config first, then the platform settings.
    if (link.title.empty()) link.title = texts->getLocalizedText("FIREBASE_LINKING_SHARE_TEXT_TITLE");
    if (link.description.empty()) link.description = texts->getLocalizedText("FIREBASE_LINKING_SHARE_TEXT_DESCRIPTION");
    if (link.imageUrl.empty())
        link.imageUrl = _context->Resolve<IConfig>()->GetDefault<MiscConfig>()->SocialMetaImageUrl;
    if (link.imageUrl.empty()) link.imageUrl = settings.DefaultImageUrl;

    QueryArguments query{{"feature", kind}};
    // The arguments come after the kind, so one called "feature" would replace it.
    for (const auto& [key, value] : arguments) query[key] = value;
    link.longLink = settings.linkBaseUrl;
    // The query has to stand before a fragment. For the kind "invite" without arguments,
    // "base#top" becomes "base?feature=invite#top". Without a '#', find returns npos, which min
    // turns into the end of the text.
    link.longLink.insert(std::min(link.longLink.find('#'), link.longLink.size()), "?" + ToQueryString(query));
    link.campaign = kind;
    return link;
}

base::Async<base::Text> FirebaseManager::Shorten(DynamicLink link) {
    try {
        // Awaited inside the try: if the task were merely passed on, its exceptions would surface
        // in the caller and not in these handlers.
        co_return co_await _sharing->Shorten(std::move(link));
    } catch (const base::Cancelled&) {
        base::LogError("GetShortLinkAsync was canceled.");
    } catch (const base::Unavailable& error) {
        base::LogError("GetShortLinkAsync encountered an error: {}", error.what());
    }
    co_return base::Text();
}

base::Async<base::Text> FirebaseManager::GetInviteLink(std::string sentTime) {
    return Shorten(MakeLink("invite", {{"from_uid", SenderId()}, {"sent_time", sentTime}}));
}

base::Async<std::optional<bool>> FirebaseManager::ShareBuddyGiftLink(BuddyGiftLink gift) {
    const std::string secret = _context->Resolve<MultiDevice>()->GetDeviceId();  // so nobody guesses the uid
    // Gift, time and device fix the uid, so another try for the same gift repeats it and does not
    // make a second one.
    const QueryArguments arguments{{"uid", base::Hash("gift " + secret + " " + gift.giftIapUid + " " + gift.sentTime)},
                                   {"from_uid", SenderId()},
                                   {"from_avatar", gift.avatar},
                                   {"from_country", gift.country},
                                   {"from_name", gift.name},
                                   {"iap_uid", gift.giftIapUid},
                                   {"sent_time", gift.sentTime}};
    return Share(MakeLink("buddygift", arguments), gift.title, gift.message);
}

base::Async<std::optional<bool>> FirebaseManager::SharePOILink(std::string contentUid, std::string title,
                                                               std::string message, std::string imageUrl) {
    const DynamicLink preview{.content = contentUid, .title = title, .description = message, .imageUrl = imageUrl};
    return Share(MakeLink("poishare", {{"poi_uid", contentUid}, {"from_uid", SenderId()}}, preview), title, message);
}

base::Async<std::optional<bool>> FirebaseManager::Share(DynamicLink link, std::string title, std::string message) {
    // Shorten gets a copy, because the long link is still needed for the registration.
    const base::Text shortLink = co_await Shorten(link);
    if (!shortLink) co_return std::nullopt;
    try {
        co_await _context->Resolve<IDeeplinkRegistry>()->RegisterDeeplink(*shortLink, link.longLink);
    } catch (const std::exception& error) {
        base::LogWarning("the link to share is not registered: {}", error.what());
        co_return std::nullopt;
    }
    // The caller's words win; where they are empty, the sheet shows those of the link's preview.
    const SharedContent content{title.empty() ? link.title : title, message.empty() ? link.description : message,
                                *shortLink};
    // Unknown counts as false, just like NotShared. Absent is kept for failures before the sheet
    // was opened.
    co_return co_await _sharing->Share(content) == ShareResult::Shared;
}

}  // namespace Zelk
