#pragma once

#include "config/tables/Records.h"

#include <optional>
#include <string>
#include <vector>

// What goes with the levels: scores, hints, stories, voices, rewards for watching an ad.
namespace Zelk::PBConfig {

struct ScoreMultipliers {
    DESCRIBED;
    float GoodScoreMult = 0;
    float BetterScoreMult = 0;
    float BestScoreMult = 0;
    float ComboMult = 0;  // how much of the multiplier of a combo counts
};

struct BaseScores {
    DESCRIBED;
    int NormalTileScore = 0;
    int CometBaseScore = 0;
    int BackgroundDamagedScore = 0;
    int BackgroundRemovedScore = 0;
};

struct TileStateHpScore {
    DESCRIBED;
    std::string State;
    int Score = 0;
    int Hp = 0;
};

struct TileStateScore {
    DESCRIBED;
    std::string State;
    int Score = 0;
};

struct AdGacha {
    DESCRIBED;
    std::string CurrencyUid;
    std::vector<int> Range;  // the first and last amount
    int Weight = 0;
};

}  // namespace Zelk::PBConfig

namespace Zelk {

struct GoalScoreConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::optional<PBConfig::ScoreMultipliers> ScoreMultipliers;
    std::optional<PBConfig::BaseScores> BaseScores;
    std::vector<PBConfig::TileStateHpScore> TileStateHpDecreaseScores;
    std::vector<PBConfig::TileStateScore> TileStateDestroyScores;
    base::OrderedMap<std::string, int> TileSpecDestroyScores;    // by TileSpeciality
    base::OrderedMap<std::string, int> TileSpecAdjacentDamage;   // by TileSpeciality
    base::OrderedMap<std::string, int> SpecialScores;            // by GoalActionType
    base::OrderedMap<std::string, int> DamageSourceBonusScores;  // by DamageSource; the largest that fits
};

struct HintSystemConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    float InitialHintTime = 0;                                // seconds before the first hint
    float HintTime = 0;                                       // seconds between the others, and 2.5 more
    base::OrderedMap<std::string, float> PowerUpHintTimes;    // by booster: seconds before it is hinted at
    base::OrderedMap<std::string, int> PowerUpHintMovesLeft;  // by booster: with so many moves left at most
};

struct LevelAssistWeightsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    base::OrderedMap<std::string, float> GoalAssistWeights;  // by GoalType; a level without a row weighs all alike
};

struct LeadLevelConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string DropItemSprite;
};

struct LevelBundleConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::vector<std::string> AssetBundles;
    std::vector<std::string> AssetBundles_Regex;  // found anywhere in the name
};

struct LevelAdsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string MinLevelToShow;
    int ShowEachNumberOfMatches = 0;                   // levels won between two surprises
    base::OrderedMap<std::string, int> BoostersGacha;  // one of them is drawn, with its number
    std::vector<PBConfig::AdGacha> CurrenciesGacha;
    std::string MinLevelToShowBoosterAd;
};

struct LevelNarrativeConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string LevelUid;
    std::string Case;  // at which moment: a NarrativeDialogsPlaces
    std::string Dialog;
    std::string TakeMeUid;  // an action for when the dialog ends
    base::OrderedMap<std::string, std::string> TakeMeParams;
};

struct HelpingHandsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string SpriteName;
    std::string NameTextId;
    std::string DescTextId;
    std::string DetailsTextId;
    std::string DropItemOverrideSpriteName;
    std::string ImageUrl;
    std::string FactoidMessage;
    std::string GrandpaMessage;
    std::string RuveduImageUrl;
    std::string HashTags;
};

struct Match3AwardsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int MatchesComboCount = 0;  // matches in one turn
    float ChanceToPlay = 0;
};

struct Match3SpecialVoiceoversConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::vector<std::string> SoundIds;
    std::vector<std::string> TextIds;  // beside SoundIds; an empty one is heard only
    float ChanceToPlay = 0;
};

}  // namespace Zelk
