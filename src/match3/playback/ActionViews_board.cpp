/*
 * Plays what reaches the board from outside: the two items, the super boost with its rain and
 * lightning, the comets and cheers at the end of a level, and signals to the level around. An
 * effect starts first, and what it brings about is put on the turn with _turn.After for the moment
 * it arrives. Such a closure mostly copies *this, which is no more than a reference to the turn
 * and a place, so it does not need this object to live on. It may carry cells without using them,
 * so that this copy of the handle lasts until the closure is gone.
 */
#include "base/Random.h"
#include "engine/ui/RectTransform.h"
#include "match3/playback/ActionViews.h"
#include "match3/view/Arc.h"
#include "ui/audio/AudioProxy.h"

// What comes from outside the board, and what the level around it hears.
namespace Zelk {

using engine::Vec2;

// --- Items ---

void ActionViews::Show(const ActionItemShovel& action, const Cells& cells) const {
    AudioProxy::PlaySound("ShovelStart");
    Fx().Spawn(FxType::Shovel, PointOf(action.TargetCoords), {.duration = Settings().ShovelTime});
    // Nothing below releases these cells by name; the copy of the handle in the closure lasts
    // until the shovel hits.
    cells->HoldAll();
    _turn.After(Settings().ShovelTime, [*this, target = Coords(action.TargetCoords), cells] {
        AudioProxy::PlaySound("ShovelHit");
        Events().Haptic(ImpactPreset::MediumImpact);
        Fx().Spawn(FxType::PropellerDestroy, PointOf(target));
        Board().Shockwave(target, 0, 0.9f, 3);
    });
}

// It visits its cells in turn, and each is hit as it comes by.
void ActionViews::Show(const ActionItemBalloon& action, const Cells& cells) const {
    // An empty list must stop here: last would be -1, and std::clamp is undefined when its upper
    // bound is below the lower.
    if (action.CoordsList.IsEmpty()) return;
    const float step = Settings().BalloonStepTime;
    const auto way = [stops = action.CoordsList, step](float time) {
        // The first step is spent at the first stop, then each step leads to the next. With three
        // stops, at 2.5 steps, at is 1 and share 0.5: halfway from the second to the third. From 3
        // steps on, both ends are the last stop.
        const int last = stops.Count() - 1, at = std::clamp(static_cast<int>(time / step) - 1, 0, last);
        const float share = engine::Clamp01(time / step - static_cast<float>(at + 1));
        return engine::Lerp(PointOf(stops[at]), PointOf(stops[std::min(at + 1, last)]),
                            engine::Eased(engine::Ease::InOutCubic, share));
    };
    // One step more than there are stops: the wait at the first and the rest at the last.
    Fx().Fly(FxType::Balloon, way, {.duration = step * static_cast<float>(action.CoordsList.Count() + 1)});
    float seconds = 0;
    // seconds grows before it is used, so the first cell is released after one step and the third
    // after three, just as the balloon reaches them.
    for (const Coords cell : action.CoordsList) _turn.After(seconds += step, [cells, cell] { cells->Release(cell); });
}

// --- The super boost and its rain ---

void ActionViews::Show(const ActionSuperBoostTitle&, const Cells&) const {
    Events().SuperBoostTitle();
    Events().Haptic(ImpactPreset::MediumImpact);
    AudioProxy::PlaySound("SuperBoost");
}

void ActionViews::Show(const ActionStartRain&, const Cells& cells) const {
    constexpr float longest = 15;
    Events().CharacterAnimation(Match3CharacterAnim::RainIntro);
    // Set down before the loop starts, so that sound and rain also end in a turn that never comes
    // to an ActionEndRain.
    _turn.Finally([&fx = Fx()] {
        AudioProxy::StopSound("RainLoop");
        fx.Stop(FxType::Rain);
    });
    _turn.After(Settings().RainIntroTime, [*this] {
        AudioProxy::PlaySound("UmbrellaOpen");
        AudioProxy::PlaySound("RainLoop", true);
        Fx().Spawn(FxType::Rain, {Board().GetCenter().x, static_cast<float>(_turn.Shown().Height)},
                   {.duration = longest});
        Dim(true);
        Events().RainStarted();
    });
    // Outlasts the wait above by RainCloudTime, so the cells stay held while the rain begins.
    _turn.HoldAll(cells, Settings().RainIntroTime + Settings().RainCloudTime);
}

void ActionViews::Show(const ActionLightning& action, const Cells& cells) const {
    // Offset counts intervals: 0 strikes at once, 3 after three of them, and a negative one is
    // taken as 1.
    const float delay = Settings().TimeBetweenLightnings * static_cast<float>(action.Offset < 0 ? 1 : action.Offset);
    const float lifetime = Settings().TimeForOneLightning;
    const Vec2 target = PointOf(action.Coords);
    const Vec2 sky{base::Random::Shared().Range(0.0f, static_cast<float>(_turn.Shown().Width - 1)),
                   static_cast<float>(_turn.Shown().Height)};
    const LightningBoltEffect::Bolt bolt{
        sky,          target,  Settings().GetTileColor(TileKinds::Blue), Settings().BoltBoosterCombo.LightningsWidth,
        lifetime / 2, lifetime};
    _turn.After(delay, [&fx = Fx(), bolt] { fx.SpawnLightning(bolt); });
    // Counted from now like the bolt itself, hence delay once more. The copy of cells lasts until
    // the hit.
    _turn.After(delay + bolt.reachTime, [*this, target, cells] {
        Fx().Spawn(FxType::LightningHit, target);
        AudioProxy::PlaySound("LightningHit");
        Events().Haptic(ImpactPreset::MediumImpact);
    });
}

void ActionViews::Show(const ActionEndRain&, const Cells&) const {
    AudioProxy::StopSound("RainLoop");
    AudioProxy::PlaySound("SuperBoostEnd");
    Fx().Stop(FxType::Rain);
    Dim(false);
    // A tween owned by the board, not _turn.After, so this wait is not one of the turn's. Its
    // closure has the events alone and goes through neither this object nor the turn.
    engine::Tween::Wait(Settings().RainOutroDelay).SetOwner(&Board()).OnComplete([&events = Events()] {
        events.CharacterAnimation(Match3CharacterAnim::RainOutro);
    });
}

void ActionViews::Show(const ActionUseSuperBoost& action, const Cells& cells) const {
    // Without a cell nothing is played, not even the event.
    if (!action.Coords) return;
    Events().UseSuperBoost(*action.Coords);
    cells->HoldAll();
    SendComet(*action.Coords, cells);
}

// --- The end of a level ---

void ActionViews::SendComet(Coords target, const Cells& cells) const {
    const float seconds = Settings().TimeForComet;
    const auto& source = Board().CometSource;
    const Vec2 from = source && source->Rect()
                          ? Board().FromWorldPosition(source->Rect()->WorldCentre().Xy())
                          : Vec2{Board().GetCenter().x, static_cast<float>(_turn.Shown().Height + 2)};
    const Arc arc{from, PointOf(target), -0.25f};
    AudioProxy::PlaySound("CometStart");
    Fx().Spawn(FxType::CometStart, from);
    // InQuad squares the share: at half the time the comet is at a quarter of its arc, and it is
    // fastest when it strikes.
    Fx().Fly(FxType::Comet,
             [arc, seconds](float time) { return arc.At(engine::Eased(engine::Ease::InQuad, time / seconds)); },
             {.duration = seconds});
    _turn.After(seconds, [*this, target, cells] {
        AudioProxy::PlaySound("CometEnd");
        Events().QueuedHaptic(ImpactPreset::MediumImpact, HapticSource(target));
        Fx().Spawn(FxType::CometExplosion, PointOf(target));
        // Asked on arrival, not at the start, since the dimming may change while the comet flies.
        if (Board().Floor().dim > 0) Board().MoveGlassBehind(target);
    });
}

// The next one sets off while this one still flies.
void ActionViews::Show(const ActionComet& action, const Cells& cells) const {
    Events().CometStarted(action.TargetCoords);
    SendComet(action.TargetCoords, cells);
    cells->HoldAll();
    _turn.After(Settings().TimeBetweenComets, [cells] { cells->LetOthersPass(); });
}

void ActionViews::Show(const ActionVictory& action, const Cells& cells) const {
    constexpr float lastTick = 0.15f;  // is seen before all others cheer
    cells->HoldAll();
    // action is taken by reference, so it must still be there after the wait. The timed hold
    // starts only then: lastTick and FinalTextPause add up.
    _turn.After(lastTick, [*this, &action, cells] {
        Celebrate(action);
        _turn.Hold(cells, Settings().FinalTextPause);
    });
}

void ActionViews::Celebrate(const ActionVictory& action) const {
    constexpr int nearLoss = 3;
    Events().Victory(action);
    AudioProxy::PlaySound("AllGoalsDone");
    Events().Voiceover(action.RemainingMoves < nearLoss ? M3SpecialVoiceovers::LevelWonNearLoss
                                                        : M3SpecialVoiceovers::LevelWon);
    // The tiles cheer, from the left to the right.
    for (TileView* view : Tiles().GetAllTileViews()) {
        const Vec2 place = view->Motion.Position();
        // Height counts half as much as width, so the wave leans. On a board of 8 by 8 a tile at
        // (4, 4) has the share (4 + 2) / (8 + 4) = 0.5 and cheers after a quarter of
        // FinalTextPause.
        const float share =
            (place.x + place.y / 2) / static_cast<float>(_turn.Shown().Width + _turn.Shown().Height / 2);
        if (CanTileHaveAnimatedReactions(view->ShownTile()))
            view->Animator.Play(TileGesture::Cheer, {.delay = share * Settings().FinalTextPause / 2});
    }
}

// The title has left before anything else happens.
void ActionViews::Show(const ActionBonusTimeTitle&, const Cells& cells) const {
    Events().BonusTime();
    Events().Haptic(ImpactPreset::MediumImpact);
    AudioProxy::PlaySound("BonusTimePopup");
    cells->HoldAll();
    _turn.After(Settings().BonusTimeTitlePause, [*this, cells] {
        Events().CharacterAnimation(Match3CharacterAnim::Celebration_BonusTime);
        _turn.SetPace(Settings().BonusTimePace, Settings().BonusTimePaceGain);
    });
}

void ActionViews::Show(const ActionStarWave&, const Cells& cells) const {
    const Vec2 middle = Board().GetCenter();
    const float start = Settings().DelayBetweenCircleAndStars, seconds = Settings().StarWaveEffectTotalTime;
    Fx().Spawn(FxType::CircleWave, middle);
    for (const Coords cell : _turn.Shown().ExistingCells()) {
        // The distance from the origin to the middle counts as 1. With the middle at (4, 4), a
        // cell at (4, 0) has the share 4 / 5.66, about 0.71, so the stars spread outwards behind
        // the circle.
        const float share = engine::InverseLerp(0, middle.Length(), (PointOf(cell) - middle).Length());
        _turn.After(start + share * seconds, [&fx = Fx(), cell] { fx.Spawn(FxType::TileStar, PointOf(cell)); });
    }
    // A star with share 1 comes at start + seconds; the hold outlasts it by DelayAfterStars.
    _turn.HoldAll(cells, start + seconds + Settings().DelayAfterStars);
}

// It is dark for the comets, which are worth looking at. What they have brought is seen for a moment before it goes
// off.
void ActionViews::Show(const ActionDimBoard& action, const Cells& cells) const {
    Dim(action.DimValue);
    if (action.DimValue) return _turn.SetPace(Settings().CometPace, 0);
    constexpr float look = 0.2f;
    // The pace goes back to 1 before the look is scheduled, and the pace of the bonus time returns
    // only after it.
    _turn.SetPace(1, 0);
    cells->HoldAll();
    _turn.After(look, [*this, cells] { _turn.SetPace(Settings().BonusTimePace, Settings().BonusTimePaceGain); });
}

// --- Pauses, shakes, and what others hear ---

void ActionViews::Show(const ActionRealtimePause& action, const Cells& cells) const {
    _turn.HoldAll(cells, action.Pause);
}

void ActionViews::Show(const ActionTweenShakeBoard& action, const Cells&) const { Shake(action.ShakeSettingsType); }

void ActionViews::Show(const ActionPureHapticFeedback& action, const Cells&) const { Events().Haptic(action.Type); }

void ActionViews::Show(const ActionPowerUpVoiceover&, const Cells&) const {
    Events().Voiceover(M3SpecialVoiceovers::PowerUpCombine);
}

void ActionViews::Show(const ActionCharacterAnimationPlay& action, const Cells&) const {
    Events().CharacterAnimation(action.Anim);
}

}  // namespace Zelk
