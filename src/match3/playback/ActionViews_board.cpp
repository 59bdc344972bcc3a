#include "match3/playback/ActionViews.h"
#include "ui/audio/AudioProxy.h"

// What comes from outside the board, and what the level around it hears.
namespace Zelk {

using engine::Vec2;

static Vec2 PointOf(Coords cell) { return TileMotionController::ToPoint(cell); }

// --- Items and weather ---

void ActionViews::Show(const ActionItemShovel& action, const Cells& cells) const {
    AudioProxy::PlaySound("ShovelStart");
    _turn.After(0.3f, [view = *this, place = PointOf(action.TargetCoords), cells] {
        AudioProxy::PlaySound("ShovelHit");
        view.Board().Fx().Burst("streaks", place, engine::White, 0.5f);
        view.Board().Shockwave(place, 2, 5);
    });
}

void ActionViews::Show(const ActionItemBalloon& action, const Cells& cells) const {
    for (const Coords cell : action.CoordsList) Board().Fx().Burst("bubbles", PointOf(cell));
    _turn.Hold(cells, 0.3f);
}

void ActionViews::Show(const ActionStartRain&, const Cells& cells) const {
    AudioProxy::PlaySound("UmbrellaOpen");
    cells->HoldAll();
    _turn.Hold(cells, 0.4f);
}

void ActionViews::Show(const ActionLightning& action, const Cells& cells) const {
    _turn.After(0.07f * static_cast<float>(std::max(action.Offset, 0)),
                [view = *this, place = PointOf(action.Coords), cells] {
                    view.Board().Fx().Bolt(place + Vec2{0.6f, 5}, place);
                    AudioProxy::PlaySound("LightningHit");
                });
}

// --- The end of a level ---

// The next one sets off while this one still flies.
void ActionViews::Show(const ActionComet& action, const Cells& cells) const {
    constexpr float flight = 0.5f, between = 0.13f;
    _turn.Events().CometStarted(action.TargetCoords);
    AudioProxy::PlaySound("CometStart");
    const Vec2 target = PointOf(action.TargetCoords);
    const Vec2 from{static_cast<float>(_turn.Shown().Width) / 2, static_cast<float>(_turn.Shown().Height) + 2};
    Board().Fx().Fly("board/Comet", flight, [from, target](float time) {
        const float share = engine::Clamp01(time / flight);
        return engine::Lerp(from, target, share * share) + Vec2{1.5f * share * (1 - share), 0};
    });
    cells->HoldAll();
    _turn.After(between, [cells] { cells->LetOthersPass(); });
    _turn.After(flight, [&board = Board(), target, cell = Coords(action.TargetCoords), cells] {
        board.Light(cell);
        board.Fx().Burst("board/form", target);
    });
}

void ActionViews::Show(const ActionVictory& action, const Cells& cells) const {
    _turn.Events().Victory(action);
    AudioProxy::PlaySound("AllGoalsDone");
    cells->HoldAll();
    _turn.Hold(cells, 1);
}

void ActionViews::Show(const ActionBonusTimeTitle&, const Cells& cells) const {
    _turn.Events().BonusTime();
    AudioProxy::PlaySound("BonusTimePopup");
    cells->HoldAll();
    _turn.Hold(cells, 1.2f);
}

void ActionViews::Show(const ActionStarWave&, const Cells& cells) const {
    const Vec2 middle = Vec2{static_cast<float>(_turn.Shown().Width), static_cast<float>(_turn.Shown().Height)} / 2;
    Board().Fx().Burst("starburst", middle - Vec2{0.5f, 0.5f}, engine::White, 2);
    Board().Shockwave(middle - Vec2{0.5f, 0.5f}, 8, 4);
    cells->HoldAll();
    _turn.Hold(cells, 0.34f);
}

void ActionViews::Show(const ActionDimBoard& action, const Cells& cells) const {
    Board().DimBoard(action.DimValue);
    cells->HoldAll();
    _turn.Hold(cells, 0.2f);
}

// --- Pauses, shakes, and what others hear ---

void ActionViews::Show(const ActionRealtimePause& action, const Cells& cells) const {
    cells->HoldAll();
    _turn.Hold(cells, action.Pause);
}

void ActionViews::Show(const ActionTweenShakeBoard&, const Cells&) const { Board().DoTweenShakeBoard(8, 0.4f); }

void ActionViews::Show(const ActionPureHapticFeedback& action, const Cells&) const {
    _turn.Events().Haptic(action.Type);
}

void ActionViews::Show(const ActionCharacterAnimationPlay& action, const Cells&) const {
    _turn.Events().CharacterAnimation(action.Anim);
}

void ActionViews::Show(const ActionAward& action, const Cells&) const { _turn.Events().Award(action); }

}  // namespace Zelk
