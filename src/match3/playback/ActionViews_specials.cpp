/*
 * Shows line clearers, bombs, colour bombs and their pairings by turning recorded actions into
 * effects, sounds, shakes and times at which cells are hit. Ticks().Objects ties the picture to
 * the hits: Expect gives the moment at which an effect reaches a cell, Occupy keeps a cell busy
 * for a while, and Arrive reports something that has just come. Runners get their times from Run
 * and board-wide waves from Flood, and both depend on the id having been launched first. Pairings
 * that charge up play their first effect at once and leave the rest to _turn.After. Colour bombs
 * paired with a tile or booster share ChargeColorBomb for the charge and Strike for each bolt.
 */
#include "match3/playback/ActionViews.h"
#include "match3/rules/M3Constants.h"
#include "ui/audio/AudioProxy.h"

// Lines, bombs and colour bombs, alone and in pairs. Each effect has the id by which its hits wait for it.
namespace Zelk {

using engine::Vec2;

// Hides the view alone; the tile stays on the shown board, so later lookups by cell still find it.
// A cell without a view is passed over.
void ActionViews::HideTileAt(Coords cell) const {
    if (TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), cell)) view->Animator.Hide();
}

// --- What runs along a line ---

void ActionViews::Run(const Runner& runner, Coords from, CardinalDirections direction) const {
    // Added to the length of the path below: with six cells from the start to the edge, the flight
    // lasts TimeTo(11).
    constexpr float beyond = 5;  // cells past the board, so that it leaves the screen
    const Coords step = CardinalDirectionsHelper::ToXY(direction);
    const RunnerSettings& settings = runner.settings;
    int length = 0;
    // Holes inside the grid do not stop the runner: they count towards the length and get their
    // Expect too, but are not occupied. A zero step would never leave the grid, so it skips the
    // loop.
    for (Coords at = from; step != Coords::Zero && !_turn.Shown().IsOutsideGridBounds(at.X, at.Y);
         at = at + step, length++) {
        const Cell* cell = _turn.Shown().GetCell(at);
        // What a colour bomb has just made goes off by itself, and may fall until then.
        const bool closes = cell && !(cell->HasTile() && cell->Tile.Origin.CreatorType == Creator::ColorBombCombo);
        // Taken to the near side of the tile and not to its middle, so the hit comes as the runner
        // touches it. The third cell has length 2 and is hit at TimeTo(2 - TileCollisionRadius).
        const float seconds = settings.TimeTo(static_cast<float>(length) - Settings().TileCollisionRadius);
        Ticks().Objects.Expect(runner.id, at, seconds, closes);
        if (closes) Ticks().Objects.Occupy(at, seconds + Settings().PauseAfterRocketHit);
    }
    // The same settings give the times above and the place here; a speed changed in just one of
    // them would part the hits from the picture. They are held by reference, so they must outlive
    // the flight.
    const auto way = [begin = PointOf(from), ahead = PointOf(step), &settings](float time) {
        return begin + ahead * settings.DistanceAfter(time);
    };
    Fx().Fly(runner.effect, way,
             {.angle = runner.isTurned ? engine::Degrees(std::atan2(PointOf(step).y, PointOf(step).x)) : 0,
              .duration = settings.TimeTo(static_cast<float>(length) + beyond),
              .picture = runner.picture});
}

// All arms share one RocketId and start from the same cell, so that cell is expected once for each
// arm. Launch has to come before the arms are run.
void ActionViews::LaunchRockets(const ActionLinebreakers& action) const {
    Ticks().Objects.Launch(action.RocketId);
    for (const auto& arm : action.Distances)
        Run({FxType::LineBreaker, Settings().Rocket, action.RocketId}, action.Coords, arm.Direction);
    AudioProxy::PlaySound(action.Distances.Count() > 2 ? "CrossBreaker" : "LineBreaker");
    Events().Haptic(ImpactPreset::MediumImpact);
}

