#pragma once

#include "base/Json.h"
#include "base/Text.h"

namespace Zelk {

ENUM(PlayerComEventType, Invite, FriendshipAccepted, MatchInvitation, LifeReceived, GiftReceived, GiftRequest,
     BuddyGiftReceived);
ENUM(GiftType, Life, FreeSpin, Gift);

// A small message from one player to another, through the game server's inbox.
struct PlayerComEvent {
    PlayerComEventType Kind = PlayerComEventType::Invite;
    bool Recruited = false;  // of the two kinds of friendship
    Zelk::GiftType GiftType = Zelk::GiftType::Life;
    std::string GiftPackId = {};
    std::string IapPackUid = {};  // of a buddy gift
    int64_t CreationTimestamp = 0;
    base::Text FromPlayerId = {}, FromAvatar = {}, FromName = {}, FromCountry = {}, Title = {}, Message = {};

    // As Kind, but whether a received gift is a life follows from its GiftType.
    PlayerComEventType EventType() const;
    base::Json Serialize() const;
    // Nothing for a type that is unknown, which is logged. Throws BadData for what cannot be read.
    static std::optional<PlayerComEvent> DeserializeEvent(const base::Json& element);
};

}  // namespace Zelk
