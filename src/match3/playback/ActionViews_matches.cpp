#include "base/Random.h"
#include "match3/playback/ActionViews.h"
#include "match3/view/ScoreRenderer.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

// The record has the sound right before its matches; it is heard when they are seen.
void ActionViews::PlayMatchSound() const {
    const auto& actions = _turn.Record().Actions;
    for (int place = _place - 1; place >= 0 && actions.StepOf(place) == actions.StepOf(_place); place--) {
        const auto* sound = actions.As<ActionMatchesSound>(place);
        if (!sound) continue;
        if (sound->MatchIndex > 0)
            AudioProxy::PlaySound("Cascade" + std::to_string((sound->MatchIndex - 1) % 6 + 1));
        else if (sound->LongestMatchLength >= 5)
            AudioProxy::PlaySound("Match5");
        else if (sound->LongestMatchLength == 4)
            AudioProxy::PlaySound(sound->LongestMatchCorner ? "MatchCorner" : "Match4");
        else if (sound->LongestMatchLength == 3)
            AudioProxy::PlaySound("Match3");
        return;
    }
}

void ActionViews::Show(const ActionAnimateMatches& action, const Cells& cells) const {
    const bool formsBooster = !action.BoostConvergeEvents.IsEmpty();
    _turn.After(Settings().GetMatchSetting(action.InputMatches, formsBooster).Delay,
                [*this, &action, cells] { PopMatches(action, cells); });
}

// The tiles that make a booster run together; all others burst, or are left to whoever collects them.
void ActionViews::PopMatches(const ActionAnimateMatches& action, const Cells& cells) const {
    _turn.NoteMatches(action);
    PlayMatchSound();
    Events().QueuedHaptic(ImpactPreset::LightImpact, HapticSource(&action));
    const TileDestroySettings& converge = Settings().GetMatchSetting(action.InputMatches, true);
    const TileDestroySettings& shrink = Settings().GetMatchSetting(action.InputMatches, false);
    // One more hit leaves some alive.
    const auto findDying = [this](Coords cell) {
        TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), cell);
        return view && view->ShownTile().Hp <= 1 && !view->ShownTile().HasAnyArmor() ? view : nullptr;
    };
    for (const auto& [source, target] : action.BoostConvergeEvents) {
        if (TileView* view = findDying(source)) {
            CollectAhead(view->ShownTile(), source);
            view->Animator.Destroy(converge, PointOf(target) - PointOf(source));
            view->Owner().MoveToFront();
        }
        _turn.Merge(target, converge.BusyTime);
        Ticks().Objects.Occupy(source, converge.BusyTime);
        cells->Release(source);
    }
    for (const Coords cell : action.SimpleMatchCoords | action.FlyingCoords) {
        if (TileView* view = findDying(cell)) Pop(*view, shrink, FxType::TileRemove);
        // What waits for these cells, be it a crate beside them or the flight to the goals, need not wait for the
        // pieces.
        Ticks().Objects.Occupy(cell, shrink.BusyTime);
        cells->Release(cell);
    }
    Twitch(MatchedCoords(action));
}

// The record counts tiles that merge where they do, after what they make. Their icons leave before that, each from its
// own cell.
void ActionViews::CollectAhead(const Tile& tile, Coords from) const {
    if (!_turn.Flies(tile.Id) || !_turn.NoteCollected(tile.Id)) return;
    _turn.NoteSkin(tile);
    const auto& actions = _turn.Record().Actions;
    for (int place = _place + 1; place < actions.Count(); place++)
        if (const auto* goal = actions.As<ActionCollectGoal>(place); goal && goal->TileId == tile.Id) {
            ActionCollectGoal collected = *goal;
            collected.From = from;
            Tell(collected);
        }
}

// What stands beside a match starts back from it. Ivy feels it from further away.
void ActionViews::Twitch(const CellSet& matched) const {
    const CellSet beside = matched.Neighbors(), near = (matched | beside | beside.Neighbors()) - matched;
    for (const Coords cell : near) {
        const Cell* ivy = _turn.Shown().GetCell(cell);
        if (ivy && ivy->Is(CellState::Ivy)) Board().Animate(cell, CellAnimation::IvyNearMatchReaction);
    }
    for (const Coords cell : matched)
        for (const CardinalDirections direction : CardinalDirectionsHelper::AllStraight) {
            const Coords away = CardinalDirectionsHelper::ToXY(direction);
            if (matched.Contains(cell + away)) continue;
            TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), cell + away);
            if (view && CanTileHaveAnimatedReactions(view->ShownTile()))
                view->Animator.StartSubtleShockwaveEffect(PointOf(away));
        }
}

void ActionViews::Show(const ActionPlayTileAnim& action, const Cells& cells) const {
    TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), action.Coords);
    if (!view) return;
    view->Animator.Play(base::Parse<TileGesture>(base::ToText(action.Anim)).value_or(TileGesture::TapFeedback));
    if (action.Anim == TileLayerViewAnims::FormationByBoltIntro) {
        view->Animator.Play(TileGesture::Preactivated, {.rounds = -1});
        Fx().Spawn(FxType::BoosterSpawnFromBoltCombo, view->Middle());
    }
    _turn.Hold(cells, action.Delay);
}

void ActionViews::Show(const ActionPauseForCoord& action, const Cells& cells) const {
    // Counted from the hit that follows, which may be long in coming.
    const auto* removal =
        Find<ActionRemoveTile>([&](auto& remove) { return Coords(remove.Target) == Coords(action.Coords); }, _place);
    if (!removal || !removal->Hit || !removal->Hit->BoostInfo) _turn.Hold(cells, action.PauseDuration);
}

// --- Goals and points ---

// What flies to the goals wears the skin of its tile, which only the screen cares for.
void ActionViews::Tell(ActionCollectGoal collected) const {
    if (collected.Skin < 0) collected.Skin = _turn.SkinOf(collected.TileId);
    Events().GoalCollected(collected);
}

void ActionViews::Show(const ActionCollectGoal& action, const Cells&) const {
    if (!_turn.IsCollected(action.TileId)) Tell(action);
}

void ActionViews::Show(const ActionScoreText& action, const Cells&) const {
    if (action.ShouldRenderScoresOnBoard) ScoreRenderer::SpawnScore(Board(), action);
    Events().ScoreGained(action.Score);
}

void ActionViews::Show(const ActionVizoScore& action, const Cells&) const { Events().VizoScore(action); }

void ActionViews::Show(const ActionAward& action, const Cells&) const {
    using enum Match3CharacterAnim;
    Events().Award(action);
    Events().CharacterAnimation(base::Random::Shared().Chance(0.5f) ? Celebration : Celebration_02);
}

void ActionViews::Show(const ActionTryIncrementSuperBoost& action, const Cells&) const {
    Events().SuperBoostCharged(action);
}

void ActionViews::Show(const ActionSpawnDiscoRushCollect& action, const Cells&) const {
    Events().DiscoRushCollect(action);
}

}  // namespace Zelk
