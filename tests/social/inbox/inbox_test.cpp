/*
 * Follows player events from sending to the items of the inbox. The player sends to his own
 * profile, so one game plays both sides, and the server's answer is turned into items by
 * PlayerComEventsManager and kept by InboxManager. One test talks to the server directly to
 * compare its kinds with the game's, and another feeds a hand-made answer to Process.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/forms/RPCFactory.h"
#include "backend/forms/RPCService.h"
#include "services/inbox/InboxManager.h"
#include "services/messengers/Messengers.h"
#include "social/inbox/PlayerComEventsManager.h"
#include "social/teams/TeamFixture.h"

#include <nlohmann/json.hpp>

namespace Zelk {
namespace {

using PlayersInbox = TeamFixture;

TEST_F(PlayersInbox, WhatIsSentComesWithTheNextLookAndOnlyOnce) {
    StartFrom(19);
    const auto events = Service<PlayerComEventsManager>();
    const std::vector<PlayerComEvent> sent{{.Kind = PlayerComEventType::GiftReceived, .GiftType = GiftType::Life},
                                           {.Kind = PlayerComEventType::BuddyGiftReceived, .IapPackUid = "pack"}};
    ASSERT_TRUE(Finish(events->SendEvents(sent, true, {Service<BrainCloudManager>()->ProfileId()})));
    Wait(1);
    // Nothing asks for the inbox here: coming back after six seconds away is what makes the game
    // look.
    Play("blur; wait 6; focus; wait 2");
    ASSERT_EQ(Service<InboxManager>()->GetInbox().size(), 2u);
    // A second look must leave the same two items, in the order in which they were sent.
    Finish(events->GetAllMessages());
    EXPECT_THAT(Service<InboxManager>()->GetInbox(),
                testing::ElementsAre(testing::Field(&InboxItem::UserAction, UserActionType::AcceptLife),
                                     testing::Field(&InboxItem::UserAction, UserActionType::AcceptBuddyGift)));
}

TEST_F(PlayersInbox, TheServerTakesEveryKind) {
    StartFrom(19);
    const base::Json toMyself{{Service<BrainCloudManager>()->ProfileId(), base::Json::object()}};
    // The kinds are read from the enumeration itself, so a newly added one is tested without a
    // change here. A kind that the server dropped would make the count below too small.
    const auto& kinds = base::TypeOf<PlayerComEventType>().enumeration().Items();
    for (const auto& kind : kinds)
        Finish(Service<RPCService>()->Send(RPCFactory::SendEvents(std::string(kind.name), toMyself, 60, "INBOX")));
    const RPCResponse inbox = Finish(Service<RPCService>()->Send(RPCFactory::GetInbox("INBOX", true)));
    EXPECT_EQ(inbox.Result->size(), kinds.size());
}

TEST_F(PlayersInbox, WhatCannotBeReadIsPassedOverAlone) {
    StartFrom(19);
    // The last element is the one that can be read. The others fail through their type, missing or
    // broken data, a number in the wrong place or a time that is none.
    base::Json inbox =
        base::ParseJson(R"([{"type": "Nonsense"}, {"type": "MatchInvitation"}, {"type": "GiftRequest", "data": "{"},
        {"type": "Invite", "data": "{\"recruited\": 3}"}, {"type": "Invite", "created_at": "soon"},
        {"type": "LifeReceived", "created_at": "90", "data": "{\"gift_type\": \"Gift\", \"gift_pack_id\": \"a\"}"}])");
    for (base::Json& element : inbox) element["from_uid"] = "anna";
    // Put in after the loop, because a number cannot take the key that the loop sets.
    inbox.insert(inbox.begin(), 7);
    // These errors are announced before Process runs, since reading the bad elements reports them.
    for (const char* error : {"Event type Nonsense not found", "Handler not found", "Not all required fields"})
        support::ExpectError(error);
    Service<PlayerComEventsManager>()->Process(inbox);
    const auto& items = Service<InboxManager>()->GetInbox();
    ASSERT_EQ(items.size(), 1u);
    EXPECT_EQ(items[0].UserAction, UserActionType::AcceptGift);
    // The time arrives as text and is kept as a number.
    EXPECT_EQ(items[0].EventData.CreationTimestamp, 90);
}

TEST(Messengers, WithoutAPhoneTwoAreOfferedAndOnlyWarn) {
    EXPECT_TRUE(IMessenger::Of(MessengerKind::SMS).isAvailable() &&
                IMessenger::Of(MessengerKind::Whatsapp).isAvailable());
    EXPECT_FALSE(IMessenger::Of(MessengerKind::WeChat).isAvailable() ||
                 IMessenger::Of(MessengerKind::Instagram).isAvailable());
    // Nothing is checked after this call: it has to return without a phone to send from.
    IMessenger::Of(MessengerKind::SMS).sendMessage("Hello");
}

}  // namespace
}  // namespace Zelk
