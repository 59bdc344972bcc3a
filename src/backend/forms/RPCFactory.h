#pragma once

#include "backend/forms/RPCService.h"

// Every request of the game server's older protocol. Nothing is sent here.
namespace Zelk::RPCFactory {

using Texts = std::vector<std::string>;

inline constexpr int SecondsInDay = 86400;

RPCRequest SendFeedback(const std::string& email, const std::string& feedback, const std::string& udid,
                        const std::string& os, const std::string& deviceModel);
RPCRequest GetStrangers(int amount);
RPCRequest UpdateProfile(const base::Json& serializedProfile);
RPCRequest LoadCurrentSessionUserProfile();

RPCRequest Config(const base::Json& clientConfigs);
RPCRequest VerifyPurchase(const std::string& receipt, const base::Json& items);
RPCRequest SaveNotificationToken(const std::string& token, const std::string& fcmToken);
// The result is {"watched": true} once for each film that the ad network has reported. Who asks again since the answer
// was lost names the same film, and gets the same answer.
RPCRequest ValidateAdWatched(const std::string& film);

RPCRequest SaveScore(int trophies, int rank);
RPCRequest GetScores(int maxResults);
RPCRequest GetUserRankScores();
RPCRequest GetUserCountryScores();
RPCRequest GetUserFriendsScores();
RPCRequest GetUserScore();

RPCRequest GetFriends();
RPCRequest UpdateFacebookFriends(const Texts& friendList);
RPCRequest AddFriends(const Texts& friendIds);
RPCRequest DeleteFriends(const Texts& friendIds);
RPCRequest GetRecentlyActiveFriends(int amount);
RPCRequest AddFriendRequest(const std::string& friendUid);
RPCRequest RejectFriendRequest(const std::string& friendUid);
// `events` has a map of texts for each recipient's profile id; they live so many seconds.
RPCRequest SendEvents(const std::string& eventType, const base::Json& events, int timeToLive,
                      const std::string& mailbox);
RPCRequest RemoveEvents(const Texts& messageUids);
RPCRequest GetInbox(const std::string& eventType, bool andDelete);

// Forget what was sent only when the status is Success.
RPCRequest StoreLikeState(const Texts& newLikes, const Texts& newDislikes);
RPCRequest GetAllLikeInfo(const Texts& contentUids);

// What the game server calls each social network.
inline constexpr std::pair<int, std::string_view> SocialProviderNames[]{
    {1, "gc"}, {2, "google"}, {3, "fb"}, {4, "line"}};

}  // namespace Zelk::RPCFactory