// Two line breakers first spin into a cross.
void ActionViews::Show(const ActionLinebreakers& action, const Cells& cells) const {
    // One or two arms are a single line breaker and leave at once. More arms are a cross: the
    // tiles of the player's input are hidden, every cell is held, and the rockets wait for the
    // spin to end.
    if (action.Distances.Count() <= 2) return LaunchRockets(action);
    const float seconds = Settings().CrossActivationTime;
    for (const Coords cell : _turn.Record().Input.AffectedCoordinates()) HideTileAt(cell);
    Fx().Spawn(FxType::DoubleLineBreaker, PointOf(action.Coords), {.duration = seconds});
    AudioProxy::PlaySound("BoosterCharge");
    cells->HoldAll();
    // The action is captured by reference and must still exist when the spin is over. The copy of
    // cells is not read here, but it lives as long as the callback does.
    _turn.After(seconds, [*this, &action, cells] {
        LaunchRockets(action);
        Fx().Spawn(FxType::BoostRevealExplosion, PointOf(action.Coords), {.scale = 1.6f});
        Board().Shockwave(action.Coords, 0, 0.7f, 3);
    });
}

// The bomb and the line breaker circle each other and burst; the rockets are actions of their own.
void ActionViews::Show(const ActionTripleCross& action, const Cells& cells) const {
    const float seconds = Settings().TripleCrossPause;
    Fx().Spawn(FxType::BombLinebreakerCombine, PointOf(action.Coords), {.duration = seconds});
    AudioProxy::PlaySound("BoosterCharge");
    cells->HoldAll();
    // No rocket is launched here, unlike in the cross above. The place is copied out, so this
    // callback does not need the action itself.
    _turn.After(seconds, [*this, at = Coords(action.Coords), cells] {
        AudioProxy::PlaySound("TripleCrossBreaker");
        Fx().Spawn(FxType::TripleLineBreaker, PointOf(at));
        Board().Shockwave(at, 1);
        Shake(ShakeSettingsType::Bomb);
    });
}

// The tile's view is hidden because a picture in its colour makes the run in its place; without
// that it would be seen twice.
void ActionViews::Show(const ActionMoveTukTuk& action, const Cells&) const {
    const std::string picture =
        Tiles().Resources.FillIn("tuk_tuk_{colour}", {.colour = static_cast<TileKinds>(action.TuktukColor)});
    HideTileAt(action.Coords);
    Ticks().Objects.Launch(action.TuktukId);
    Run({FxType::TukTukEffect, Settings().TukTuk, action.TuktukId, picture}, action.Coords, action.Direction);
    Shake(ShakeSettingsType::TukTuk);
    AudioProxy::PlaySound("TukTukMove");
}

void ActionViews::Show(const ActionMoveDirectionalBooster& action, const Cells&) const {
    // Any direction other than N gets the horizontal look, settings, shake and sound. The last
    // value given to Run is isTurned: false keeps the angle at 0, whichever way the booster goes.
    const bool isVertical = action.Direction == CardinalDirections::N;
    Ticks().Objects.Launch(action.BoosterId);
    Run({isVertical ? FxType::VerticalBooster : FxType::HorizontalBooster,
         isVertical ? Settings().VerticalBooster : Settings().HorizontalBooster,
         action.BoosterId,
         {},
         false},
        action.Coords, action.Direction);
    Shake(isVertical ? ShakeSettingsType::VerticalBooster : ShakeSettingsType::HorizontalBooster);
    AudioProxy::PlaySound(isVertical ? "VerticalBooster" : "HorizontalBooster");
    if (!isVertical) return;
    // The panel is put away for the vertical booster alone. Each hiding needs the showing below,
    // or the panel stays away.
    Events().BottomPanelShown(false);
    // Also when the turn is cut short.
    engine::Tween::Wait(Settings().VerticalBoosterBoardRevealDelay).SetOwner(&Board()).OnComplete([&events = Events()] {
        events.BottomPanelShown(true);
    });
}

// --- Blasts ---

void ActionViews::Show(const ActionSmallCrossExplosion& action, const Cells&) const {
    // One effect is spawned for each direction in the set, turned to point along it: a way of (0,
    // 1) gives 90 degrees and (-1, 0) gives 180.
    for (const CardinalDirections arm : CardinalDirectionsHelper::SplitIntoSingleDirections(action.DirsToInclude)) {
        const Vec2 way = PointOf(CardinalDirectionsHelper::ToXY(arm));
        Fx().Spawn(FxType::SmallCrossExplosion, PointOf(action.Coords),
                   {.angle = engine::Degrees(std::atan2(way.y, way.x))});
    }
    Board().Shockwave(action.Coords, 0, 0.5f, 2);
}

