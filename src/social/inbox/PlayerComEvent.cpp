/*
 * Turns a player event into JSON for the server, and an inbox element back into an event. The part
 * that depends on the kind travels as JSON text inside the field "data". PayloadOf writes it and
 * ReadPayload reads it, so the two must agree on the keys of each kind. DeserializeEvent fills the
 * common fields first, because ReadPayload switches on the Kind already set.
 */
#include "social/inbox/PlayerComEvent.h"

#include "base/JsonOrNull.h"
#include "core/log/BDebug.h"
#include "hud/social/UserPublicProfile.h"

#include <nlohmann/json.hpp>

#include <cmath>

namespace Zelk {

namespace {

// A missing key and a value that is no string both give an empty text, so optional fields need no
// check.
base::Text EventTextAt(const base::Json& object, const char* key) {
    const auto value = object.find(key);
    return value != object.end() && value->is_string() ? base::Text(value->get<std::string>()) : base::Text();
}

// Unlike in EventTextAt, a missing key throws, and PlayerComEventsManager::Process then passes
// over the whole event.
std::string DemandInPayload(const base::Json& payload, const char* key) {
    if (!payload.contains(key)) throw base::BadData(fmt::format("its payload lacks {}", key));
    return ProfileUtils::GetConvertToString(payload, key);
}

// Matches the name or the enum's number written as text, so renumbering GiftType changes what an
// incoming number means.
GiftType GiftTypeNamed(const std::string& nameOrNumber) {
    for (const GiftType type : base::ValuesOf<GiftType>()) {
        if (nameOrNumber == base::NameOf(type) || nameOrNumber == std::to_string(int(type))) return type;
    }
    throw base::BadData("its gift is of no known type");
}

void ReadPayload(const base::Json& payload, PlayerComEvent& event) {
    switch (event.Kind) {
    case PlayerComEventType::Invite:
    case PlayerComEventType::FriendshipAccepted:
        // Optional: without it Recruited stays false, but a value of another type is refused.
        if (!payload.contains("recruited")) return;
        if (!payload["recruited"].is_boolean()) throw base::BadData("\"recruited\" is no truth value");
        event.Recruited = payload["recruited"].get<bool>();
        return;
    case PlayerComEventType::BuddyGiftReceived:
        event.IapPackUid = DemandInPayload(payload, "iap_uid");
        return;
    case PlayerComEventType::MatchInvitation:
        return;
    // LifeReceived, GiftReceived and GiftRequest, which must name both the gift and its pack.
    default:
        event.GiftType = GiftTypeNamed(DemandInPayload(payload, "gift_type"));
        event.GiftPackId = DemandInPayload(payload, "gift_pack_id");
    }
}

base::Json PayloadOf(const PlayerComEvent& event) {
    switch (event.Kind) {
    case PlayerComEventType::Invite:
    case PlayerComEventType::FriendshipAccepted:
        return {{"recruited", event.Recruited}};
    case PlayerComEventType::BuddyGiftReceived:
        return {{"iap_uid", event.IapPackUid}};
    case PlayerComEventType::MatchInvitation:
        return nullptr;
    default:
        return {{"gift_type", base::ToText(event.GiftType)}, {"gift_pack_id", event.GiftPackId}};
    }
}

}  // namespace

// Only the two received kinds are sorted anew: a LifeReceived that carries a FreeSpin becomes
// GiftReceived, and a GiftReceived that carries a Life becomes LifeReceived. A GiftRequest for a
// life stays a request.
PlayerComEventType PlayerComEvent::EventType() const {
    if (Kind != PlayerComEventType::LifeReceived && Kind != PlayerComEventType::GiftReceived) return Kind;
    return GiftType == Zelk::GiftType::Life ? PlayerComEventType::LifeReceived : PlayerComEventType::GiftReceived;
}

base::Json PlayerComEvent::Serialize() const {
    const base::Json payload = PayloadOf(*this);
    // The type is not in here; SendEvents passes it to the request separately.
    base::Json sent{
        {"data", payload.is_null() ? "" : payload.dump()}, {"title", Title.View()}, {"message", Message.View()}};
    if (Kind == PlayerComEventType::BuddyGiftReceived) sent["from_uid"] = base::Json(FromPlayerId.View()).dump();
    return sent;
}

std::optional<PlayerComEvent> PlayerComEvent::DeserializeEvent(const base::Json& element) {
    if (!element.is_object()) throw base::BadData("it is no object");
    const base::Text typeName = EventTextAt(element, "type");
    const auto kind = base::Parse<PlayerComEventType>(typeName.View());
    if (!kind) {
        BDebug::LogError(LogCat::Social, "Event type {} not found", typeName.View());
        return std::nullopt;
    }
    const auto isThere = [&](const char* key) { return element.contains(key); };
    if (!std::ranges::all_of(std::array{"from_uid", "created_at", "from_avatar", "from_name"}, isThere)) {
        // Only logged: reading goes on, and a missing sender field becomes an empty text.
        base::LogError("[PlayerComEventBase] Not all required fields are received");
    }
    // llrint rounds the time to the nearest whole number, so 1700.6 becomes 1701.
    PlayerComEvent event{.Kind = *kind,
                         .CreationTimestamp = std::llrint(ProfileUtils::GetConvertToDouble(element, "created_at")),
                         .FromPlayerId = EventTextAt(element, "from_uid"),
                         .FromAvatar = EventTextAt(element, "from_avatar"),
                         .FromName = EventTextAt(element, "from_name"),
                         .FromCountry = EventTextAt(element, "from_country"),
                         .Title = EventTextAt(element, "title"),
                         .Message = EventTextAt(element, "message")};
    ReadPayload(base::ParseJsonOrNull(EventTextAt(element, "data").View()), event);
    return event;
}

}  // namespace Zelk
