#include "match3/playback/ActionViews.h"
#include "match3/view/M3Settings.h"
#include "ui/audio/AudioProxy.h"

// Special tiles and what they let loose. Each effect has the id by which its hits wait for it.
namespace Zelk {

using engine::Vec2;

static Vec2 PointOf(Coords cell) { return TileMotionController::ToPoint(cell); }

// --- What runs along a line ---

static constexpr ActionViews::Runner Rocket{"board/Rocket", 11, 60};
static constexpr ActionViews::Runner TukTuk{"board/TukTuk", 6, 14};
static constexpr ActionViews::Runner Plane{"board/Plane", 9, 30};

float ActionViews::Runner::TimeTo(float distance) const {
    return (std::sqrt(speed * speed + 2 * acceleration * distance) - speed) / acceleration;
}

void ActionViews::Run(const Runner& runner, int id, Coords from, Coords step, int distance) const {
    for (int i = 0; i < distance; i++) {
        const Coords coords = from + i * step;
        const Cell* cell = _turn.Shown().GetCell(coords);
        // What a colour bomb has just made goes off by itself.
        if (cell && !(cell->HasTile() && cell->Tile.Origin.CreatorType == Creator::ColorBombCombo))
            Ticks().Objects.Expect(id, coords, runner.TimeTo(static_cast<float>(i)));
    }
    const Vec2 begin = PointOf(from), ahead = PointOf(step);
    const float whole = runner.TimeTo(static_cast<float>(distance + 5));
    Board().Fx().Fly(runner.view, whole, [begin, ahead, speed = runner.speed, more = runner.acceleration](float time) {
        return begin + ahead * (speed * time + more * time * time / 2);
    });
}

void ActionViews::Show(const ActionLinebreakers& action, const Cells&) const {
    Ticks().Objects.Launch(action.RocketId);
    for (const auto& arm : action.Distances)
        Run(Rocket, action.RocketId, action.Coords, CardinalDirectionsHelper::ToXY(arm.Direction), arm.Distance);
    Board().Fx().Burst("streaks", PointOf(action.Coords), engine::White, 0.6f);
    AudioProxy::PlaySound(action.Distances.Count() > 2 ? "CrossBreaker" : "LineBreaker");
}

void ActionViews::Show(const ActionMoveTukTuk& action, const Cells&) const {
    Ticks().Objects.Launch(action.TuktukId);
    Run(TukTuk, action.TuktukId, action.Coords, CardinalDirectionsHelper::ToXY(action.Direction),
        action.AllCoords.Count() + 1);
    Board().DoTweenShakeBoard(6, 0.5f);
    AudioProxy::PlaySound("TukTukMove");
}

void ActionViews::Show(const ActionMoveDirectionalBooster& action, const Cells&) const {
    Ticks().Objects.Launch(action.BoosterId);
    Run(Plane, action.BoosterId, action.Coords, CardinalDirectionsHelper::ToXY(action.Direction),
        std::max(_turn.Shown().Width, _turn.Shown().Height));
    Board().DoTweenShakeBoard(6, 0.4f);
    AudioProxy::PlaySound(action.Direction == CardinalDirections::N ? "VerticalBooster" : "HorizontalBooster");
}

void ActionViews::Show(const ActionTripleCross& action, const Cells& cells) const {
    AudioProxy::PlaySound("TripleCrossBreaker");
    Board().Fx().Spawn("board/Blast", PointOf(action.Coords), 0.6f);
    Board().Shockwave(PointOf(action.Coords), 4, 6);
    cells->HoldAll();
    _turn.Hold(cells, 0.22f);
}

// --- Blasts ---

void ActionViews::Show(const ActionSmallCrossExplosion& action, const Cells&) const {
    Board().Fx().Burst("streaks", PointOf(action.Coords), engine::White, 0.5f);
    Board().Shockwave(PointOf(action.Coords), 1.5f, 4);
}

// From its middle outwards, and all around gives way.
void ActionViews::Show(const ActionBomb& action, const Cells&) const {
    Ticks().Objects.Launch(action.BombId);
    const Vec2 middle = PointOf(action.Coords);
    for (int x = -action.Radius; x <= action.Radius; x++)
        for (int y = -action.Radius; y <= action.Radius; y++) {
            const Coords cell = Coords(action.Coords) + Coords(x, y);
            Ticks().Objects.Expect(action.BombId, cell,
                                   0.035f * static_cast<float>(std::max(std::abs(x), std::abs(y))));
            Ticks().Objects.Occupy(cell, 0.2f);
        }
    const bool isOneOfMany =
        action.Hit && HasAny(action.Hit->DamageSource, DamageSource::AnyBomb | DamageSource::RemoveColorTiles);
    const float reach = static_cast<float>(action.Radius);
    if (engine::SceneObject* blast = Board().Fx().Spawn("board/Blast", middle, 0.6f))
        blast->SetLocalScale({(reach + 0.5f) / 1.5f, (reach + 0.5f) / 1.5f, 1});
    Board().Fx().Burst("streaks", middle);
    Board().Shockwave(middle, reach + 3, 7);
    if (!isOneOfMany) Board().DoTweenShakeBoard(4 + 4 * reach, 0.35f);
    AudioProxy::PlaySound("SquareBomb");
}

// One joins the other, which swells until it can hold no more.
void ActionViews::Show(const ActionBombBombCombine& action, const Cells& cells) const {
    constexpr float seconds = 0.45f;
    TileView* joined = Tiles().GetTileViewByCoord(_turn.Shown(), action.FromCoord);
    TileView* target = Tiles().GetTileViewByCoord(_turn.Shown(), action.TargetCoord);
    if (joined) joined->Animator.Merge(PointOf(action.TargetCoord) - PointOf(action.FromCoord), 0.18f);
    if (target) {
        target->Animator.Swell(0.7f, 2 * seconds);
        target->Animator.Destroy(0.15f, seconds);
    }
    cells->HoldAll();
    _turn.Hold(cells, seconds);
}

// A wave over the whole board; each cell goes as it comes by.
static constexpr float WhirlpoolSpeed = 9;

void ActionViews::Show(const ActionWhirlpool& action, const Cells&) const {
    Ticks().Objects.Launch(action.WhirlpoolId);
    for (const Coords cell : action.Cells)
        Ticks().Objects.Expect(action.WhirlpoolId, cell,
                               (PointOf(cell) - PointOf(action.First)).Length() / WhirlpoolSpeed);
    Board().Fx().Spawn("board/Whirlpool", (PointOf(action.First) + PointOf(action.Second)) / 2, 1.6f);
    Board().DoTweenShakeBoard(10, 1);
    AudioProxy::PlaySound("Whirlpool");
}

void ActionViews::Show(const ActionDynamiteBlast& action, const Cells&) const {
    Ticks().Objects.Launch(action.WhirlpoolId);
    const Vec2 middle = PointOf(action.Coords);
    constexpr float fuse = 0.6f;
    for (const Coords cell : action.Cells)
        Ticks().Objects.Expect(action.WhirlpoolId, cell, fuse + (PointOf(cell) - middle).Length() / WhirlpoolSpeed);
    _turn.After(fuse, [&board = Board(), middle] {
        board.Fx().Spawn("board/Whirlpool", middle, 1.6f);
        board.DoTweenShakeBoard(12, 1);
        AudioProxy::PlaySound("Whirlpool");
    });
}

// --- Colour bombs ---

void ActionViews::Show(const ActionBoltBoltCombine& action, const Cells& cells) const {
    constexpr float seconds = 0.7f;
    for (const Coords cell : {action.First, action.Second}) {
        TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), cell);
        if (!view) continue;
        view->Animator.Swell(0.45f, 2 * seconds);
        view->Animator.Destroy(0.2f, seconds);
    }
    // More and more light comes out between them.
    const Vec2 middle = (PointOf(action.First) + PointOf(action.Second)) / 2;
    for (const float time : {0.05f, 0.3f, 0.5f})
        _turn.After(time, [&board = Board(), middle, time] {
            board.Fx().Burst("streaks", middle, engine::White, 0.3f + time);
        });
    AudioProxy::PlaySound("LightningBoltStart");
    _turn.Hold(cells, seconds);
}

