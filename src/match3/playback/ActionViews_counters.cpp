/*
 * Sends an icon to the counter of a TNT crate or a tuk-tuk, and plays clocks that tick down.
 * FlyToCounter starts the icon and returns its flying time, on which its callers schedule what
 * follows; SourceOf finds where it sets off. A ticket from Collecting.Expect() travels in the
 * scheduled closure and goes when that goes. Waits asks the same Collecting of a crate how many
 * are on their way, which keeps the explosion behind the icons.
 */
#include "match3/playback/ActionViews.h"
#include "ui/audio/AudioProxy.h"

// What counts down: TNT, tuk-tuks and clocks. The first two show a count only when its icon has come.
namespace Zelk {

using engine::Vec2;

// The further, the longer it takes.
float ActionViews::FlyToCounter(TileAsset counter, const std::string& picture, Vec2 from, Vec2 to) const {
    // A distance of 5 takes the flight's own duration. At 10 stretch is 2 and it takes twice as
    // long; at 2 it would be 0.4 and is raised to 0.6. The path divides time by stretch again,
    // because PlaceAt reckons in the unstretched time.
    constexpr float normalDistance = 5, quickest = 0.6f;
    const GoalIconFlySettingsAsset& flight = Settings().GetAppearFlySetting(counter);
    const float stretch = std::max((to - from).Length() / normalDistance, quickest);
    const float seconds = flight.TotalDuration() * stretch;
    const auto way = [&flight, from, to, stretch, centre = Board().GetCenter()](float time) {
        return flight.PlaceAt(time / stretch, from, to, centre);
    };
    Fx().Fly(FxType::DoFlyResource, way, {.duration = seconds, .picture = picture});
    AudioProxy::PlaySound(flight.StartSoundUid);
    return seconds;
}

template <class Action>
Vec2 ActionViews::SourceOf(const Action& action) const {
    const auto& actions = _turn.Record().Actions;
    // Walks back within the step to the nearest matches and counts the actions of this type with
    // the same source on the way. That number picks the pair: with two earlier ones, the first two
    // pairs that converge on this cell bring earlier down to 0, and the third gives the place. If
    // there are too few pairs, or no matches in the step, the action's own source is used.
    int earlier = 0;
    for (int place = _place - 1; place >= 0 && actions.StepOf(place) == actions.StepOf(_place); place--) {
        if (const auto* other = actions.As<Action>(place)) earlier += other->SourceCoords == action.SourceCoords;
        const auto* matches = actions.As<ActionAnimateMatches>(place);
        if (!matches) continue;
        for (const auto& [source, target] : matches->BoostConvergeEvents)
            if (target == action.SourceCoords && earlier-- == 0) return PointOf(source);
        break;
    }
    return PointOf(action.SourceCoords);
}

// --- TNT ---

// An icon sets off when its tile is seen to go, which the record has right behind it.
bool ActionViews::WaitsForRemovalAt(Coords source) const {
    constexpr int furthest = 4;
    const auto& actions = _turn.Record().Actions;
    // The first removal found at that cell decides, and it is waited for only if it belongs to the
    // same step. If none is near, the icon need not wait.
    for (int place = _place + 1; place <= _place + furthest && place < actions.Count(); place++)
        if (const auto* removal = actions.As<ActionRemoveTile>(place); removal && Coords(removal->Target) == source)
            return actions.StepOf(place) == actions.StepOf(_place) && WaitsForHit(removal->Hit, removal->TileId);
    return false;
}

// It goes up only when all that it has counted has been seen to arrive.
bool ActionViews::Waits(const ActionReduceTntCount& action) const {
    const Cell* cell = _turn.Shown().GetCell(action.TntCoords);
    // Above zero this is one more icon, which waits for its own hit or, lacking one, for its tile
    // to go. Otherwise it is the explosion, which waits while icons are under way; without an
    // overlay there are none to ask about.
    if (cell && cell->TntCount > 0)
        return action.Hit ? WaitsForHit(action.Hit, Tile::NoId) : WaitsForRemovalAt(action.SourceCoords);
    const TntOverlayView* view = Board().Tnt().At(action.TntCoords);
    return view && view->Collecting.OnTheirWay() > 0;
}

void ActionViews::Show(const ActionReduceTntCount& action, const Cells& cells) const {
    constexpr float delayBetweenNumbers = 0.1f;
    const Cell* cell = _turn.Shown().GetCell(action.TntCoords);
    if (!cell) return;
    if (!cell->Is(CellState::Tnt)) return BlowUp(action, cells);
    TntOverlayView* view = Board().Tnt().At(action.TntCoords);
    // For a crate of 2 by 2 this adds half of PointOf({1, 1}), which leads from its first cell to
    // its middle.
    const Vec2 middle = PointOf(action.TntCoords) + PointOf({action.SizeX - 1, action.SizeY - 1}) / 2;
    const float seconds =
        FlyToCounter(TileAsset::Tnt, Tiles().Resources.GetTntTargetGoalSprite(cell->TntTarget, cell->TntKind),
                     SourceOf(action), middle);
    // The empty closure is there to carry the ticket. Expect() runs now, as the icon sets off, and
    // not when it arrives.
    if (view) _turn.After(seconds + delayBetweenNumbers, [ticket = view->Collecting.Expect()] {});
}

// The crate runs out by itself; what lay under it is shaken, and then free.
void ActionViews::BlowUp(const ActionReduceTntCount& action, const Cells& cells) const {
    const float blast = Settings().TntExplosionBusyTime;
    CellSet covered;
    action.AddAffectedCoords(covered);
    for (const Coords cell : covered) Ticks().Objects.Occupy(cell, blast);
    _turn.After(blast, [*this, &action] {
        Events().Haptic(ImpactPreset::HeavyImpact);
        Collect(GoalType::Tnt, action.TntCoords, action.Hit);
    });
    // Also counted from now, not from the end of the blast. The views are looked up only then,
    // because other tiles may stand there by that time.
    _turn.After(blast + Settings().TntShakeMechanicsDelay, [*this, covered, cells] {
        for (const Coords cell : covered)
            if (TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), cell); view && !view->Motion.IsFalling())
                view->Animator.Play(TileGesture::Hit);
    });
}