// From its middle outwards, and all around gives way.
void ActionViews::Show(const ActionBomb& action, const Cells&) const {
    Ticks().Objects.Launch(action.BombId);
    for (int x = -action.Radius; x <= action.Radius; x++)
        for (int y = -action.Radius; y <= action.Radius; y++) {
            // The square has sides of 2 * Radius + 1 cells and is not clipped to the board here.
            // The delay grows with the straight distance: at radius 2 the middle is hit at 0 and a
            // corner after about 2.83 times the delay per tile. The busy time grows half as fast.
            const Coords cell = Coords(action.Coords) + Coords(x, y);
            const float seconds = Settings().BombExplosionWaveDelayPerTile * PointOf({x, y}).Length();
            Ticks().Objects.Expect(action.BombId, cell, seconds);
            Ticks().Objects.Occupy(cell, Settings().BombBusyTime + seconds / 2);
        }
    // The effect is drawn for five by five cells.
    Fx().Spawn(FxType::DoubleBomb, PointOf(action.Coords), {.scale = static_cast<float>(2 * action.Radius + 1) / 5});
    Board().Shockwave(action.Coords, action.Radius);
    AudioProxy::PlaySound("SquareBomb");
    // A bomb larger than the default shakes hardest. A default one set off by another bomb or by a
    // colour bomb's removal gives just a haptic, and one without a hit counts as set off alone.
    if (action.Radius > M3Constants::DefaultBombRadius)
        Shake(ShakeSettingsType::BombBomb);
    else if (action.Hit && HasAny(action.Hit->DamageSource, DamageSource::AnyBomb | DamageSource::RemoveColorTiles))
        Events().Haptic(ImpactPreset::HeavyImpact);  // one of many: the board shakes already
    else
        Shake(ShakeSettingsType::Bomb);
}

// They melt into one, which swells until it can hold no more.
void ActionViews::Show(const ActionBombBombCombine& action, const Cells& cells) const {
    HideTileAt(action.FromCoord);
    HideTileAt(action.TargetCoord);
    Fx().Spawn(FxType::BombBombCombine, PointOf(action.TargetCoord), {.duration = Settings().BombBombActivationTime});
    AudioProxy::PlaySound("BombFuse");
    _turn.HoldAll(cells, Settings().BombBombActivationTime);
}

// A wave over the whole board; each cell goes as it comes by, and nothing falls before it has passed them all.
float ActionViews::Flood(int id, Vec2 middle, const CellSet& cells, float delay) const {
    // Returns when the last of the given cells is reached, counted from now with the delay
    // included. At a speed of 10, a cell 5 away with a delay of 0.5 is hit at 1.0. With no cells
    // the result is 0, whatever the delay, though the effect still plays.
    Ticks().Objects.Launch(id);
    float longest = 0;
    for (const Coords cell : cells) {
        const float seconds = delay + (PointOf(cell) - middle).Length() / Settings().WhirlpoolSpeed;
        Ticks().Objects.Expect(id, cell, seconds);
        longest = std::max(longest, seconds);
    }
    // Every existing cell is kept busy, not just those to be hit, and all until the same moment.
    // So this has to follow the loop that finds the longest time.
    for (const Coords cell : _turn.Shown().ExistingCells()) Ticks().Objects.Occupy(cell, longest);
    _turn.After(delay, [*this, middle] {
        Fx().Spawn(FxType::Whirlpool, middle);
        Shake(ShakeSettingsType::BoltBolt);
        AudioProxy::PlaySound("Whirlpool");
    });
    return longest;
}

void ActionViews::Show(const ActionWhirlpool& action, const Cells&) const {
    // There is no fuse, so the wave starts at once. The voice comes when it has reached its
    // furthest cell.
    const float seconds = Flood(action.WhirlpoolId, ComboPlace(action.First), action.Cells, 0);
    _turn.After(seconds, [&events = Events()] { events.Voiceover(M3SpecialVoiceovers::BoltBolt); });
}

void ActionViews::Show(const ActionDynamiteBlast& action, const Cells&) const {
    // The blast is centred half a cell off its coordinates on both axes, and the wave is measured
    // from that same point. Both wait for the fuse, so the two delays must stay equal.
    const Vec2 middle = PointOf(action.Coords) + Vec2{0.5f, 0.5f};
    Flood(action.WhirlpoolId, middle, action.Cells, Settings().DynamiteFuseTime);
    _turn.After(Settings().DynamiteFuseTime, [&fx = Fx(), middle] { fx.Spawn(FxType::DynamiteBlast, middle); });
}

// --- Colour bombs ---