void ActionViews::Show(const ActionCombineBoltRegularTile& action, const Cells&) const {
    if (TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.Coords))
        view->Animator.Destroy(0.25f, action.Duration);
    AudioProxy::PlaySound("LightningBoltStart");
}

void ActionViews::Show(const ActionSpawnBoltBoosterCombo& action, const Cells&) const {
    if (TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.SpecialTileCoords))
        view->Animator.Swell(0.25f, 0.4f);
    Board().Fx().Burst("starburst", PointOf(action.ColorBombCoords));
    AudioProxy::PlaySound("LightningBoltStart");
}

// One tile after the other is struck and trembles; in the end they all go together.
void ActionViews::Show(const ActionSpawnLightningBoltsChain& action, const Cells& cells) const {
    const int count = action.CoordsList.Count();
    const Vec2 from = PointOf(action.ColorBombCoords);
    for (int i = 0; i < count; i++) {
        const float at = action.Duration * 0.8f * static_cast<float>(i) / static_cast<float>(count);
        const Coords target = action.CoordsList[i];
        _turn.After(at, [view = *this, from, target, left = action.Duration - at] {
            view.Board().Fx().Bolt(from, PointOf(target));
            AudioProxy::PlaySound("LightningBoltJump");
            TileView* struck = view.Tiles().GetTileViewByCoord(view._turn.Shown(), target);
            if (!struck || struck->ShownTile().HasAnyArmor()) return;
            view.Pop(*struck, 0.2f, left);
        });
    }
    cells->HoldAll();
    _turn.After(action.Duration, [view = *this, id = action.BoltId, cells] { view.Ticks().Objects.Arrive(id); });
}

