/*
 * Answers questions about the board's tuning values. Get hands out one shared settings object: the
 * one given to Use, or else the asset, which is loaded once, kept, and checked by Mistakes.
 * Lookups by kind go through Find, which falls back to another value where an entry is missing, so
 * callers need no test of their own. The formulas turn the values into durations and places, and
 * ApplyTo copies some of the times into the settings of the simulation.
 */
#include "match3/view/M3Settings.h"

#include "engine/assets/Assets.h"
#include "match3/playback/TileTickPlayer.h"
#include "match3/rules/turn/SimulationInputParams.h"
#include "match3/view/Arc.h"

namespace Zelk {

using engine::Vec2;

DESCRIBE(TileFallingSettings, FIELD(StartFallingSpeed), FIELD(MaxFallingSpeed), FIELD(TimeToReachMaxSpeed),
         FIELD(StartToMaxSpeedCurve), FIELD(Room), FIELD(AudibleSpeed));
DESCRIBE(TileDestroySettings, FIELD(Delay), FIELD(Duration), FIELD(BusyTime), FIELD(TargetScale), FIELD(BurstAt),
         FIELD(ScaleCurve), FIELD(MergeCurve));
DESCRIBE(TileGestureSettings, FIELD(Scale), FIELD(Alpha), FIELD(Stretch), FIELD(Along), FIELD(Lift), FIELD(Angle),
         FIELD(Flash), FIELD(Holds));
DESCRIBE(GridFallAnimSettings, FIELD(StartDelay), FIELD(MaxDelay), FIELD(Duration), FIELD(MinX), FIELD(MaxX),
         FIELD(EndY), FIELD(OvershootYMin), FIELD(OvershootYMax), FIELD(RotationMin), FIELD(RotationMax), FIELD(EaseX),
         FIELD(EaseY), FIELD(StartSoundFxUid));
DESCRIBE(ShuffleAnimationsSettings, FIELD(UnitsPerSecond), FIELD(MinDuration), FIELD(PerpOffset), FIELD(Angle),
         FIELD(AnimationCurve));
DESCRIBE(BoostersRevealSettings, FIELD(BoosterFlightTime), FIELD(PauseBetweenBoosters), FIELD(AlphaFadeInTime),
         FIELD(StartScale), FIELD(ScaleCurve));
DESCRIBE(BoardRevealSettings, FIELD(BoardRevealTime), FIELD(TilesFallingAcceleration), FIELD(RotationSpeed),
         FIELD(RowsRevealDelay), FIELD(StartScale), FIELD(ShockwaveMaxDelay), FIELD(ButlerGlobeBoosters),
         FIELD(EquippedBoosters));
DESCRIBE(ShakeSettings, FIELD(Amplitude), FIELD(Frequency), FIELD(VectorAngleSpread), FIELD(Duration), FIELD(Delay));
DESCRIBE(HintSettings, FIELD(MoveDistance), FIELD(Loops), FIELD(AdditionalHintDelay), FIELD(PowerUpHintCycleTime),
         FIELD(PowerUpHintCyclesCount));
DESCRIBE(StageCellBg, FIELD(CheckmateNormalSprites), FIELD(EdgeFaceSprite), FIELD(EdgeCornerSprite),
         FIELD(EdgeRecessSprite));
DESCRIBE(RunnerSettings, FIELD(Speed), FIELD(Acceleration), FIELD(AnticipationDelay), FIELD(Offset));
DESCRIBE(FlightSettings, FIELD(MinDuration), FIELD(MaxDuration), FIELD(IntroTime), FIELD(PerpPercent), FIELD(Ease),
         FIELD(DurationOffset), FIELD(PositionOffset));
DESCRIBE(BoltBoosterComboAnimSettings, FIELD(MinDuration), FIELD(AdditionalDelayForBoltRegular), FIELD(StartDelay),
         FIELD(LightningsLifetimeAfterAllSpawned), FIELD(LightningsWidth), FIELD(LightningsSpawnRatioOverTime));
DESCRIBE(GoalIconFlySettingsAsset, FIELD(StartDelay), FIELD(AdditionalPerTileDelay), FIELD(FlyDurationFirstSegment),
         FIELD(FlyDurationSecondSegment), FIELD(AnimCurve), FIELD(EndAnimCurve), FIELD(ScaleCurve),
         FIELD(IsMiddlePointInCenterOfScreen), FIELD(RelativeOffset), FIELD(Bend), FIELD(TrailWidth),
         FIELD(StartSoundUid), FIELD(EndSoundUid));
DESCRIBE(M3Settings, FIELD(SwapSpeed), FIELD(WishPatience), FIELD(TapPatience), FIELD(SwipeDistance), FIELD(TapsToFire),
         FIELD(TileFallingSettings), FIELD(ManualMatch), FIELD(AutoMatch), FIELD(ManualMatchWithBoosterFormation),
         FIELD(AutoMatchWithBoosterFormation), FIELD(TileDestroyByBooster), FIELD(FormationTime), FIELD(CatchUpTime),
         FIELD(Gestures), FIELD(TileColors), FIELD(DestroyBusyTimes), FIELD(Shuffle), FIELD(WindDuration),
         FIELD(TornadoDuration), FIELD(GondolaStepTime), FIELD(SkunkHitTime), FIELD(AnimalHopTime),
         FIELD(GondolaFastTime), FIELD(GondolaLongestTime), FIELD(TntExplosionBusyTime), FIELD(TntShakeMechanicsDelay),
         FIELD(TntShakeBoardDuration), FIELD(TukTukCollectionDelay), FIELD(TukTukDestroyDelay),
         FIELD(SlotsPropellerSpawnDelay), FIELD(ScoreMaxRandomTimeOffset), FIELD(BoardCellBackground),
         FIELD(TeleportColors), FIELD(BoardRevealSettings), FIELD(Shakes), FIELD(BoardDimColor),
         FIELD(HintOutlineColor), FIELD(BoosterGlowColor), FIELD(DimTime), FIELD(CellAnimationTime),
         FIELD(ShockwaveRingDelay), FIELD(ShockwaveLimit), FIELD(Hints), FIELD(GridFallAnim), FIELD(IvyDestroyDelay),
         FIELD(SpawnAnticipationDelay), FIELD(SpawnAnticipationWaitTime), FIELD(Rocket), FIELD(TukTuk),
         FIELD(VerticalBooster), FIELD(HorizontalBooster), FIELD(TileCollisionRadius), FIELD(PauseAfterRocketHit),
         FIELD(VerticalBoosterBoardRevealDelay), FIELD(CrossActivationTime), FIELD(TripleCrossPause),
         FIELD(BombBusyTime), FIELD(BombExplosionWaveDelayPerTile), FIELD(BombBombActivationTime), FIELD(BoltBoltPause),
         FIELD(WhirlpoolSpeed), FIELD(DynamiteFuseTime), FIELD(FormationByBoltIntroTime), FIELD(BoltRegularCombo),
         FIELD(BoltBoosterCombo), FIELD(TileSpecialityBoltDelays), FIELD(Propeller), FIELD(PropellerCombo),
         FIELD(FireWorks), FIELD(ReleaseFireWorksSourceTarget), FIELD(ReleaseFireWorksRocketTargetFx),
         FIELD(ShovelTime), FIELD(BalloonStepTime), FIELD(RainIntroTime), FIELD(RainCloudTime), FIELD(RainOutroDelay),
         FIELD(TimeForOneLightning), FIELD(TimeBetweenLightnings), FIELD(DefaultGoalAnimation), FIELD(CustomGoalsAnims),
         FIELD(AppearAnimSettings), FIELD(SkipFlyGoals), FIELD(initialBoosterSpawnDelay), FIELD(FinalTextPause),
         FIELD(BonusTimeTitlePause), FIELD(DelayBetweenCircleAndStars), FIELD(StarWaveEffectTotalTime),
         FIELD(DelayAfterStars), FIELD(TimeForComet), FIELD(TimeBetweenComets), FIELD(CometPace), FIELD(BonusTimePace),
         FIELD(BonusTimePaceGain));

// The gesture lasts as long as the longest of its curves. One without curves lasts 0 seconds.
float TileGestureSettings::Duration() const {
    float longest = 0;
    for (const auto* curve : {&Scale, &Alpha, &Stretch, &Along, &Lift, &Angle, &Flash})
        if (*curve) longest = std::max(longest, (*curve)->Duration());
    return longest;
}

// Solves distance = acceleration * time² / 2 for the time. Both the acceleration and row - height
// are negative, so their quotient is positive: row 4 under height 9 at -40 gives the root of 2 *
// -5 / -40 = 0.25, thus 0.5 seconds. The row must not lie above the height, or the root is taken
// of a negative number. An acceleration of 0 or more means no fall and no time.
float BoardRevealSettings::FallingTime(int row, int height) const {
    return TilesFallingAcceleration < 0 ? std::sqrt(2 * static_cast<float>(row - height) / TilesFallingAcceleration)
                                        : 0;
}

float RunnerSettings::DistanceAfter(float seconds) const {
    // Until the delay is over this is 0, and the runner waits at its Offset.
    const float running = std::max(seconds - AnticipationDelay, 0.0f);
    // The sign of Acceleration is dropped here and in TimeTo; the two must treat it alike to stay
    // each other's inverse.
    return Offset + Speed * running + std::abs(Acceleration) * running * running / 2;
}

float RunnerSettings::TimeTo(float distance) const {
    const float way = distance - Offset;
    // Whatever lies at the start or behind it counts as reached the moment the runner sets off.
    if (way <= 0) return AnticipationDelay;
    // The quadratic formula, written so that it never divides by the acceleration: with 0 it
    // becomes way / Speed. Speed 2, acceleration 6 and way 5 give 10 / (2 + 8) = 1 second, and
    // DistanceAfter agrees with 2 + 3 = 5. Speed must be above 0, or without acceleration this
    // would be 0 in the divisor.
    return AnticipationDelay + 2 * way / (Speed + std::sqrt(Speed * Speed + 2 * std::abs(Acceleration) * way));
}

float FlightSettings::GetFlightDuration(float distanceInCells) const {
    // Grows evenly with the distance; from Grid::MaxDistance on, it stays at MaxDuration.
    return engine::Lerp(MinDuration, MaxDuration, engine::Clamp01(distanceInCells / Grid::MaxDistance));
}

Vec2 GoalIconFlySettingsAsset::PlaceAt(float seconds, Vec2 from, Vec2 to, Vec2 centre) const {
    // Points away from the target: with from.x = 2 and to.x = 8 it is -1, so a RelativeOffset of
    // (1, 2) first swings the item one cell to the left and two up. A target straight above or
    // below counts as lying to the left.
    const float away = from.x < to.x ? -1.0f : 1.0f;
    const Vec2 middle = IsMiddlePointInCenterOfScreen ? centre : from + RelativeOffset * Vec2{away, 1};
    // With a first segment of 0 seconds this is skipped, and the flight begins at the middle
    // point.
    if (seconds < FlyDurationFirstSegment)
        return engine::Lerp(from, middle, AnimCurve.AtShare(engine::InverseLerp(0, FlyDurationFirstSegment, seconds)));
    const float share = engine::InverseLerp(FlyDurationFirstSegment, TotalDuration(), seconds);
    // Bend changes its sign with the side of the target, so that flights to the left and to the
    // right mirror each other.
    return Arc{middle, to, -away * Bend}.At(EndAnimCurve.AtShare(share));
}

// --- Looking up ---

template <class Key, class Value>
static const Value& Find(const base::OrderedMap<Key, Value>& map, const Key& key, const Value& otherwise) {
    // What comes back is a reference into the map or to otherwise itself, so neither may be a
    // temporary that dies before the caller is done with it.
    const auto found = map.find(key);
    return found == map.end() ? otherwise : found->second;
}

template <class Key, class Value>
static const Value& Find(const base::OrderedMap<Key, Value>& map, const Key& key) {
    // Static, because a reference to it is returned. There is one for each pair of key and value
    // types; for a float it is 0.
    static const Value nothing{};
    return Find(map, key, nothing);
}

const TileDestroySettings& M3Settings::GetMatchSetting(bool manual, bool boosterFormation) const {
    if (boosterFormation) return manual ? ManualMatchWithBoosterFormation : AutoMatchWithBoosterFormation;
    return manual ? ManualMatch : AutoMatch;
}

const TileGestureSettings& M3Settings::GetGesture(TileGesture gesture) const { return Find(Gestures, gesture); }

engine::Color M3Settings::GetTileColor(TileKinds kind) const { return Find(TileColors, kind); }

const ShakeSettings& M3Settings::GetShakeParams(ShakeSettingsType type) const {
    // Tries the type itself, then ClearBoard. If that is missing too, the shake is an empty one
    // with amplitude 0.
    return Find(Shakes, type, Find(Shakes, ShakeSettingsType::ClearBoard));
}

float M3Settings::GetBoltDelayForTileSpecialty(TileSpeciality speciality) const {
    return Find(TileSpecialityBoltDelays, speciality);
}

float M3Settings::GetDestroyBusyTime(TileSpeciality speciality) const { return Find(DestroyBusyTimes, speciality); }

const GoalIconFlySettingsAsset& M3Settings::GetSettinsForGoal(GoalType goal) const {
    // The map is keyed by the text of the goal, so an entry counts only if its name matches what
    // ToText gives.
    return Find(CustomGoalsAnims, base::ToText(goal), DefaultGoalAnimation);
}

const GoalIconFlySettingsAsset& M3Settings::GetAppearFlySetting(TileAsset asset) const {
    // Three steps: the asset's own entry, then the one under Undefined, then DefaultGoalAnimation.
    return Find(AppearAnimSettings, asset, Find(AppearAnimSettings, TileAsset::Undefined, DefaultGoalAnimation));
}

bool M3Settings::IsGoalFlyingAllowed(GoalType goal) const {
    // Goals fly unless they are listed, so an empty list lets all of them fly.
    return std::find(SkipFlyGoals.begin(), SkipFlyGoals.end(), base::ToText(goal)) == SkipFlyGoals.end();
}

void M3Settings::ApplyTo(SimulationSettings& rules) const {
    rules.PauseAfterRocketHit = 0;  // the cell stays closed for so long anyway, and what it held sets off at once
    rules.FormationByBoltIntroTime = FormationByBoltIntroTime;
    rules.BoltRegularMinDuration = BoltRegularCombo.MinDuration;
    // The extra delay is taken from BoltRegularCombo; the field of that name in BoltBoosterCombo
    // is not passed on.
    rules.AdditionalDelayForBoltRegular = BoltRegularCombo.AdditionalDelayForBoltRegular;
    rules.BoltBoosterMinDuration = BoltBoosterCombo.MinDuration;
}

// --- The file ---

std::vector<std::string> M3Settings::Mistakes() const {
    std::vector<std::string> mistakes;
    // Collects every broken rule rather than stopping at the first, so that one run shows them
    // all.
    const auto need = [&](bool holds, const char* what) {
        if (!holds) mistakes.emplace_back(what);
    };
    const auto& falling = TileFallingSettings;
    need(falling.StartFallingSpeed < 0 && falling.MaxFallingSpeed < 0, "both falling speeds must be below 0");
    // Speeds are negative, hence the minus. If LongestStep were 0.04 seconds, a speed of -20 would
    // move a tile 0.8 cells and pass, while -30 would move it 1.2 and be reported.
    need(-falling.MaxFallingSpeed * TileTickPlayer::LongestStep < 1, "tiles may not fall a whole cell in one step");
    need(SwapSpeed > 0 && WhirlpoolSpeed > 0 && Shuffle.UnitsPerSecond > 0,
         "swaps, whirlpools and shuffles need a speed");
    // RunnerSettings::TimeTo divides by a sum that may be 0 without a speed.
    for (const RunnerSettings* runner : {&Rocket, &TukTuk, &VerticalBooster, &HorizontalBooster})
        need(runner->Speed > 0, "what runs along a line needs a speed");
    need(!BoardCellBackground.empty() && !TeleportColors.empty(), "the floor needs its pictures and colours");
    return mistakes;
}

// Shared by Use and Get. Null means that the next Get loads the asset.
static std::shared_ptr<const M3Settings> inUse;

// References from an earlier Get stay valid only while somebody still holds the old settings, so
// call this before others start to use them.
void M3Settings::Use(std::shared_ptr<const M3Settings> settings) { inUse = std::move(settings); }

const M3Settings& M3Settings::Get() {
    // Settings that came through Use are returned as they are, without a run of Mistakes.
    if (inUse) return *inUse;
    inUse = engine::Asset<M3Settings>("M3Settings").Share();
    // Mistakes are only logged, once per loading; the settings are used all the same.
    for (const std::string& mistake : inUse->Mistakes()) base::LogError("M3Settings: {}", mistake);
    return *inUse;
}

}  // namespace Zelk
