#include "match3/playback/ActionViews.h"
#include "match3/view/M3Settings.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Vec2;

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
    if (action.InputMatches) return PopMatches(action, cells);
    _turn.After(M3Settings::Get().AutoMatchDelay, [view = *this, &action, cells] { view.PopMatches(action, cells); });
}

// The tiles that make a special run together; all others burst.
void ActionViews::PopMatches(const ActionAnimateMatches& action, const Cells& cells) const {
    PlayMatchSound();
    const M3Settings& settings = M3Settings::Get();
    // One more hit leaves some alive.
    const auto findDying = [this](Coords cell) {
        TileView* view = Tiles().GetTileViewByCoord(_turn.Shown(), cell);
        return view && view->ShownTile().Hp <= 1 && !view->ShownTile().HasAnyArmor() ? view : nullptr;
    };
    for (const auto& [source, target] : action.BoostConvergeEvents)
        if (TileView* view = findDying(source)) {
            const Vec2 way = TileMotionController::ToPoint(target) - TileMotionController::ToPoint(source);
            view->Animator.Merge(way, settings.MergeTime);
            if (way != Vec2()) view->Owner().MoveToFront();
        }
    for (const Coords cell : action.SimpleMatchCoords | action.FlyingCoords)
        if (TileView* view = findDying(cell)) Pop(*view, settings.Match.Duration);
    _turn.Hold(cells, action.BoostConvergeEvents.IsEmpty() ? settings.Match.BusyTime : settings.MergeTime);
}

void ActionViews::Show(const ActionCollectGoal& action, const Cells&) const { _turn.Events().GoalCollected(action); }

void ActionViews::Show(const ActionPauseForCoord& action, const Cells& cells) const {
    _turn.Hold(cells, action.PauseDuration);
}

}  // namespace Zelk