// --- Tuk-tuks ---

void ActionViews::Show(const ActionReduceTukTukCount& action, const Cells& cells) const {
    constexpr float delayBetweenNumbers = 0.05f;
    const base::Ref<TileView> view = Tiles().GetTileViewByCoord(_turn.Shown(), action.TuktukCoords);
    if (!view) return;
    const Tile& tile = view->ShownTile();
    const auto colour = static_cast<TileKinds>(tile.GetParam(TileParamEnum::TukTukColor));
    const float seconds =
        FlyToCounter(TileAsset::TukTuk, Tiles().Resources.GetTntTargetGoalSprite(TntTargetType::Simple, colour),
                     SourceOf(action), view->Middle()) +
        delayBetweenNumbers;
    const bool isEmptied = tile.GetParam(TileParamEnum::TukTukCount) < 1;
    // Keeps the id, not the view: if the tile has gone before the icon arrives, the lookup gives
    // null and nothing is played.
    _turn.After(seconds, [*this, id = tile.Id, isEmptied, ticket = view->Collecting.Expect()] {
        if (TileView* arrivedAt = Tiles().GetTileViewById(id)) arrivedAt->Play(isEmptied ? "Rev" : "Hit");
    });
    // Others of the same match set off without waiting for this one.
    if (!isEmptied) cells->Release(action.TuktukCoords);
    // Occupied first and released second, so that the cell is not free in between.
    Ticks().Objects.Occupy(action.SourceCoords, Settings().TukTukCollectionDelay);
    cells->Release(action.SourceCoords);
    if (isEmptied) _turn.Hold(cells, seconds + Settings().TukTukDestroyDelay);
}

// --- Clocks ---

void ActionViews::Show(const ActionReduceTicking& action, const Cells&) const {
    constexpr int warningThreshold = 3;
    TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.Start);
    if (!view) return;
    // At 5 it ticks with the plain gesture, at 3 with the warning, and at 0 it explodes. Below 0
    // it makes no sound.
    const int left = view->ShownTile().GetParam(TileParamEnum::TickingCount);
    if (left >= 0) AudioProxy::PlaySound(left == 0 ? "TickingBombExplosion" : "TickingBombTick");
    if (left == 0) Fx().Spawn(FxType::TickingBombExplosion, view->Middle());
    view->Animator.Play(left <= warningThreshold ? TileGesture::Warning : TileGesture::TapFeedback);
}

}  // namespace Zelk
