/*
 * Turns messages from other players into inbox items, each with the action it offers, and
 * announces them on the dispatcher. ActionFor picks the action, which AddInboxItem uses to find
 * repeats and to fill both the item and the event.
 */
#include "services/inbox/InboxManager.h"

#include "core/context/Services.h"

namespace Zelk {

SERVICE(InboxManager);

static UserActionType ActionFor(InboxMessage::Kind kind) {
    using Kind = InboxMessage::Kind;
    switch (kind) {
    case Kind::LifeReceived:
        return UserActionType::AcceptLife;
    case Kind::GiftReceived:
        return UserActionType::AcceptGift;
    case Kind::GiftRequested:
        return UserActionType::SendGift;
    case Kind::FriendshipRequested:
        return UserActionType::AcceptFriendShip;
    case Kind::FriendshipAccepted:
        return UserActionType::FriendRequestAccepted;
    case Kind::BuddyGiftReceived:
        return UserActionType::AcceptBuddyGift;
    case Kind::FreeSpinReceived:
        break;
    }
    return UserActionType::SendLife;
}

void InboxManager::AddInboxItem(const InboxMessage& message) {
    const UserActionType action = ActionFor(message.kind);
    // Compares sender and action, not text or time: a second life from the same player adds no
    // item, and the first message stays.
    const bool isRepeated = std::ranges::any_of(_inboxList, [&](const InboxItem& item) {
        return item.UserAction == action && item.EventData.FromPlayerId == message.FromPlayerId;
    });
    if (!isRepeated) _inboxList.push_back({message, action});
    // Comes after the push, so that a listener finds the item in GetInbox.
    if (!message.FromPlayerId.empty()) _dispatcher->TriggerEvent(NewInboxItemEvent{message.CreationTimestamp, action});
}

}  // namespace Zelk
