/*
 * Assigns field numbers to levels, system settings, bundles, texts, tutorials, notifications, news
 * and the manifest of the configs. Rows have a number under Row besides those of their own fields,
 * while the parts of a promotion, such as ActionTuple and HudSettings, are plain messages that
 * UnifiedPromotionConfig nests. A stored file is matched by number, so a member that moves must
 * take its number along.
 */
#include "config/tables/unloaded/Twins.h"

namespace Zelk::PBConfig {

DESCRIBE(LevelLink, FIELD(1, Center), FIELD(2, Points));
DESCRIBE(RewardIcons, FIELD(1, Icons));
// Values for the three grades take consecutive numbers: score is 23, 24 and 25 for Good, Better
// and Best, and reward is 30, 31 and 32. The extra goals follow the same order further on, at 40
// to 42. 8, 9 and 16 have no member here.
DESCRIBE(LevelConfig, BASE(Row, 117), FIELD(1, Uid), FIELD(2, Name), FIELD(3, LocationUid), FIELD(4, FileNames),
         FIELD(5, Position), FIELD(6, Links), FIELD(7, Size), FIELD(10, Prefab), FIELD(11, RewardIcons),
         FIELD(12, StartupBoosts), FIELD(13, EligibleBoosts), FIELD(14, POIEntityUid), FIELD(15, GoalsDescription),
         FIELD(17, GoodDifficulty), FIELD(18, BetterDifficulty), FIELD(19, BestDifficulty), FIELD(20, GoodTurns),
         FIELD(21, BetterTurns), FIELD(22, BestTurns), FIELD(23, GoodScore), FIELD(24, BetterScore),
         FIELD(25, BestScore), FIELD(26, GoodTileKindGoals), FIELD(27, BetterTileKindGoals),
         FIELD(28, BestTileKindGoals), FIELD(29, SuperBoostEnabled), FIELD(30, GoodReward), FIELD(31, BetterReward),
         FIELD(32, BestReward), FIELD(33, RelatedTradingCardUid), FIELD(34, ScoreCoefs), FIELD(35, WonderGoalId),
         FIELD(36, DecorationUid), FIELD(37, RelatedQuestUid), FIELD(38, RelatedQuestIcon), FIELD(39, CompleteReward),
         FIELD(40, GoodExtraGoals), FIELD(41, BetterExtraGoals), FIELD(42, BestExtraGoals),
         FIELD(43, AssistLossStreakRange), FIELD(44, SortOrder), FIELD(45, VisitorTileState),
         FIELD(46, ReportingLevelNum), FIELD(47, TargetWinRate), FIELD(48, TargetWinRateT2), FIELD(49, TargetWinRateT3),
         FIELD(50, ExtraBoostersTurn));
DESCRIBE(ModalsConfig, FIELD(1, ChanceToObserveModal));
// 11 and 12 are two fields whose names differ by a suffix. Each keeps its own value, so 11 must
// not be given to something else.
DESCRIBE(SystemConfig, BASE(Row, 192), FIELD(1, Uid), FIELD(2, ZereruvorevVideoView), FIELD(3, VibrationsEnabled),
         FIELD(4, HapticQueuePause), FIELD(5, BackgroundRestartTime), FIELD(6, MaxFriendsCount),
         FIELD(7, ReplayEnabled), FIELD(8, LineEnabledCountries), FIELD(9, GoogleSignInEnabled),
         FIELD(10, ModalsConfig), FIELD(11, EnableCachingForScreensObsolete), FIELD(12, EnableCachingForScreens));
DESCRIBE(BundleIndexConfig, BASE(Row, 146), FIELD(1, Uid), FIELD(2, Bundlename));
DESCRIBE(BundleInfoConfig, BASE(Row, 176), FIELD(1, Uid), FIELD(2, Version), FIELD(3, Dependencies), FIELD(4, Hash),
         FIELD(5, BundleType));
DESCRIBE(SpriteAtlasIndexConfig, BASE(Row, 147), FIELD(1, Uid), FIELD(2, Sprites));
DESCRIBE(GameUpdateConfig, BASE(Row, 102), FIELD(1, Uid), FIELD(2, MinRequiredVersion), FIELD(3, LastVersion),
         FIELD(4, ForceUpdateMessage), FIELD(5, SimpleUpdateMessage), FIELD(6, UpdateURL), FIELD(7, ReviewURL),
         FIELD(8, LoadingScreens), FIELD(9, ContactUsURL), FIELD(10, FAQ));
DESCRIBE(TextConfig, BASE(Row, 103), FIELD(1, Uid), FIELD(2, Text));
DESCRIBE(ScreenConfig, BASE(Row, 141), FIELD(1, Uid), FIELD(2, Transition), FIELD(3, TransitionPrefab),
         FIELD(4, SkipGlobeScreenOnStartMinutes));
DESCRIBE(TutorialConfig, BASE(Row, 144), FIELD(1, Uid), FIELD(2, StepID), FIELD(3, Enabled));
DESCRIBE(TransitionTipsConfig, BASE(Row, 155), FIELD(1, Uid), FIELD(2, TipLocalizedTextUid));
DESCRIBE(LocalPushNotificationsTimingConfig, BASE(Row, 163), FIELD(1, Uid), FIELD(2, MaxNumberPerDate),
         FIELD(3, HoursDropDif), FIELD(4, MaxHour), FIELD(5, MinHour), FIELD(6, NightShiftOffset),
         FIELD(7, SecondsInNotifDay));
// The step from 14 to 16 is part of the format: with OutlineColor at 15, a reader would miss the
// value that files hold at 16.
DESCRIBE(NewsConfig, BASE(Row, 201), FIELD(1, Uid), FIELD(2, Title), FIELD(3, Subtitle), FIELD(4, Text),
         FIELD(5, ImageText), FIELD(6, ButtonText), FIELD(7, Date), FIELD(8, ImageLink), FIELD(9, Reward),
         FIELD(10, Predicate), FIELD(11, TakeMeAction), FIELD(12, TakeMeParams), FIELD(13, ShowsLimit),
         FIELD(14, MinDaysBetweenShows), FIELD(16, OutlineColor));
DESCRIBE(CategoryParams, FIELD(1, Category), FIELD(2, Priority), FIELD(3, AllowMultiple));
DESCRIBE(ActionTuple, FIELD(1, Action), FIELD(2, Params), FIELD(3, ExecuteViaHud));
// The local images run the other way round from the URLs: foreground is 1 and background 3, but
// the local background is 8 and the local foreground 9. Swapping 8 and 9 to match would exchange
// the two images in stored files.
DESCRIBE(HudSettings, FIELD(1, ForegroundImageURL), FIELD(2, ForegroundAnchors), FIELD(3, BackgroundImageURL),
         FIELD(4, BackgroundAnchors), FIELD(5, SubtitleLocalizationUid), FIELD(6, HideTimer), FIELD(7, Screens),
         FIELD(8, BackgroundLocalImage), FIELD(9, ForegroundLocalImage), FIELD(10, HideButton),
         FIELD(11, TimerAnchoring), FIELD(12, TimerColor), FIELD(13, OverridenHeight));
// The URL and local forms of an image pair up as 1 with 11, 3 with 12 and 5 with 10, so the local
// numbers do not follow the order of the URLs.
DESCRIBE(GenericPromoSettings, FIELD(1, HeaderLeftImageURL), FIELD(2, HeaderLeftImageAnchors),
         FIELD(3, HeaderRightImageURL), FIELD(4, HeaderRightImageAnchors), FIELD(5, MainImageURL),
         FIELD(6, TitleLocalizationUid), FIELD(7, SubtitleLocalizationUid), FIELD(8, ButtonLocalizationUid),
         FIELD(9, ShowViaHud), FIELD(10, MainLocalImage), FIELD(11, HeaderLeftLocalImage),
         FIELD(12, HeaderRightLocalImage));
DESCRIBE(RewardSettings, FIELD(1, Reward), FIELD(2, RewardingNumberLimit), FIELD(3, ShowSeparateRewardModal),
         FIELD(4, RewardModalTitle), FIELD(5, RewardModalSubtitle));
// Neither this record nor ConfigsManifest has a BASE, so they are not rows and need no number
// under Row.
DESCRIBE(ConfigMetadata, FIELD(1, Hash), FIELD(2, ConfigType));
DESCRIBE(ConfigsManifest, FIELD(1, Version), FIELD(2, Metadata), FIELD(3, VersionCode));

}  // namespace Zelk::PBConfig
