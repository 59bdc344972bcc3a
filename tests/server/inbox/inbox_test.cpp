/*
 * Sends events between players and reads the inboxes back, to pin down how much one inbox holds
 * and how many events one sender may have under way. The helpers go through Post, which names the
 * sender on the call and runs the handler registered for a request directly, without HTTP.
 */
#include "server/rpc/RpcHandlers.h"
#include "support/server/ServingTeams.h"

#include <nlohmann/json.hpp>

namespace Zelk::server {
namespace {

class InboxTest : public ServingTeams {
protected:
    base::Json Post(const BCAuthData& player, const char* request, const base::Json& parameters) {
        base::Json reply;
        Do([&](Call& call) {
            call.SetSender(player.profileId);
            reply = base::Registry<FormHandler>::Find(request)->answer(call, parameters);
        });
        return reply;
    }
    void Send(const BCAuthData& sender, const std::vector<std::string>& recipients, const std::string& type) {
        base::Json events = base::Json::object();
        for (const std::string& recipient : recipients) events[recipient] = {{"title", sender.playerName.Or("")}};
        Post(sender, "social.sendEvents", {{"event_type", type}, {"data", events}, {"time_to_live", 86400}});
    }
    base::Json InboxOf(const BCAuthData& player) { return Post(player, "social.getInbox", {{"event_type", "INBOX"}}); }
};

TEST_F(InboxTest, StrangersFillItToABoundAndPushOutNoFriend) {
    const BCAuthData mate = Member("Mate");
    Send(mate, {anna.profileId}, "GiftReceived");
    EXPECT_THROW(Send(mate, {anna.profileId}, "Invented"), base::BadData);
    // Dropping simply the oldest event would lose the mate's gift, which came before all 120
    // invites. It stays in front instead and leaves room for 99 of them.
    for (int stranger = 0; stranger < 120; stranger++)
        Send(Player("stranger" + std::to_string(stranger)), {anna.profileId}, "Invite");
    const base::Json inbox = InboxOf(anna);
    EXPECT_EQ(inbox.size(), 100u);
    EXPECT_EQ(inbox.front()["from_uid"], mate.profileId);
    EXPECT_EQ(inbox.back()["from_name"], "stranger119");
}

TEST_F(InboxTest, ASenderHasSoManyOnTheirWay) {
    std::vector<std::string> crowd;
    for (int i = 0; i < 501; i++) crowd.push_back(Player("p" + std::to_string(i)).profileId);
    // A batch over the limit is refused as a whole. Exactly 500 fit, and one more then pushes out
    // the sender's oldest.
    EXPECT_THROW(Send(anna, crowd, "Invite"), base::BadData);
    crowd.pop_back();
    Send(anna, crowd, "Invite");
    Send(anna, {crowd[7]}, "GiftRequest");
    EXPECT_EQ(InboxOf(Player("p0")).size(), 0u) << "the oldest has made room";
    EXPECT_EQ(InboxOf(Player("p7")).size(), 2u);
}

}  // namespace
}  // namespace Zelk::server
