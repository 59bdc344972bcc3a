#pragma once

#include "base/Describe.h"
#include "engine/Math.h"
#include "engine/motion/Curve.h"
#include "match3/rules/GoalType.h"
#include "match3/rules/TileVocabulary.h"
#include "match3/rules/actions/BoardActions.h"

// The pace and the looks of the board. All values stand in content/settings/M3Settings.json, which says what each is
// for. Lengths are cells, times seconds, angles degrees.
namespace Zelk {

struct SimulationSettings;

// --- Tiles ---

struct TileFallingSettings {
    DESCRIBED;
    float StartFallingSpeed = 0, MaxFallingSpeed = 0;  // downwards is negative
    float TimeToReachMaxSpeed = 0;
    engine::Curve StartToMaxSpeedCurve;
    engine::Vec2 Room;  // the half axes of the oval that a tile keeps free of those that follow it
    float AudibleSpeed = 0;
};

struct TileDestroySettings {
    DESCRIBED;
    float Delay = 0;     // the tiles are seen standing for so long
    float Duration = 0;  // of the picture
    float BusyTime = 0;  // how long nothing else may enter the cell
    float TargetScale = 0;
    float BurstAt = 0;  // the share of the duration at which the pieces fly
    engine::Curve ScaleCurve, MergeCurve;
};

ENUM_OF(uint8_t, TileGesture, Fall, Settle, Shockwave, SubtleShockwave, Hint, HintMove, ShortSwipe, Yoyo, Shaking, Hit,
        Press, Release, TapFeedback, Swap, CustomAppear, FormationIntro, FormationByBoltIntro, BoltCombo, Preactivated,
        Collect, Despawn, Warning, Cheer, Pulse, BoosterIdle, PropellerIdle)

// A movement of a tile about its place, as curves over seconds. What is left out stays as it is.
struct TileGestureSettings {
    DESCRIBED;
    std::optional<engine::Curve> Scale, Alpha;  // times
    std::optional<engine::Curve> Stretch;       // higher by this share, and narrower; it stays on its ground
    std::optional<engine::Curve> Along, Lift;   // in the direction that it is given, and upwards
    std::optional<engine::Curve> Angle, Flash;  // how much light is added
    bool Holds = false;                         // stays as it ends, until it is stopped

    float Duration() const;
};

struct GridFallAnimSettings {
    DESCRIBED;
    float StartDelay = 0, MaxDelay = 0, Duration = 0;
    float MinX = 0, MaxX = 0, EndY = 0;
    float OvershootYMin = 0, OvershootYMax = 0, RotationMin = 0, RotationMax = 0;
    engine::Ease EaseX{}, EaseY{};
    std::string StartSoundFxUid;
};

struct ShuffleAnimationsSettings {
    DESCRIBED;
    float UnitsPerSecond = 0, MinDuration = 0, PerpOffset = 0, Angle = 0;
    engine::Curve AnimationCurve;
};

// --- The board ---

struct BoostersRevealSettings {
    DESCRIBED;
    float BoosterFlightTime = 0, PauseBetweenBoosters = 0, AlphaFadeInTime = 0, StartScale = 0;
    engine::Curve ScaleCurve;
};

struct BoardRevealSettings {
    DESCRIBED;
    float BoardRevealTime = 0;
    float TilesFallingAcceleration = 0, RotationSpeed = 0, RowsRevealDelay = 0, StartScale = 0;
    float ShockwaveMaxDelay = 0;
    BoostersRevealSettings ButlerGlobeBoosters, EquippedBoosters;

    const BoostersRevealSettings& GetBoostersRevealSettings(bool isButler) const {
        return isButler ? ButlerGlobeBoosters : EquippedBoosters;
    }
    // From just above a board of that height.
    float FallingTime(int row, int height) const;
};

struct ShakeSettings {
    DESCRIBED;
    float Amplitude = 0;  // points
    int Frequency = 0;
    float VectorAngleSpread = 0, Duration = 0, Delay = 0;
};

struct HintSettings {
    DESCRIBED;
    float MoveDistance = 0;
    int Loops = 0;
    float AdditionalHintDelay = 0;  // between two hints, on top of what the configuration says
    float PowerUpHintCycleTime = 0;
    int PowerUpHintCyclesCount = 0;