// Each bolt that arrives lets go what waited for it.
void ActionViews::Show(const ActionSpawnLightningBoltsFromPoint& action, const Cells& cells) const {
    const int count = action.CoordsList.Count();
    const Vec2 from = PointOf(action.SourceCoords);
    for (int i = 0; i < count; i++) {
        const float at = action.SpawnDuration * static_cast<float>(i) / static_cast<float>(count);
        const Coords target = action.CoordsList[i];
        _turn.After(at, [view = *this, from, target, link = action.FirstWaitLink + i, cells] {
            view.Board().Fx().Bolt(from, PointOf(target));
            AudioProxy::PlaySound("LightningBoltJump");
            view.Ticks().Objects.Arrive(link);
            cells->Release(target);
        });
    }
    _turn.After(action.SpawnDuration, [view = *this, link = action.SpecialWaitLink, cells] {
        if (link != 0) view.Ticks().Objects.Arrive(link);
    });
}

// --- What flies to a target ---

void ActionViews::FlyTo(const char* look, int id, Coords from, Coords target, float delay) const {
    Ticks().Objects.Launch(id);
    if (target == Coords::OutOfGrid) return;
    const Vec2 begin = PointOf(from), way = PointOf(target) - begin;
    const float seconds = engine::Lerp(0.65f, 1.15f, engine::Clamp01(way.Length() / Grid::MaxDistance));
    Ticks().Objects.Expect(id, target, delay + seconds);
    // First up and aside, then straight down on it.
    const float side = way.x >= 0 ? 1.0f : -1.0f;
    const Vec2 over = begin + way * 0.4f + Vec2{-1.2f * side, 2.6f};
    const auto place = [begin, over, end = begin + way, seconds](float time) {
        const float share = engine::Eased(engine::Ease::InOutSine, engine::Clamp01(time / seconds));
        return engine::Lerp(engine::Lerp(begin, over, share), engine::Lerp(over, end, share), share);
    };
    _turn.After(delay, [&fx = Board().Fx(), look, seconds, place] { fx.Fly(look, seconds, place, false); });
}

void ActionViews::Show(const ActionPropellerFlight& action, const Cells&) const {
    FlyTo("board/Propeller", action.PropellerId, action.SourceCoords, action.TargetCoords,
          0.1f * static_cast<float>(std::max(action.PropellerComboIndex, 0)));
    AudioProxy::PlaySound("PropellerStartFly");
}

void ActionViews::Show(const ActionPropellerComboFlight& action, const Cells& cells) const {
    FlyTo("board/Propeller", action.PropellerId, action.PropellerCoords, action.TargetCoords);
    AudioProxy::PlaySound("PropellerStartFly");
    cells->Release(action.PropellerCoords);
    cells->Release(action.OtherCoords);
}

void ActionViews::Show(const ActionPropellerExplosion& action, const Cells&) const {
    Board().Fx().Burst("streaks", PointOf(action.TargetCoords), engine::White, 0.6f);
    Board().Shockwave(PointOf(action.TargetCoords), 2, 5);
    AudioProxy::PlaySound("PropellerLand");
}

void ActionViews::Show(const ActionFireWorksFlight& action, const Cells&) const {
    FlyTo("board/Firework", action.FireWorksId, action.SourceCoords, action.TargetCoords,
          0.08f * static_cast<float>(action.FireWorksIndex));
    AudioProxy::PlaySound("FireworksRocketStartFly");
}

void ActionViews::Show(const ActionFireWorksExplosion& action, const Cells&) const {
    Board().Fx().Burst("starburst", PointOf(action.TargetCoords));
    Board().Shockwave(PointOf(action.TargetCoords), 2, 4);
    AudioProxy::PlaySound("FireworksRocketLand");
}

void ActionViews::Show(const ActionPlaySkunkHit& action, const Cells& cells) const {
    if (TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.SkunkPos)) view->Animator.Swell(0.2f, 0.35f);
    if (Coords(action.TargetCoords) != Coords::OutOfGrid) Board().Fx().Burst("puff", PointOf(action.TargetCoords));
    _turn.Hold(cells, 0.35f);
}

}  // namespace Zelk
