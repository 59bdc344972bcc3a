#pragma once

#include "base/Enum.h"

namespace Zelk {

// The effects of the board. Each is the view board/<Name>_FX. Layered kinds count down from their first one, so the
// numbers stay as they are.
ENUM_OF(uint8_t, FxType, LineBreaker = 0, TileRemove = 4, ScoreText, TripleLineBreaker, Whirlpool, DoubleLineBreaker,
        Match, WindTrail = 12, Shovel = 14, Balloon, LightningBolt, TickingBombExplosion, IceCubeRemoval, CircleWave,
        TileStar, Comet, CometExplosion, CometStart, DoFlyResource, LightningBoltPiece, LightningRainPiece,
        LightningHit, Rain, DoFlyStar, Dim, StarExplosion, ChainRemove, StickerRemove, BackgroundRemove,
        BackgroundDoubleRemove, PinataRemoval, FrameRemoval, AnimalRelease, StickerThirdLayerRemove,
        StickerSecondLayerRemove, ChainThirdLayerRemove, ChainSecondLayerRemove, LitterDestroy, DoubleBomb, SandRemove,
        TickingBombExplodeLose, IvyDestroy, ColorCrateThirdLayerRemove, ColorCrateSecondLayerRemove, ColorCrateDestroy,
        WatermelonThirdLayerRemove, WatermelonSecondLayerRemove, WatermelonDestroy, IceCubeThirdLevelRemove,
        IceCubeSecondLayerRemove, BoostRevealExplosion, BombBombCombine, BoltBoltCombine, BombLinebreakerCombine,
        VaseThirdLayerRemove, VaseSecondLayerRemove, VaseDestroy, MoneyBagDestroy, PenguinDestroy, EggLayerRemove,
        EggDestroy, BirdDestroy, BirdAppear, SheepDestroy, BananaAppear, BananaDestroy, MonkeyDestroy, SkunkAttack,
        ChickenAppear, ChickenDestroy, BeeAppear, BeeDestroy, Anticipation, DestroyByBombBombCombo, MoneyBagGoal,
        BoltBoosterCombine, MoleDestroy, BoosterSpawnFromBoltCombo, SquidDestroy, SquidGoal, TntDestroy, ToadGoal,
        BoltRegularTileCombine, CollectEventTile = 90, PropellerDestroy, PropellerFlight, SmallCrossExplosion,
        PropellerComboFlight, BoltTileDestroy, ShakeOverlayEffect, BushTileHideLayer5, BushTileHideLayer4,
        BushTileHideLayer3, BushTileHideLayer2, BushTileHideLayer1, MagicHatGoal, SafeTileHideLayer5,
        SafeTileHideLayer4, SafeTileHideLayer3, SafeTileHideLayer2, SafeTileHideLayer1, FlowerPotLayerRemove,
        FlowerPotDestroy, PetalRemove, GrassAnticipation, PetalAnticipation, BowlingPin1, BowlingPin2, BowlingPin3,
        BowlingPin4, BowlingPin5, BowlingPin6, BowlingTileDestroy, SodaBottleDestroy, SodaTileDestroy,
        IceBarLayerRemove, IceBarTileDestroy, Swap, DiscoRushCollect, DynamiteBlast, DynamiteBoxTileDestroy,
        GiantPinataTileHideLayer3, GiantPinataTileHideLayer2, GiantPinataTileHideLayer1, MetalBarLayerRemove,
        MetalBarTileDestroy, ShelfMugDestroy, ShelfTileDestroy, JellyFishTileDestroy, GoldenScarabEmpty,
        GoldenScarabFull, GoldenScarabDestroy, DestructibleWallTripleRemove, DestructibleWallDoubleRemove,
        DestructibleWallSingleRemove, PinataAppear, GondolaDestroy, TukTukEffect, VerticalBooster, HorizontalBooster,
        BoosterTrail, FireWorksFlight, FireWorksDestroy, FireWorksRemoveLayer, FireWorksTileDestroy,
        SlotMachineTileHideLayer4, SlotMachineTileHideLayer3, SlotMachineTileHideLayer2, SlotMachineTileHideLayer1,
        SlotMachineColorBombAppear, SlotMachineBombAppear, SlotMachineLineBreakerAppear, SlotMachineColumnBreakerAppear,
        SlotMachinePropellerAppear, GoalAdded, Seed, Snore, Splash)

inline std::string ToPrefabName(FxType type) { return "board/" + base::ToText(type) + "_FX"; }

}  // namespace Zelk
