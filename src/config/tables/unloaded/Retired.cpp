/*
 * Gives the retired records their field numbers and, for those that extend Row or Reward, the
 * number under which they sit in that base. Records without a BASE, such as FinalLuckySettings,
 * carry just their own fields and can be members of a numbered record, here AssistConfig.
 */
#include "config/tables/unloaded/Retired.h"

namespace Zelk::PBConfig {

DESCRIBE(PBColor, FIELD(1, r), FIELD(2, g), FIELD(3, b), FIELD(4, a));
DESCRIBE(FloatRange, FIELD(1, Min), FIELD(2, Max));
// 100 counts among the children of Reward, so it does not clash with a child of Row that has the
// same number. The record's own fields start at 3; 1 and 2 have no member here.
DESCRIBE(TradingCardReward, BASE(Reward, 100), FIELD(3, Quantity));
// The jump from 3 to 9 must stay: closing it up to 4 would make a reader miss POIUid in files
// already written.
DESCRIBE(DailyEventsConfig, FIELD(1, Uid), FIELD(2, Word), FIELD(3, Image), FIELD(9, POIUid));
DESCRIBE(UnlockResources, FIELD(1, BuyNowCost), FIELD(2, Resources));
DESCRIBE(InternalAssistContants, FIELD(1, CascadeNumberWeights), FIELD(2, DefaultTacticalCascadeNumberWeights),
         FIELD(3, MaxTacticalCascadeNumberWeights), FIELD(4, ChanceForFinalLuckyExplicitHelp),
         FIELD(5, ChanceForAutomatchInFinalLucky), FIELD(6, FinalLuckyBoltCap), FIELD(7, FinalLuckyBombCap),
         FIELD(8, FinalLuckyPowerupCap), FIELD(9, FrequencyOfSuperMatches), FIELD(10, LuckyMoveCap));
DESCRIBE(AssistControlConstants, FIELD(1, BaseStopAssistThreshold), FIELD(2, TactialAssistEnabled),
         FIELD(3, LuckAssistThreshold), FIELD(4, HardModeWLDelta), FIELD(5, FinalLuckyThreshold),
         FIELD(6, ResistWinLossThreshold), FIELD(7, AssistWinLossThreshold), FIELD(8, HardModeHardeningFrequency));
DESCRIBE(GlobalAssistConstants, FIELD(1, DefaultAssistLossStreakRange), FIELD(2, RecordedResultsTailLength),
         FIELD(3, HelpAmountModifier), FIELD(4, GlobalAssistEnabled), FIELD(5, GlobalAssistDebugMode),
         FIELD(6, ExtraHelpRate), FIELD(7, StartHelpingOnMoveNormalized), FIELD(8, ExtraHelpCap));
DESCRIBE(FinalLuckyMoveSetting, FIELD(1, MovesLeft), FIELD(2, ChanceForAutomatch), FIELD(3, AutoMatchLimit));
DESCRIBE(FinalLuckySettings, FIELD(1, Settings));
// Some later numbers belong with earlier ones: 18 is the OnLose form of 12, and 19 that of 5. A
// new member needs a fresh number, since shifting the list would change the meaning of stored
// values.
DESCRIBE(NewAssistConstants, FIELD(1, Enabled), FIELD(2, WinLossModifierOnWin), FIELD(3, WinLossModifierOnLose),
         FIELD(4, GridHelpCoolDown), FIELD(5, AutoMatchHelpCoolDown), FIELD(6, SkipGridHelpCoolDownThreshold),
         FIELD(7, NoHelpThreshold), FIELD(8, LowHelpThreshold), FIELD(9, MediumHelpThreshold),
         FIELD(10, HighHelpThreshold), FIELD(11, BestHelpThreshold), FIELD(12, AutoMatchesHelpThreshold),
         FIELD(13, UseDensityDefOnWinThreshold), FIELD(14, UseDensityDefOnLoseThreshold), FIELD(15, MaxAutoMatches),
         FIELD(16, UsefulMovesOnlyThreshold), FIELD(17, TasLoseRateModifier), FIELD(18, AutoMatchesHelpThresholdOnLose),
         FIELD(19, AutoMatchHelpCoolDownOnLose));
// Fields 2 to 6 hold nested messages, so number 2 inside GlobalAssistConstants has nothing to do
// with number 2 here.
DESCRIBE(AssistConfig, BASE(Row, 148), FIELD(1, Uid), FIELD(2, InternalAssistContants),
         FIELD(3, AssistControlConstants), FIELD(4, GlobalAssistConstants), FIELD(5, FinalLuckySettings),
         FIELD(6, NewAssistConstants));
DESCRIBE(AssistMatrixConfig, BASE(Row, 183), FIELD(1, Uid), FIELD(2, Weight), FIELD(3, Power), FIELD(4, ExcludeIfFull));
DESCRIBE(SuperBoostPowerupsConfig, BASE(Row, 219), FIELD(1, Uid), FIELD(2, Data));
DESCRIBE(Asset2BundleConfig, BASE(Row, 179), FIELD(1, Uid), FIELD(2, Bundlename));
DESCRIBE(AbTestGroup, FIELD(1, Name), FIELD(2, Weight), FIELD(3, AdditionalData));
DESCRIBE(AbTestingConfig, BASE(Row, 215), FIELD(1, Uid), FIELD(2, Groups), FIELD(3, EnterConditionExpression),
         FIELD(4, ExitConditionExpression));
DESCRIBE(NotificationsFilterConfig, BASE(Row, 185), FIELD(1, Uid), FIELD(2, Limit), FIELD(3, ExcludeFromFiltering));

}  // namespace Zelk::PBConfig
