/*
 * Shares a post through a phone's share sheet and then announces it with a POIShareClickEvent.
 * Setup keeps a copy of the post and wires the click to Share, a coroutine that waits for the
 * outcome. The button is locked when sharing begins and unlocked here only if it fails, so a post
 * that was shared cannot be shared again from it.
 */
#include "meta/sights/feed/ShareButton.h"

#include "core/analytics/events/EngagementEvents.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/messages/MessageDispatcher.h"
#include "meta/sights/POIGifts.h"
#include "player/IAccountManager.h"
#include "services/sharing/FirebaseManager.h"
#include "ui/connection/AskServer.h"

namespace Zelk {

DESCRIBE(ShareButton, BASE(ContextedUiBehaviour));

void ShareButton::Setup(const POIContent& content) {
    LazyInit();
    _poiContent = content;
    auto& clicked = GetComponent<engine::Button>()->Clicked;
    // Without this a second Setup would leave two handlers, and one tap would share twice.
    clicked.RemoveAll(this);
    clicked.Add(this, [this] { Share(); });
}

std::string ShareButton::Message() const {
    const auto texts = _services->Resolve<ILocalizationManager>();
    const auto account = _services->Resolve<IAccountManager>();
    // Without a login there is no profile name to put into the message.
    if (!account->IsAnyPlatformLoggedIn()) return texts->getLocalizedText("POI_SHARE_MESSAGE");
    return texts->getLocalizedTextWithArgs("POI_SHARE_MESSAGE_FB", {account->Profile().Name()});
}

base::Async<> ShareButton::Share() {
    engine::Button& button = *GetComponent<engine::Button>();
    // A desktop has no share sheet, and is taken at its word.
    const bool hasSheet = PlatformUtil::Facts().isPhone;
    const std::string message = Message();
    // Leaves before the button is locked, so it can still be tapped.
    if (hasSheet && message.empty()) co_return base::LogError("POI Share message is null or empty");
    // Locked before the first wait, so that a second tap cannot start another share meanwhile.
    button.interactable = false;
    if (hasSheet) {
        const std::string title = _services->Resolve<ILocalizationManager>()->getLocalizedText("POI_SHARE_TITLE");
        // The request carries its own copy of the post, so a Setup during the wait does not change
        // what is shared.
        const auto sharing = AskServer(
            *this, _services, [links = _services->Resolve<FirebaseManager>(), post = _poiContent, title, message] {
                return links->SharePOILink(post.Uid, title, message, post.ShareUrl());
            });
        const std::optional<bool> isShared = co_await sharing;
        // No answer counts as a failure, just as false does.
        if (!isShared.value_or(false)) {
            button.interactable = true;
            co_return base::LogError("ShareCallback was called as a failure!");
        }
        Analytics::LogEvent(SocialEngagementEvent("poi", "share"));
        LogInteraction("poi", "poi_share", _poiContent.PoiEntityUid);
    }
    // A phone gets here only after a successful share. A desktop comes straight here, without the
    // analytics above.
    _services->Resolve<MessageDispatcher>()->TriggerEvent(POIShareClickEvent{});
}

}  // namespace Zelk