// They chase each other in the dark, ever faster, and lightning feels for the board.
void ActionViews::Show(const ActionBoltBoltCombine& action, const Cells& cells) const {
    constexpr int bolts = 14;
    const float seconds = Settings().BoltBoltPause;
    const Vec2 middle = ComboPlace(action.First);
    HideTileAt(action.First);
    HideTileAt(action.Second);
    Dim(true);
    Fx().Spawn(FxType::BoltBoltCombine, middle, {.duration = seconds});
    AudioProxy::PlaySound("LightningBoltStart");
    for (int i = 0; i < bolts; i++) {
        // The root makes the gaps shrink: the first bolt comes at about 0.24 of the pause, the
        // last at 0.9. Meanwhile the reach grows from about 1.8 to 4.2, and each bolt is turned on
        // from the one before, so they spread around the middle.
        const float share = static_cast<float>(i + 1) / bolts, at = seconds * 0.9f * std::sqrt(share);
        const LightningBoltEffect::Bolt bolt{middle,
                                             middle +
                                                 Vec2{1.6f + 2.6f * share, 0}.Rotated(137.5f * static_cast<float>(i)),
                                             Settings().GetTileColor(static_cast<TileKinds>(1 + i % 6)),
                                             Settings().BoltRegularCombo.LightningsWidth,
                                             0.05f,
                                             0.22f};
        _turn.After(at, [&fx = Fx(), bolt] {
            fx.SpawnLightning(bolt);
            AudioProxy::PlaySound("LightningBoltJump");
        });
    }
    // Undoes the dimming above; the two calls have to stay paired.
    _turn.After(seconds, [*this, cells] { Dim(false); });
}

void ActionViews::ChargeColorBomb(FxType effect, Coords cell, TileKinds kind, float seconds) const {
    HideTileAt(cell);
    Fx().Spawn(effect, PointOf(cell), {.col = Settings().GetTileColor(kind), .duration = seconds});
    AudioProxy::PlaySound("LightningBoltStart");
    _turn.After(seconds, [*this, cell] {
        Fx().Spawn(FxType::BoostRevealExplosion, PointOf(cell), {.scale = 1.7f});
        AudioProxy::PlaySound("Award5");
    });
}

void ActionViews::Show(const ActionCombineBoltRegularTile& action, const Cells&) const {
    // The colour comes from the chain of bolts that belongs to this combination: the tile at its
    // first target shows which kind is being removed. Without a chain, a target or a cell there,
    // the kind is None.
    const auto* chain = Find<ActionSpawnLightningBoltsChain>([](auto&) { return true; }, _place);
    const Cell* first = chain && !chain->CoordsList.IsEmpty() ? _turn.Shown().GetCell(chain->CoordsList[0]) : nullptr;
    ChargeColorBomb(FxType::BoltRegularTileCombine, action.Coords, first ? first->Tile.Kind : TileKinds::None,
                    action.Duration);
}

void ActionViews::Show(const ActionSpawnBoltBoosterCombo& action, const Cells&) const {
    const BoltBoosterComboAnimSettings& settings = Settings().BoltBoosterCombo;
    if (TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.SpecialTileCoords))
        view->Animator.Play(TileGesture::BoltCombo);
    // The charge lasts for the start delay, the shortest spawning time and the life of the last
    // bolts, so its closing burst follows these settings and not the action.
    ChargeColorBomb(FxType::BoltBoosterCombine, action.ColorBombCoords, action.Kind,
                    settings.StartDelay + settings.MinDuration + settings.LightningsLifetimeAfterAllSpawned);
}

// How long a bolt takes to reach its target. Trembling, conversion and the life of a bolt all
// count with it, so that nothing happens to a tile before the bolt is there.
static constexpr float BoltReachTime = 0.07f;

// Called from delayed callbacks, so the colour is that of the tile on the shown board at the
// moment of the strike. A missing cell gives the colour of None.
void ActionViews::Strike(Coords from, Coords target, const BoltBoosterComboAnimSettings& settings,
                         float lifetime) const {
    const Cell* cell = _turn.Shown().GetCell(target);
    const engine::Color colour = Settings().GetTileColor(cell ? cell->Tile.Kind : TileKinds::None);
    Fx().SpawnLightning({PointOf(from), PointOf(target), colour, settings.LightningsWidth, BoltReachTime, lifetime});
    AudioProxy::PlaySound("LightningBoltJump");
    Events().QueuedHaptic(ImpactPreset::MediumImpact, HapticSource(target));
}

