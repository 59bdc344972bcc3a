#pragma once

#include "base/Text.h"
#include "core/formats/QueryString.h"
#include "services/sharing/DeviceSharing.h"

namespace Zelk {

// The backend's list of shared links, without which a friend could not use one.
class IDeeplinkRegistry {
public:
    virtual ~IDeeplinkRegistry() = default;
    virtual base::Async<> RegisterDeeplink(std::string shortLink, std::string longLink) = 0;  // throws on failure
    // Of a link that another device has shared. Empty if it is unknown, or the backend out of reach.
    virtual base::Async<std::string> LongLinkOf(std::string shortLink) = 0;
};

struct BuddyGiftLink {
    std::string sentTime, giftIapUid;
    std::string title, message;         // for the share sheet
    std::string name, avatar, country;  // of the sender
};

// Makes the links that players send each other, and hands those that arrive to the queue of links.
class FirebaseManager : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;

    // Absent if it could not be made.
    base::Async<base::Text> GetInviteLink(std::string sentTime);
    // Whether the player has shared it. Absent, and never offered to him, if the backend does not know the link: it
    // would lead nowhere. A gift has one link, however often it is tried.
    base::Async<std::optional<bool>> ShareBuddyGiftLink(BuddyGiftLink gift);
    base::Async<std::optional<bool>> SharePOILink(std::string contentUid, std::string title, std::string message,
                                                  std::string imageUrl);

    // What a link names its sender by: the user id itself would open the account to whoever gets the link.
    static std::string PublicId(const std::string& userId);

private:
    base::Async<> ReceiveLinks();
    void OnLinkOpened(const std::string& address);
    base::Async<> AskBackendFor(std::string shortLink);
    void Deliver(const std::string& link);
    DynamicLink MakeLink(const std::string& kind, const QueryArguments& arguments, DynamicLink preview = {}) const;
    base::Async<base::Text> Shorten(DynamicLink link);
    base::Async<std::optional<bool>> Share(DynamicLink link, std::string title, std::string message);
    std::string SenderId() const;

    base::Ref<IContext> _context;
    base::Ref<DeviceSharing> _sharing;
    base::Async<> _start;
    std::vector<std::string> _receivedDeepLinks;
};

}  // namespace Zelk