    float PowerUpHintTime() const { return PowerUpHintCycleTime * static_cast<float>(PowerUpHintCyclesCount); }
};

// The pictures of the floor and its frame at one stage of a level.
struct StageCellBg {
    DESCRIBED;
    std::vector<std::string> CheckmateNormalSprites;
    std::string EdgeFaceSprite, EdgeCornerSprite, EdgeRecessSprite;
};

// --- Boosters ---

// Something that runs along a line, ever faster.
struct RunnerSettings {
    DESCRIBED;
    float Speed = 0, Acceleration = 0;
    float AnticipationDelay = 0;
    float Offset = 0;  // where it starts, seen from its first cell

    float DistanceAfter(float seconds) const;
    float TimeTo(float distance) const;
};

// Something that flies to a target in an arc.
struct FlightSettings {
    DESCRIBED;
    float MinDuration = 0, MaxDuration = 0;
    float IntroTime = 0;  // it hovers first
    float PerpPercent = 0;
    engine::Curve Ease;
    float DurationOffset = 0, PositionOffset = 0;  // between those that start together

    float GetFlightDuration(float distanceInCells) const;
};

struct BoltBoosterComboAnimSettings {
    DESCRIBED;
    float MinDuration = 0, AdditionalDelayForBoltRegular = 0;
    float StartDelay = 0, LightningsLifetimeAfterAllSpawned = 0;
    float LightningsWidth = 0;
    engine::Curve LightningsSpawnRatioOverTime;
};

// How a collected item flies to the goals, or a new tile to its cell: to a middle point first, then to its target.
struct GoalIconFlySettingsAsset {
    DESCRIBED;
    float StartDelay = 0, AdditionalPerTileDelay = 0;
    float FlyDurationFirstSegment = 0, FlyDurationSecondSegment = 0;
    engine::Curve AnimCurve, EndAnimCurve;
    engine::Curve ScaleCurve;  // over the whole flight
    bool IsMiddlePointInCenterOfScreen = false;
    engine::Vec2 RelativeOffset;  // else; to the right is away from the target
    float Bend = 0;               // of the second segment
    float TrailWidth = 0;
    std::string StartSoundUid, EndSoundUid;

    float TotalDuration() const { return FlyDurationFirstSegment + FlyDurationSecondSegment; }
    engine::Vec2 PlaceAt(float seconds, engine::Vec2 from, engine::Vec2 to, engine::Vec2 centre) const;
};

struct M3Settings {
    DESCRIBED;
    // --- Tiles ---
    float SwapSpeed = 0, WishPatience = 0, TapPatience = 0, SwipeDistance = 0;
    int TapsToFire = 0;
    Zelk::TileFallingSettings TileFallingSettings;
    TileDestroySettings ManualMatch, AutoMatch, ManualMatchWithBoosterFormation, AutoMatchWithBoosterFormation;
    TileDestroySettings TileDestroyByBooster;
    float FormationTime = 0, CatchUpTime = 0;
    base::OrderedMap<TileGesture, TileGestureSettings> Gestures;
    base::OrderedMap<TileKinds, engine::Color> TileColors;
    base::OrderedMap<TileSpeciality, float> DestroyBusyTimes;
    ShuffleAnimationsSettings Shuffle;
    float WindDuration = 0, TornadoDuration = 0, SkunkHitTime = 0, AnimalHopTime = 0;
    float GondolaStepTime = 0, GondolaFastTime = 0, GondolaLongestTime = 0;
    float TntExplosionBusyTime = 0, TntShakeMechanicsDelay = 0, TntShakeBoardDuration = 0;
    float TukTukCollectionDelay = 0, TukTukDestroyDelay = 0;
    float SlotsPropellerSpawnDelay = 0, ScoreMaxRandomTimeOffset = 0;

