/*
 * Plain records, with no logic written out here, that hold table rows and the parts nested in
 * them. The structs derived from Row are whole rows and carry a Uid; the others are parts or, like
 * ConfigsManifest, stand alone. A part has to be declared above the struct that holds it in a
 * std::optional, which needs the complete type. Texts can be absent, which is not the same as
 * empty, while numbers and flags start at zero or false, so a number that was never set can't be
 * told from a zero.
 */
#pragma once

#include "config/tables/Records.h"

// The protobuf form of tables that the game loads as FlatBuffers. The game reads none of them; they are here so that
// files in this form can be read and written again without a loss.
namespace Zelk::PBConfig {

// An element of LevelConfig::Links. Center can be missing, while Points can only be empty.
struct LevelLink {
    DESCRIBED;
    std::optional<PBConfig::Point> Center;
    std::vector<PBConfig::Point> Points;
};

struct RewardIcons {
    DESCRIBED;
    std::vector<std::string> Icons;
};

struct LevelConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    base::Text LocationUid;
    std::vector<std::string> FileNames;
    // An absent point differs from one set to zeros, so test the optional before reading it; the
    // same goes for Size.
    std::optional<PBConfig::Point> Position;
    std::vector<PBConfig::LevelLink> Links;
    std::optional<PBConfig::Point> Size;
    base::Text Prefab;
    // The type is written with PBConfig:: because the field has the same name: unqualified,
    // RewardIcons would mean first the type and then the field, which C++ doesn't allow within one
    // class.
    std::vector<PBConfig::RewardIcons> RewardIcons;
    std::vector<std::string> StartupBoosts;
    std::vector<std::string> EligibleBoosts;
    base::Text POIEntityUid;
    std::vector<std::string> GoalsDescription;
    // Goals come in three tiers, Good, Better and Best. Each tier has its own difficulty, turns,
    // score, tile goals, reward and extra goals, so another kind of goal takes three fields.
    // CompleteReward stands outside the tiers.
    float GoodDifficulty = 0;
    float BetterDifficulty = 0;
    float BestDifficulty = 0;
    int GoodTurns = 0;
    int BetterTurns = 0;
    int BestTurns = 0;
    int GoodScore = 0;
    int BetterScore = 0;
    int BestScore = 0;
    base::OrderedMap<std::string, int> GoodTileKindGoals;
    base::OrderedMap<std::string, int> BetterTileKindGoals;
    base::OrderedMap<std::string, int> BestTileKindGoals;
    bool SuperBoostEnabled = false;
    base::Text GoodReward;
    base::Text BetterReward;
    base::Text BestReward;
    base::Text RelatedTradingCardUid;
    std::vector<float> ScoreCoefs;
    base::Text WonderGoalId;
    base::Text DecorationUid;
    base::Text RelatedQuestUid;
    base::Text RelatedQuestIcon;
    base::Text CompleteReward;
    std::vector<std::string> GoodExtraGoals;
    std::vector<std::string> BetterExtraGoals;
    std::vector<std::string> BestExtraGoals;
    std::vector<int> AssistLossStreakRange;
    // Being a float, it can hold a place between two whole numbers, such as 12.5 between 12 and
    // 13; an int would cut that to 12.
    float SortOrder = 0;
    int VisitorTileState = 0;
    float ReportingLevelNum = 0;
    int TargetWinRate = 0;
    int TargetWinRateT2 = 0;
    int TargetWinRateT3 = 0;
    int ExtraBoostersTurn = 0;
};

struct ModalsConfig {
    DESCRIBED;
    float ChanceToObserveModal = 0;
};

struct SystemConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text ZereruvorevVideoView;
    bool VibrationsEnabled = false;
    float HapticQueuePause = 0;
    float BackgroundRestartTime = 0;
    int MaxFriendsCount = 0;
    // An int, unlike the bool flags around it, so a value such as 2 is kept and not reduced to
    // true.
    int ReplayEnabled = 0;
    base::Text LineEnabledCountries;
    bool GoogleSignInEnabled = false;
    std::optional<PBConfig::ModalsConfig> ModalsConfig;
    // Both lists are kept apart: merging them or dropping this one would lose data when the row is
    // written again.
    std::vector<std::string> EnableCachingForScreensObsolete;
    std::vector<std::string> EnableCachingForScreens;
};