// Spreads the indices evenly from 0 to 1: five items get 0, 0.25, 0.5, 0.75 and 1. A single item
// gets 0, which avoids dividing by zero.
static float ShareOf(int index, int count) {
    return count > 1 ? static_cast<float>(index) / static_cast<float>(count - 1) : 0;
}

// One tile after the other is struck and trembles; in the end they all go together.
void ActionViews::Show(const ActionSpawnLightningBoltsChain& action, const Cells& cells) const {
    const BoltBoosterComboAnimSettings& settings = Settings().BoltRegularCombo;
    // What is left for striking once the start delay and the last bolts' life are taken off: 2.0 -
    // 0.3 - 0.5 leaves 1.2. If the duration is too short it is 0, and all bolts strike together.
    const float spawning =
        std::max(action.Duration - settings.StartDelay - settings.LightningsLifetimeAfterAllSpawned, 0.0f);
    for (int i = 0, count = action.CoordsList.Count(); i < count; i++) {
        const float at =
            settings.StartDelay + spawning * settings.LightningsSpawnRatioOverTime.AtShare(ShareOf(i, count));
        // Each bolt lives for what is left of the duration, so early and late ones go out
        // together. With a duration of 2.0, one struck at 0.8 lives for 1.2 plus the reach time.
        _turn.After(at,
                    [*this, &action, &settings, target = Coords(action.CoordsList[i]), left = action.Duration - at] {
                        Strike(action.ColorBombCoords, target, settings, left + BoltReachTime);
                        Fx().Spawn(FxType::LightningHit, PointOf(target));
                        if (TileView* struck = Tiles().GetTileViewByCoord(_turn.Shown(), target))
                            struck->Animator.Play(TileGesture::Shaking, {.delay = BoltReachTime, .rounds = -1});
                    });
    }
    cells->HoldAll();
    _turn.After(action.Duration, [*this, id = action.BoltId, cells] {
        // The trembling was started without an end, so it is stopped here, on every view and not
        // just the struck ones. The single Arrive then lets the hits waiting for this bolt go at
        // once.
        for (TileView* view : Tiles().GetAllTileViews()) view->Animator.Stop(TileGesture::Shaking);
        Ticks().Objects.Arrive(id);
    });
}

// Each bolt that arrives turns its tile into a booster. When all stand, they go off one after the other.
void ActionViews::Show(const ActionSpawnLightningBoltsFromPoint& action, const Cells& cells) const {
    const BoltBoosterComboAnimSettings& settings = Settings().BoltBoosterCombo;
    // With a start delay of 0.2 and a spawn duration of 1.0, the last bolt has landed by 1.27. An
    // intro of 0.4 makes the boosters ready at 1.67.
    const float converted = settings.StartDelay + action.SpawnDuration + BoltReachTime;
    const float ready = converted + Settings().FormationByBoltIntroTime;
    for (int i = 0, count = action.CoordsList.Count(); i < count; i++) {
        const Coords target = action.CoordsList[i];
        const float share = ShareOf(i, count);
        const float at =
            settings.StartDelay + action.SpawnDuration * settings.LightningsSpawnRatioOverTime.AtShare(share);
        _turn.After(at, [*this, &action, &settings, target] {
            Strike(action.SourceCoords, target, settings, settings.LightningsLifetimeAfterAllSpawned + BoltReachTime);
        });
        // The links are numbered in the order of CoordsList, so target i waits for FirstWaitLink +
        // i. Reordering or skipping targets here would turn the wrong tile.
        _turn.After(at + BoltReachTime, [*this, target, link = action.FirstWaitLink + i, cells] {
            Ticks().Objects.Arrive(link);
            cells->Release(target);
        });
        // No booster goes off before all are ready; then they follow by share, the first at once
        // and the last after the full delay. The false leaves the cell open, as Run does for such
        // boosters, so they may fall while they wait.
        Ticks().Objects.Expect(action.BoltId, target,
                               ready + share * Settings().GetBoltDelayForTileSpecialty(action.TileSpeciality), false);
    }
    _turn.After(ready, [*this, &action] {
        // A link of 0 means that nothing waits for the special tile.
        if (action.SpecialWaitLink != 0) Ticks().Objects.Arrive(action.SpecialWaitLink);
        if (action.TileSpeciality == TileSpeciality::Bomb) Shake(ShakeSettingsType::BoltBomb);
    });
}

}  // namespace Zelk
