/*
 * Describes the records for scoring, hints, level assistance, asset bundles, ads, level stories
 * and match voiceovers by numbered fields, and does nothing else. The parts in PBConfig have no
 * base; the tables in Zelk each name PBConfig::Row with a number of their own.
 */
#include "config/tables/Levels.h"

namespace Zelk::PBConfig {

DESCRIBE(ScoreMultipliers, FIELD(1, GoodScoreMult), FIELD(2, BetterScoreMult), FIELD(3, BestScoreMult),
         FIELD(4, ComboMult));
DESCRIBE(BaseScores, FIELD(1, NormalTileScore), FIELD(2, CometBaseScore), FIELD(3, BackgroundDamagedScore),
         FIELD(4, BackgroundRemovedScore));
// State and Score have the same numbers, 1 and 2, as in TileStateScore below; Hp follows as 3.
// Keep the shared two alike if either record changes.
DESCRIBE(TileStateHpScore, FIELD(1, State), FIELD(2, Score), FIELD(3, Hp));
DESCRIBE(TileStateScore, FIELD(1, State), FIELD(2, Score));
DESCRIBE(AdGacha, FIELD(1, CurrencyUid), FIELD(2, Range), FIELD(3, Weight));
}  // namespace Zelk::PBConfig

namespace Zelk {

DESCRIBE(GoalScoreConfig, BASE(PBConfig::Row, 167), FIELD(1, Uid), FIELD(2, ScoreMultipliers), FIELD(3, BaseScores),
         FIELD(4, TileStateHpDecreaseScores), FIELD(5, TileStateDestroyScores), FIELD(6, TileSpecDestroyScores),
         FIELD(7, TileSpecAdjacentDamage), FIELD(8, SpecialScores), FIELD(9, DamageSourceBonusScores));
DESCRIBE(HintSystemConfig, BASE(PBConfig::Row, 149), FIELD(1, Uid), FIELD(2, InitialHintTime), FIELD(3, HintTime),
         FIELD(4, PowerUpHintTimes), FIELD(5, PowerUpHintMovesLeft));
DESCRIBE(LevelAssistWeightsConfig, BASE(PBConfig::Row, 193), FIELD(1, Uid), FIELD(2, GoalAssistWeights));
DESCRIBE(LeadLevelConfig, BASE(PBConfig::Row, 165), FIELD(1, Uid), FIELD(2, DropItemSprite));
DESCRIBE(LevelBundleConfig, BASE(PBConfig::Row, 177), FIELD(1, Uid), FIELD(2, AssetBundles),
         FIELD(3, AssetBundles_Regex));
// There are two separate level thresholds: MinLevelToShow at 2 and, for the booster ad,
// MinLevelToShowBoosterAd at 6. Changing one leaves the other as it was.
DESCRIBE(LevelAdsConfig, BASE(PBConfig::Row, 191), FIELD(1, Uid), FIELD(2, MinLevelToShow),
         FIELD(3, ShowEachNumberOfMatches), FIELD(4, BoostersGacha), FIELD(5, CurrenciesGacha),
         FIELD(6, MinLevelToShowBoosterAd));
// The numbers leap from 3 to 14. Dialog is 11 in NarrativeDialogConfig, so the same name does not
// mean the same number.
DESCRIBE(LevelNarrativeConfig, BASE(PBConfig::Row, 166), FIELD(1, Uid), FIELD(2, LevelUid), FIELD(3, Case),
         FIELD(14, Dialog), FIELD(15, TakeMeUid), FIELD(16, TakeMeParams));
DESCRIBE(HelpingHandsConfig, BASE(PBConfig::Row, 135), FIELD(1, Uid), FIELD(2, SpriteName), FIELD(3, NameTextId),
         FIELD(4, DescTextId), FIELD(5, DetailsTextId), FIELD(6, DropItemOverrideSpriteName), FIELD(7, ImageUrl),
         FIELD(8, FactoidMessage), FIELD(9, GrandpaMessage), FIELD(10, RuveduImageUrl), FIELD(11, HashTags));
DESCRIBE(Match3AwardsConfig, BASE(PBConfig::Row, 142), FIELD(1, Uid), FIELD(2, MatchesComboCount),
         FIELD(3, ChanceToPlay));
// ChanceToPlay is 4 here but 3 in Match3AwardsConfig, since this record has two lists of ids
// before it.
DESCRIBE(Match3SpecialVoiceoversConfig, BASE(PBConfig::Row, 168), FIELD(1, Uid), FIELD(2, SoundIds), FIELD(3, TextIds),
         FIELD(4, ChanceToPlay));

}  // namespace Zelk