struct BundleIndexConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Bundlename;
};

struct BundleInfoConfig : Row {
    DESCRIBED;
    base::Text Uid;
    int Version = 0;
    std::vector<std::string> Dependencies;
    base::Text Hash;
    base::Text BundleType;
};

struct SpriteAtlasIndexConfig : Row {
    DESCRIBED;
    base::Text Uid;
    std::vector<std::string> Sprites;
};

struct GameUpdateConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text MinRequiredVersion;
    base::Text LastVersion;
    base::Text ForceUpdateMessage;
    base::Text SimpleUpdateMessage;
    base::Text UpdateURL;
    base::Text ReviewURL;
    std::vector<std::string> LoadingScreens;
    base::Text ContactUsURL;
    base::Text FAQ;
};

struct TextConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Text;
};

struct ScreenConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Transition;
    base::Text TransitionPrefab;
    int SkipGlobeScreenOnStartMinutes = 0;
};

struct TutorialConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text StepID;
    bool Enabled = false;
};

struct TransitionTipsConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text TipLocalizedTextUid;
};

struct LocalPushNotificationsTimingConfig : Row {
    DESCRIBED;
    base::Text Uid;
    int MaxNumberPerDate = 0;
    double HoursDropDif = 0;
    int MaxHour = 0;
    int MinHour = 0;
    double NightShiftOffset = 0;
    int SecondsInNotifDay = 0;
};

struct NewsConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Title;
    base::Text Subtitle;
    base::Text Text;
    base::Text ImageText;
    base::Text ButtonText;
    std::optional<PBConfig::DayMonthYear> Date;
    base::Text ImageLink;
    base::Text Reward;
    base::Text Predicate;
    base::Text TakeMeAction;
    base::OrderedMap<std::string, std::string> TakeMeParams;
    int ShowsLimit = 0;
    int MinDaysBetweenShows = 0;
    base::Text OutlineColor;
};

// This and the next four are the parts of a promotion.
struct CategoryParams {
    DESCRIBED;
    base::Text Category;
    int Priority = 0;
    bool AllowMultiple = false;
};

struct ActionTuple {
    DESCRIBED;
    base::Text Action;
    base::OrderedMap<std::string, std::string> Params;
    bool ExecuteViaHud = false;
};

struct HudSettings {
    DESCRIBED;
    base::Text ForegroundImageURL;
    // The type fixes no number of anchors and an unset list is empty, so check the size before
    // indexing.
    std::vector<float> ForegroundAnchors;
    base::Text BackgroundImageURL;
    std::vector<float> BackgroundAnchors;
    base::Text SubtitleLocalizationUid;
    bool HideTimer = false;
    std::vector<std::string> Screens;
    base::Text BackgroundLocalImage;
    base::Text ForegroundLocalImage;
    bool HideButton = false;
    std::vector<float> TimerAnchoring;
    base::Text TimerColor;
    float OverridenHeight = 0;
};

struct GenericPromoSettings {
    DESCRIBED;
    base::Text HeaderLeftImageURL;
    std::vector<float> HeaderLeftImageAnchors;
    base::Text HeaderRightImageURL;
    std::vector<float> HeaderRightImageAnchors;
    base::Text MainImageURL;
    base::Text TitleLocalizationUid;
    base::Text SubtitleLocalizationUid;
    base::Text ButtonLocalizationUid;
    bool ShowViaHud = false;
    base::Text MainLocalImage;
    base::Text HeaderLeftLocalImage;
    base::Text HeaderRightLocalImage;
};

struct RewardSettings {
    DESCRIBED;
    base::Text Reward;
    int RewardingNumberLimit = 0;
    bool ShowSeparateRewardModal = false;
    base::Text RewardModalTitle;
    base::Text RewardModalSubtitle;
};

struct ConfigMetadata {
    DESCRIBED;
    base::Text Hash;
    int ConfigType = 0;
};

struct ConfigsManifest {
    DESCRIBED;
    base::Text Version;
    // A key can be present with no metadata behind it, so there are three cases: no key, a key
    // with an empty optional, and a key with a Hash and a ConfigType. A plain value instead of the
    // optional would merge the last two.
    base::OrderedMap<std::string, std::optional<PBConfig::ConfigMetadata>> Metadata;
    int VersionCode = 0;
};

}  // namespace Zelk::PBConfig
