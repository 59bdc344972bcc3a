/*
 * Sends things along an arc to a target and plays their landing. FlyTo reckons path and time,
 * announces the flight under its id to Ticks().Objects, and returns the seconds until arrival. A
 * carried booster lands by a wait of that length, whereas propellers and fireworks have an
 * explosion action of their own that calls Land. The skunk's throw does without FlyTo and holds
 * its cells for the time instead.
 */
#include "match3/playback/ActionViews.h"
#include "match3/view/Arc.h"
#include "ui/audio/AudioProxy.h"

// What flies to a target: propellers, fireworks, and what skunks send.
namespace Zelk {

using engine::Vec2;

// Its hits wait until it is there. Without a target it leaves over the top.
float ActionViews::FlyTo(const Flight& flight) const {
    const FlightSettings& settings = flight.settings;
    const Vec2 size{static_cast<float>(_turn.Shown().Width), static_cast<float>(_turn.Shown().Height)};
    const bool hasTarget = flight.target != Coords::OutOfGrid;
    // Index 0 is moved by -PositionOffset, 1 not at all and 2 by +PositionOffset; each later one
    // also takes DurationOffset longer.
    const Vec2 shift{settings.PositionOffset * static_cast<float>(flight.index - 1), 0};
    const Vec2 from = flight.from + shift;
    const Vec2 to = (hasTarget ? MiddleOfTileAt(flight.target) : Vec2{from.x, size.y + 4}) + shift;
    const float flying =
        settings.GetFlightDuration((to - from).Length()) + settings.DurationOffset * static_cast<float>(flight.index);
    // Over the middle of the board, where there is room; those that start together fan out.
    const Vec2 way = to - from, inwards = Board().GetCenter() - (from + to) / 2;
    // The sign of the cross product tells on which side of the way the middle lies. From (0, 0) to
    // (0, 8) with the middle at (4, 4) it is -32, so index 0 gets side -1 and index 1 gets 1.
    // Index 2 is on the side of 0 again, with half the bend, since 2 / 2 is added to the divisor.
    const float side = (way.x * inwards.y - way.y * inwards.x >= 0) == (flight.index % 2 == 0) ? 1.0f : -1.0f;
    const float bend = side * settings.PerpPercent / static_cast<float>(1 + flight.index / 2);
    const Arc arc = Arc{from, to, bend}.KeptWithin({-1, -1, size.x + 1, size.y + 2});

    const float seconds = settings.IntroTime + flying;
    Ticks().Objects.Launch(flight.id);
    // A flight without a target is launched too, but no cell is told to expect it.
    if (hasTarget) Ticks().Objects.Expect(flight.id, flight.target, seconds);
    // The share starts when the intro is over: with an intro of 0.5 and 1 second of flying, it is
    // 0.5 at time 1. settings is taken by reference and must outlive the flight; the Flight itself
    // need not.
    const auto place = [arc, &settings, seconds](float time) {
        return arc.At(settings.Ease.AtShare(engine::InverseLerp(settings.IntroTime, seconds, time)));
    };
    Fx().Fly(flight.effect, place, {.duration = seconds, .picture = flight.picture});
    Events().Haptic(ImpactPreset::LightImpact);
    return seconds;
}

void ActionViews::Land(FxType effect, Coords target, const char* sound) const {
    Fx().Spawn(effect, MiddleOfTileAt(target));
    Board().Shockwave(target, 0, 0.7f, 2);
    AudioProxy::PlaySound(sound);
    Events().QueuedHaptic(ImpactPreset::LightImpact, HapticSource(target));
}

void ActionViews::Show(const ActionPropellerFlight& action, const Cells& cells) const {
    // Only the first of a combo waits for the reels. A negative index does not wait, and counts as
    // 0 for the path.
    const bool waitsForReels = action.SpawningFromSlotsTile && action.PropellerComboIndex == 0;
    _turn.After(waitsForReels ? Settings().SlotsPropellerSpawnDelay : 0, [*this, &action, cells] {
        FlyTo({FxType::PropellerFlight, Settings().Propeller, action.PropellerId, PointOf(action.SourceCoords),
               action.TargetCoords, std::max(action.PropellerComboIndex, 0)});
        AudioProxy::PlaySound("PropellerStartFly");
    });
    // Two have become three.
    if (action.PropellerComboIndex == 2)
        Fx().Spawn(FxType::BoostRevealExplosion, ComboPlace(action.SourceCoords), {.scale = 1.8f});
}

// The other booster hangs beneath it, and goes off where it is dropped.
void ActionViews::Show(const ActionPropellerComboFlight& action, const Cells& cells) const {
    const std::string carried = TileResourceSelector::GetBoosterSprite(action.OtherTileSpec);
    const float seconds = FlyTo({FxType::PropellerComboFlight, Settings().PropellerCombo, action.PropellerId,
                                 ComboPlace(action.PropellerCoords), action.TargetCoords, 0, carried});
    AudioProxy::PlaySound("PropellerStartFly");
    // The places they left are free at once, but a cell that is also the target stays with the
    // action until the landing.
    for (const Coords cell : {action.PropellerCoords, action.OtherCoords})
        if (cell != Coords(action.TargetCoords)) cells->Release(cell);
    if (Coords(action.TargetCoords) == Coords::OutOfGrid) return;
    _turn.After(seconds, [*this, &action, cells] {
        Land(FxType::PropellerDestroy, action.TargetCoords, "PropellerLand");
        if (action.OtherTileSpec != TileSpeciality::Bomb) Shake(ShakeSettingsType::Bomb);
    });
}

void ActionViews::Show(const ActionPropellerExplosion& action, const Cells&) const {
    Land(FxType::PropellerDestroy, action.TargetCoords, "PropellerLand");
}

void ActionViews::Show(const ActionFireWorksFlight& action, const Cells&) const {
    // The source cell stays taken for a set time, however long the rocket flies.
    Ticks().Objects.Occupy(action.SourceCoords, Settings().ReleaseFireWorksSourceTarget);
    FlyTo({FxType::FireWorksFlight, Settings().FireWorks, action.FireWorksId, PointOf(action.SourceCoords),
           action.TargetCoords, action.FireWorksIndex});
    AudioProxy::PlaySound("FireworksRocketStartFly");
}

void ActionViews::Show(const ActionFireWorksExplosion& action, const Cells&) const {
    Ticks().Objects.Occupy(action.TargetCoords, Settings().ReleaseFireWorksRocketTargetFx);
    Land(FxType::FireWorksDestroy, action.TargetCoords, "FireworksRocketLand");
}

void ActionViews::Show(const ActionPlaySkunkHit& action, const Cells& cells) const {
    TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.SkunkPos);
    if (!view || Coords(action.TargetCoords) == Coords::OutOfGrid) return;
    const float seconds = Settings().SkunkHitTime;
    const Arc arc{PointOf(action.SkunkPos), PointOf(action.TargetCoords), 0.3f};
    view->Play("Attack");
    Fx().Fly(FxType::SkunkAttack, [arc, seconds](float time) { return arc.At(time / seconds); }, {.duration = seconds});
    // No id is announced for this throw, so the hold alone makes the cells wait until it arrives.
    _turn.Hold(cells, seconds);
}

}  // namespace Zelk
