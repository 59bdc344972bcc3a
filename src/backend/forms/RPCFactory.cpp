/*
 * Builds RPCRequest values from typed arguments: the protocol's name for the call, and a JSON
 * object with its parameters. The functions share no state and post nothing; the caller passes the
 * result to RPCService, which puts the name and the keys into the form as they are spelled here.
 * That name is also how RPCService tells waiting requests apart and finds the answer, so two
 * requests of one name cannot share a post.
 */
#include "backend/forms/RPCFactory.h"

#include <nlohmann/json.hpp>

namespace Zelk::RPCFactory {

// Leaves Override at its default, false. The braces callers pass become a JSON object because each
// inner pair starts with a string: {{"amount", 5}} arrives as {"amount": 5}.
static RPCRequest Request(const char* name, base::Json parameters) {
    return {name, std::make_shared<base::Json>(std::move(parameters))};
}

RPCRequest SendFeedback(const std::string& email, const std::string& feedback, const std::string& udid,
                        const std::string& os, const std::string& deviceModel) {
    return Request(
        "user.sendFeedback",
        {{"email", email}, {"feedback", feedback}, {"udid", udid}, {"os", os}, {"deviceModel", deviceModel}});
}

RPCRequest GetStrangers(int amount) { return Request("user.getStrangers", {{"amount", amount}}); }

RPCRequest UpdateProfile(const base::Json& serializedProfile) {
    RPCRequest request = Request("user.updateProfile", {{"profile", serializedProfile}});
    // While an earlier profile still waits in the last batch, this one takes its place, and
    // whoever awaits the earlier one gets a response with Success false.
    request.Override = true;
    return request;
}

// Sends an empty object as its parameters, whereas the calls below that give a name alone leave
// Params null.
RPCRequest LoadCurrentSessionUserProfile() { return Request("user.loadCurrentSessionProfile", base::Json::object()); }

RPCRequest Config(const base::Json& clientConfigs) {
    return Request("config", {{"client_configs", clientConfigs}, {"only_requested", true}});
}

RPCRequest VerifyPurchase(const std::string& receipt, const base::Json& items) {
    return Request("verifyPurchase", {{"receipt", receipt}, {"items", items}});
}

RPCRequest SaveNotificationToken(const std::string& token, const std::string& fcmToken) {
    return Request("saveNotificationToken", {{"token", token}, {"fcm_token", fcmToken}});
}

// The name on the wire differs from the function's, and it is the wire name that the answer is
// looked up by.
RPCRequest ValidateAdWatched(const std::string& film) { return Request("checkVideoWatched", {{"film", film}}); }

RPCRequest SaveScore(int trophies, int rank) {
    return Request("leaderboard.saveScore", {{"trophies", trophies}, {"rank", rank}});
}

RPCRequest GetScores(int maxResults) { return Request("leaderboard.getScores", {{"max_results", maxResults}}); }

// Only Name is set. Params stays null, and RPCService writes it as a JSON null.
RPCRequest GetUserRankScores() { return {"leaderboard.getUserRankScores"}; }

RPCRequest GetUserCountryScores() { return {"leaderboard.getUserCountryScores"}; }

RPCRequest GetUserFriendsScores() { return {"leaderboard.getUserFriendsScores"}; }

RPCRequest GetUserScore() { return {"leaderboard.getUserScore"}; }

RPCRequest GetFriends() { return {"social.getFriends"}; }

RPCRequest UpdateFacebookFriends(const Texts& friendList) {
    return Request("social.updateFacebookFriends", {{"friend_list", friendList}});
}

RPCRequest AddFriends(const Texts& friendIds) { return Request("social.addFriends", {{"friend_ids", friendIds}}); }

RPCRequest DeleteFriends(const Texts& friendIds) {
    return Request("social.deleteFriends", {{"friend_ids", friendIds}});
}

RPCRequest GetRecentlyActiveFriends(int amount) {
    return Request("social.getRecentlyActiveFriends", {{"amount", amount}});
}

RPCRequest AddFriendRequest(const std::string& friendUid) {
    return Request("social.addFriendRequest", {{"friend_id", friendUid}});
}

RPCRequest RejectFriendRequest(const std::string& friendUid) {
    return Request("social.rejectFriendRequest", {{"friend_id", friendUid}});
}

RPCRequest SendEvents(const std::string& eventType, const base::Json& events, int timeToLive,
                      const std::string& mailbox) {
    // The time to live goes out in seconds, so two days are 2 * SecondsInDay = 172800.
    return Request("social.sendEvents",
                   {{"event_type", eventType}, {"data", events}, {"time_to_live", timeToLive}, {"mailbox", mailbox}});
}

RPCRequest RemoveEvents(const Texts& messageUids) {
    return Request("social.removeEvents", {{"message_uids", messageUids}});
}

RPCRequest GetInbox(const std::string& eventType, bool andDelete) {
    return Request("social.getInbox", {{"event_type", eventType}, {"delete", andDelete}});
}

RPCRequest StoreLikeState(const Texts& newLikes, const Texts& newDislikes) {
    // Override stays false on purpose of the data: each call carries just the new likes and
    // dislikes, so replacing a waiting one would lose its share.
    return Request("poi.storeLikeState", {{"new_likes", newLikes}, {"new_dislikes", newDislikes}});
}

RPCRequest GetAllLikeInfo(const Texts& contentUids) {
    return Request("poi.getAllLikeInfo", {{"content_uids", contentUids}});
}

}  // namespace Zelk::RPCFactory
