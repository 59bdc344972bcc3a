/*
 * Gives tests of teams a server on which a team already exists, with helpers that act for its
 * members. The helpers go through the same requests as a game, apart from looking up a product, so
 * each needs the reply to a player's sign-in. What they return is mostly read back from the server
 * afterwards, not taken from the request.
 */
#pragma once

#include "config/tables/Store.h"
#include "protocol/backend/Chat.h"
#include "protocol/backend/Entities.h"
#include "protocol/backend/Pushes.h"
#include "protocol/backend/Receipts.h"
#include "protocol/store/PlayMoneyReceipt.h"
#include "server/tables/GameTables.h"
#include "support/server/Serving.h"

namespace Zelk::server {

// Anna has founded a team, in which no made-up player has arrived yet.
class ServingTeams : public Serving {
protected:
    BCAuthData Player(const std::string& name) {
        // The level 20 goes along with the sign-in only; no save is sent, unlike in SignInWith().
        return SignIn("user-of-" + name, 20, R"({"name":")" + name + R"("})");
    }
    BCAuthData Member(const std::string& name) {
        const BCAuthData member = Player(name);
        Ask(member, Backend::JoinGroup, team);
        return member;
    }
    static std::string ChannelOf(const std::string& teamId) { return CredentialsOf("").appId + ":gr:" + teamId; }
    std::string RoleOf(const BCAuthData& player) {
        const auto members = Ask(player, Backend::ReadGroup, team).groupMembers.value();
        // The player asks for themselves, and "none" means that the team does not list them.
        return members.contains(player.profileId) ? members.Find(player.profileId)->role : "none";
    }

    std::vector<BCMessageData> History(const BCAuthData& player) {
        return Ask(player, Backend::ChannelConnect, ChannelOf(team)).messages;
    }
    BCMessageData Post(const BCAuthData& player, const std::string& type, const std::string& text = "Hello") {
        Ask(player, Backend::PostChatMessage, ChannelOf(team), BCPostedContent{text, {type}});
        // The post is read back, so the message has the id the server gave it. This counts on the
        // newest message standing last.
        return History(player).back();
    }
    BCMessageData AsItIs(const BCMessageData& message, const BCAuthData& reader) {
        const auto history = History(reader);
        // Found by its id, so changes since then show. A message that the reader no longer gets
        // comes back as an empty one.
        const auto found = std::ranges::find(history, message.msgId, &BCMessageData::msgId);
        return found == history.end() ? BCMessageData() : *found;
    }
    static RawJson CopyOf(const BCMessageData& message) {
        return {R"({"Id":")" + message.msgId + R"(","Reactions":)" +
                JsonConvertExtensions::SerializeObject(message.content.rich.reactions) + "}"};
    }
    // Who has bought something shares it with the team.
    BCMessageData ShareAPurchase(const BCAuthData& buyer) {
        IAPStoreMarketItemConfig product;
        // The product is copied, so that it can be used after the work on the server is done.
        Do([&](Call& call) { product = *GameTables::Of(call).Get<IAPStoreMarketItemConfig>().begin()->second; });
        const std::string order = "order of " + buyer.profileId;
        // Order, product and token must fit together, so the token is made from the same two
        // values. The order depends on the buyer alone: a second purchase by the same buyer has
        // the same order.
        Ask(buyer, Backend::VerifyPurchase, "googlePlay",
            BCReceiptData{product.GoogleId, order, PlayMoneyToken(order, product.GoogleId)});
        const ChatProperties properties{{"product_id", TextProperty(product.Uid)}};
        Ask(buyer, Backend::PostChatMessage, ChannelOf(team), BCPostedContent{"", {"IAPShared", {}, properties}});
        return History(buyer).back();
    }
    size_t GiftsOf(const BCAuthData& player) { return Ask(player, Backend::GetEntities, BCEntityTypes::Gift).size(); }

    // Members are set up in the order they stand in, after the server of the base class. The
    // founder must come before the team, which is created with her session.
    BCAuthData anna = Player("Anna");
    std::string team = Ask(anna, Backend::CreateGroup, "Night Owls", true).groupId;
};

}  // namespace Zelk::server
