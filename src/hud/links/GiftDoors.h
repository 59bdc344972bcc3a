#pragma once

#include "base/Async.h"
#include "base/Registry.h"
#include "player/wallet/Rewards.h"

// What the gifts of links and operators ask of the features beside them.
namespace Zelk {

// A product that a friend has sent, as the backend knows it. The name is what that player has typed.
struct BuddyGift {
    std::string iapUid, senderName, senderAvatar;
};

// Filled by the store.
class IBuddyGiftCards {
public:
    virtual ~IBuddyGiftCards() = default;
    // Opens the card in its turn. Accepting grants the product with that mark. True if the player has accepted or
    // declined, or there is no such product; false if the card was swept away unanswered.
    virtual base::Async<bool> Receive(BuddyGift gift, RewardMark mark) = 0;
};

// Points that a gift may hold beside currencies, by their key in the reward:
//
//     REGISTER(GiftScore, "weekly_tournament", {IsWeekRunning, AddTrophies});
struct GiftScore {
    bool (*canTake)(IContext& context);  // otherwise they are taken out of the gift
    void (*add)(IContext& context, int amount);
};

// All keys that mean such points. One that nobody has registered is never taken.
inline constexpr std::string_view GiftScoreKeys[] = {"game_event_score",           "collection_game_event_score",
                                                     "side_map_event_score",       "mayor_event_score",
                                                     "end_of_content_event_score", "weekly_tournament"};

}  // namespace Zelk
