/*
 * Keeps retired tables as plain value types, so that the numbers in their descriptions have typed
 * members to land in. AssistConfig gathers five groups of constants as optional members, and
 * AbTestingConfig holds its groups in a vector; the other rows hold simple values. Numbers start
 * at zero, flags at false and lists empty, which is what remains when nothing is read into them.
 */
#pragma once

#include "config/tables/Records.h"

// Records that the game neither loads nor reads. They keep their numbers, so that files which hold them can be read and
// written again without a loss.
namespace Zelk::PBConfig {

struct PBColor {
    DESCRIBED;
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;
};

// Starts as 0 to 0. Nothing here keeps Min below Max, so code that takes a range has to check the
// order itself.
struct FloatRange {
    DESCRIBED;
    float Min = 0;
    float Max = 0;
};

struct TradingCardReward : Reward {
    DESCRIBED;
    float Quantity = 0;
};

struct DailyEventsConfig {
    DESCRIBED;
    base::Text Uid;
    base::Text Word;
    base::Text Image;
    base::Text POIUid;
};

struct UnlockResources {
    DESCRIBED;
    int BuyNowCost = 0;
    base::OrderedMap<std::string, int> Resources;
};

struct InternalAssistContants {
    DESCRIBED;
    base::OrderedMap<std::string, float> CascadeNumberWeights;
    base::OrderedMap<std::string, float> DefaultTacticalCascadeNumberWeights;
    base::OrderedMap<std::string, float> MaxTacticalCascadeNumberWeights;
    float ChanceForFinalLuckyExplicitHelp = 0;
    float ChanceForAutomatchInFinalLucky = 0;
    int FinalLuckyBoltCap = 0;
    int FinalLuckyBombCap = 0;
    int FinalLuckyPowerupCap = 0;
    int FrequencyOfSuperMatches = 0;
    int LuckyMoveCap = 0;
};

struct AssistControlConstants {
    DESCRIBED;
    float BaseStopAssistThreshold = 0;
    bool TactialAssistEnabled = false;
    int LuckAssistThreshold = 0;
    float HardModeWLDelta = 0;
    float FinalLuckyThreshold = 0;
    float ResistWinLossThreshold = 0;
    float AssistWinLossThreshold = 0;
    int HardModeHardeningFrequency = 0;
};

struct GlobalAssistConstants {
    DESCRIBED;
    std::vector<int> DefaultAssistLossStreakRange;
    int RecordedResultsTailLength = 0;
    float HelpAmountModifier = 0;
    bool GlobalAssistEnabled = false;
    bool GlobalAssistDebugMode = false;
    float ExtraHelpRate = 0;
    float StartHelpingOnMoveNormalized = 0;
    float ExtraHelpCap = 0;
};

struct FinalLuckyMoveSetting {
    DESCRIBED;
    int MovesLeft = 0;
    float ChanceForAutomatch = 0;
    int AutoMatchLimit = 0;
};

struct FinalLuckySettings {
    DESCRIBED;
    // An entry ties MovesLeft to a chance and a limit. Nothing here sorts the entries or keeps two
    // from having the same MovesLeft, so a search must settle which one wins.
    std::vector<PBConfig::FinalLuckyMoveSetting> Settings;
};

struct NewAssistConstants {
    DESCRIBED;
    bool Enabled = false;
    float WinLossModifierOnWin = 0;
    float WinLossModifierOnLose = 0;
    // A whole number, unlike the float thresholds below. Protobuf writes an int as a varint and a
    // float as four fixed bytes, so a change of type here would no longer match stored values.
    int GridHelpCoolDown = 0;
    int AutoMatchHelpCoolDown = 0;
    float SkipGridHelpCoolDownThreshold = 0;
    float NoHelpThreshold = 0;
    float LowHelpThreshold = 0;
    float MediumHelpThreshold = 0;
    float HighHelpThreshold = 0;
    float BestHelpThreshold = 0;
    float AutoMatchesHelpThreshold = 0;
    float UseDensityDefOnWinThreshold = 0;
    float UseDensityDefOnLoseThreshold = 0;
    int MaxAutoMatches = 0;
    float UsefulMovesOnlyThreshold = 0;
    float TasLoseRateModifier = 0;
    float AutoMatchesHelpThresholdOnLose = 0;
    int AutoMatchHelpCoolDownOnLose = 0;
};

// The match is tuned by AssistSystemConfig instead.
struct AssistConfig : Row {
    DESCRIBED;
    base::Text Uid;
    // The optional keeps a group that is absent apart from one that is present with its values at
    // zero. The same holds for the four groups below.
    std::optional<PBConfig::InternalAssistContants> InternalAssistContants;
    std::optional<PBConfig::AssistControlConstants> AssistControlConstants;
    std::optional<PBConfig::GlobalAssistConstants> GlobalAssistConstants;
    std::optional<PBConfig::FinalLuckySettings> FinalLuckySettings;
    std::optional<PBConfig::NewAssistConstants> NewAssistConstants;
};

struct AssistMatrixConfig : Row {
    DESCRIBED;
    base::Text Uid;
    float Weight = 0;
    float Power = 0;
    bool ExcludeIfFull = false;
};

struct SuperBoostPowerupsConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Data;
};

struct Asset2BundleConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Bundlename;
};

struct AbTestGroup {
    DESCRIBED;
    base::Text Name;
    // Nothing here makes the weights of a config add up to 1. Groups with 1 and 3 sum to 4, so a
    // draw by weight has to divide by the sum, which gives 0.25 and 0.75.
    float Weight = 0;
    base::OrderedMap<std::string, float> AdditionalData;
};

struct AbTestingConfig : Row {
    DESCRIBED;
    base::Text Uid;
    std::vector<PBConfig::AbTestGroup> Groups;
    base::Text EnterConditionExpression;
    base::Text ExitConditionExpression;
};

struct NotificationsFilterConfig : Row {
    DESCRIBED;
    base::Text Uid;
    int Limit = 0;
    bool ExcludeFromFiltering = false;
};

}  // namespace Zelk::PBConfig
