#pragma once

#include "base/Enum.h"
#include "core/context/IContext.h"
#include "core/messages/MessageDispatcher.h"

namespace Zelk {

ENUM(UserActionType, SendLife = 0, AcceptLife = 1, GiftFreeSpin = 2, AcceptFriendShip = 3, RejectFriendship = 4,
     FriendRequestAccepted = 5, AcceptGift = 6, SendGift = 7, AcceptBuddyGift = 8);

// What another player has sent.
struct InboxMessage {
    CLASS_ENUM(Kind, LifeReceived, FreeSpinReceived, GiftReceived, GiftRequested, FriendshipRequested,
               FriendshipAccepted, BuddyGiftReceived);

    Kind kind = Kind::LifeReceived;
    int64_t CreationTimestamp = 0;
    std::string FromPlayerId, FromName, FromAvatar, FromCountry, Title, Message;
};

struct InboxItem {
    InboxMessage EventData;
    UserActionType UserAction = UserActionType::SendLife;  // what the player can do with it
};

// Raised on the MessageDispatcher for every message that has a sender, also for a repeated one.
struct NewInboxItemEvent {
    int64_t CreationTimestamp = 0;
    UserActionType UserAction = UserActionType::SendLife;
};

// Collects the messages of other players while the game runs: one for each sender and action.
class InboxManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _dispatcher = context.Resolve<MessageDispatcher>(); }

    void AddInboxItem(const InboxMessage& message);
    void RemoveInboxItem(size_t index) { _inboxList.erase(_inboxList.begin() + std::ptrdiff_t(index)); }
    const std::vector<InboxItem>& GetInbox() const { return _inboxList; }

private:
    base::Ref<MessageDispatcher> _dispatcher;
    std::vector<InboxItem> _inboxList;
};

}  // namespace Zelk
