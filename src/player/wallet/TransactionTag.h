/*
 * Gives transactions fixed texts that name their source. They are plain C strings and not an enum,
 * since TransactionsDeltaPool groups what it holds by the text itself. The compiler therefore
 * cannot catch a wrong tag: another text is taken just as well and forms a group of its own.
 */
#pragma once

namespace Zelk {

// Where an amount came from. What has the same tag is shown together.
struct TransactionTag {
    // Each value repeats its constant's name. Compare a tag by its text, as std::string does; ==
    // between two of these pointers compares addresses.
    static constexpr const char* LevelReward = "LevelReward";
    static constexpr const char* IAP = "IAP";
    static constexpr const char* GoalObjective = "GoalObjective";
    static constexpr const char* GameEvent = "GameEvent";
    static constexpr const char* CollectionGameEventReward = "CollectionGameEventReward";
    static constexpr const char* WeeklyLeaderboard = "WeeklyLeaderboard";
    static constexpr const char* Quest = "Quest";
    static constexpr const char* OutOfMoves = "OutOfMoves";
    static constexpr const char* Debug = "Debug";
    static constexpr const char* Lives = "Lives";
    static constexpr const char* NoMoreLives = "NoMoreLives";
    static constexpr const char* GachaSpin = "GachaSpin";
    // Tags are matched whole, not by prefix: asking the pool for GachaSpin leaves out what came in
    // under this one.
    static constexpr const char* GachaSpin_OutOfMoves = "GachaSpin_OutOfMoves";
    static constexpr const char* Ad = "Ad";
    static constexpr const char* Passport = "Passport";
    static constexpr const char* BuddyCard = "BuddyCard";
    static constexpr const char* IAM = "IAM";
    static constexpr const char* Gift = "Gift";
    static constexpr const char* DailyTrivia = "DailyTrivia";
    static constexpr const char* POIGift = "POIGift";
    static constexpr const char* Basket = "Basket";
    static constexpr const char* Promotion = "Promotion";
    static constexpr const char* TipJar = "TipJar";
    static constexpr const char* Stolen = "Stolen";
    static constexpr const char* VIP = "VIP";
    static constexpr const char* VIP_Updated = "VIP_Updated";
    static constexpr const char* EndlessTreasure = "EndlessTreasure";
    static constexpr const char* WonderReward = "WonderReward";
    static constexpr const char* AdminGift = "AdminGift";
    static constexpr const char* Teams = "Teams";
    static constexpr const char* Collection = "Collection";
    static constexpr const char* SceneComplete = "SceneComplete";
};

}  // namespace Zelk
