#pragma once

#include "match3/rules/actions/ActionRecord.h"
#include "match3/rules/actions/BoardActions.h"
#include "match3/rules/actions/BoosterActions.h"
#include "match3/rules/actions/CounterActions.h"
#include "match3/rules/actions/GoalActions.h"
#include "match3/rules/actions/LayerActions.h"
#include "match3/rules/actions/MatchActions.h"
#include "match3/rules/actions/MoveActions.h"
#include "match3/rules/actions/SpawnActions.h"
#include "match3/rules/actions/SpecialActions.h"
#include "match3/rules/actions/TileActions.h"
#include "match3/rules/actions/WeatherActions.h"

namespace Zelk {

using AllActions = ActionList<
    // TileActions.h
    ActionAddTile, ActionReplace, ActionRemoveTile, ActionVisualizeTileDestroy, ActionChangeTileParam,
    // MoveActions.h
    ActionMove, ActionTeleport, ActionSwapBoth, ActionSwapElegant, ActionShuffle, ActionMoveTornadoTiles,
    ActionMoveGondola, ActionMoveTukTuk, ActionPerformTileMovement,
    // LayerActions.h
    ActionAddModifier, ActionRemoveState, ActionRemoveHp, ActionRemoveBackgroundHp, ActionRemoveCrackedState,
    ActionRemoveDestructibleWall, ActionRemoveAssistMarker, ActionFreeUpIceBarCells, ActionFreeUpMetalBarCells,
    ActionAddBarTileOccupier,
    // BoosterActions.h
    ActionPlaceBooster, ActionButlerGiftIntro, ActionSuperBoostTitle, ActionUseSuperBoost,
    // GoalActions.h
    ActionScoreText, ActionVizoScore, ActionAward, ActionComet,
    // SpecialActions.h
    ActionMoveDirectionalBooster, ActionLinebreakers, ActionTripleCross, ActionSmallCrossExplosion, ActionBomb,
    ActionBombBombCombine, ActionDynamiteBlast, ActionWhirlpool, ActionBoltBoltCombine, ActionCombineBoltRegularTile,
    ActionSpawnBoltBoosterCombo, ActionLockBoltCreatedTilesForRemove, ActionSpawnDiscoRushCollect,
    ActionPropellerFlight, ActionPropellerComboFlight, ActionFireWorksFlight, ActionPlaySkunkHit,
    // BoardActions.h
    ActionVictory, ActionBonusTimeTitle, ActionStarWave, ActionDimBoard, ActionTweenShakeBoard, ActionRealtimePause,
    ActionPureHapticFeedback, ActionPowerUpVoiceover, ActionCharacterAnimationPlay,
    // MatchActions.h
    ActionAnimateMatches, ActionPlayTileAnim, ActionMatchesSound, ActionNotifyNearCellAboutMatch, ActionPauseForCoord,
    ActionPropellerExplosion, ActionFireWorksExplosion, ActionTryIncrementSuperBoost, ActionCollectGoal,
    ActionEndTurnCheckpoint, ActionSyncCoords,
    // CounterActions.h
    ActionReduceTntCount, ActionDefineTnt, ActionReduceTukTukCount, ActionReduceTicking, ActionUpdateFireworksCellState,
    ActionUpdateSlotRewards,
    // SpawnActions.h
    ActionSpawn, ActionSpawnFromSpawner, ActionSpawnInCells, ActionSpawnTileFromAnotherTile,
    // WeatherActions.h
    ActionStartRain, ActionEndRain, ActionLightning, ActionItemShovel, ActionItemBalloon,
    ActionSpawnLightningBoltsChain, ActionSpawnLightningBoltsFromPoint, ActionShelfMug, ActionOpenBowling>;

}  // namespace Zelk