    // --- The board ---
    std::vector<StageCellBg> BoardCellBackground;
    std::vector<engine::Color> TeleportColors;
    Zelk::BoardRevealSettings BoardRevealSettings;
    base::OrderedMap<ShakeSettingsType, ShakeSettings> Shakes;
    engine::Color BoardDimColor, HintOutlineColor, BoosterGlowColor;
    float DimTime = 0, CellAnimationTime = 0;
    float ShockwaveRingDelay = 0;
    int ShockwaveLimit = 0;
    HintSettings Hints;
    GridFallAnimSettings GridFallAnim;
    float IvyDestroyDelay = 0, SpawnAnticipationDelay = 0, SpawnAnticipationWaitTime = 0;

    // --- Boosters ---
    RunnerSettings Rocket, TukTuk, VerticalBooster, HorizontalBooster;
    float TileCollisionRadius = 0, PauseAfterRocketHit = 0, VerticalBoosterBoardRevealDelay = 0;
    float CrossActivationTime = 0, TripleCrossPause = 0;
    float BombBusyTime = 0, BombExplosionWaveDelayPerTile = 0, BombBombActivationTime = 0;
    float BoltBoltPause = 0, WhirlpoolSpeed = 0, DynamiteFuseTime = 0, FormationByBoltIntroTime = 0;
    BoltBoosterComboAnimSettings BoltRegularCombo, BoltBoosterCombo;
    base::OrderedMap<TileSpeciality, float> TileSpecialityBoltDelays;
    FlightSettings Propeller, PropellerCombo, FireWorks;
    float ReleaseFireWorksSourceTarget = 0, ReleaseFireWorksRocketTargetFx = 0;
    float ShovelTime = 0, BalloonStepTime = 0;
    float RainIntroTime = 0, RainCloudTime = 0, RainOutroDelay = 0;
    float TimeForOneLightning = 0, TimeBetweenLightnings = 0;

    // --- Goals, and the end of a level ---
    GoalIconFlySettingsAsset DefaultGoalAnimation;
    base::OrderedMap<std::string, GoalIconFlySettingsAsset> CustomGoalsAnims;  // by the name of the goal
    base::OrderedMap<TileAsset, GoalIconFlySettingsAsset> AppearAnimSettings;  // Undefined: all others
    std::vector<std::string> SkipFlyGoals;
    float initialBoosterSpawnDelay = 0;  // before the first booster that comes with a level, or with more moves
    float FinalTextPause = 0, BonusTimeTitlePause = 0;
    float DelayBetweenCircleAndStars = 0, StarWaveEffectTotalTime = 0, DelayAfterStars = 0;
    float TimeForComet = 0, TimeBetweenComets = 0, CometPace = 0, BonusTimePace = 0, BonusTimePaceGain = 0;

    const TileDestroySettings& GetMatchSetting(bool manual, bool boosterFormation) const;
    // What is not listed moves nothing, is white, shakes as a cleared board does, or takes no time.
    const TileGestureSettings& GetGesture(TileGesture gesture) const;
    engine::Color GetTileColor(TileKinds kind) const;
    const ShakeSettings& GetShakeParams(ShakeSettingsType type) const;
    float GetBoltDelayForTileSpecialty(TileSpeciality speciality) const;
    float GetDestroyBusyTime(TileSpeciality speciality) const;
    const GoalIconFlySettingsAsset& GetSettinsForGoal(GoalType goal) const;
    const GoalIconFlySettingsAsset& GetAppearFlySetting(TileAsset asset) const;
    bool IsGoalFlyingAllowed(GoalType goal) const;
    // The rules write some of these times into what they record.
    void ApplyTo(SimulationSettings& rules) const;
    // What would stop the board, a line each.
    std::vector<std::string> Mistakes() const;

    static const M3Settings& Get();
    // Instead of the game's file, for those who have no assets; null goes back to the file.
    static void Use(std::shared_ptr<const M3Settings> settings);
};

}  // namespace Zelk
