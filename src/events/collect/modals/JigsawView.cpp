/*
 * Shows an event's picture as a grid of pieces cloned from a template, and reveals newly won ones
 * with an animation. Refresh comes first: it makes the pieces, resets them through Clean, and then
 * either shows the finished composition or loads the sprites and switches on the pieces already
 * won. Animate then passes the new pieces one by one to Reveal and ends in ComeAlive if they
 * complete the picture. Grid points and pieces share one row-by-row index, and a piece's resting
 * position doubles as the target of its flight.
 */
#include "events/collect/modals/JigsawView.h"

#include "engine/motion/Tween.h"
#include "engine/ui/RectTransform.h"
#include "events/core/family/GameEventResourceManager.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(JigsawPieceView, BASE(engine::Component), FIELD(_shape), FIELD(_rim), FIELD(_backgroundImage),
         FIELD(_foregroundImage));
DESCRIBE(JigsawView, BASE(engine::Component), FIELD(_pieceTemplate), FIELD(_piecesHolder), FIELD(_flyingHolder),
         FIELD(_landedEffect), FIELD(_completed), FIELD(_trail), FIELD(_skrimImage), FIELD(_silhouette),
         FIELD(_composition), FIELD(_onePieceAnimationDuration), FIELD(_piecesAnimationPause),
         FIELD(_finalCompositionFadeInDuration), FIELD(_revealToTotalDurationRatio), FIELD(_skrimAlphaTarget),
         FIELD(_skrimFadeDuration));

// The background is shifted by the opposite of the piece's own offset, so it stays centred on the
// whole picture wherever the piece sits. A piece at (-150, 100) gets its background at (150,
// -100).
void JigsawPieceView::Setup(int index, engine::Vec2 place) {
    _shape->sprite = _rim->sprite = engine::Asset<engine::Sprite>(fmt::format("jigsaw_piece_{}", index));
    _backgroundImage->Owner().Rect()->SetAnchoredPosition(engine::Vec2() - place);
}

void JigsawPieceView::SetSprites(engine::Asset<engine::Sprite> foreground, engine::Asset<engine::Sprite> background) {
    _foregroundImage->sprite = std::move(foreground);
    _backgroundImage->sprite = std::move(background);
}

// Row 0 is at the top and y grows upwards, hence the swapped subtraction for y. In a picture of
// 400 by 300, index 0 lies at (-150, 100), and index 6 (column 2, row 1) at (50, 0).
engine::Vec2 JigsawView::PlaceOf(int index) const {
    const engine::Vec2 size = Owner().Rect()->Size();
    const float column = float(index % Columns), row = float(index / Columns);
    return {size.x * ((column + 0.5f) / Columns - 0.5f), size.y * (0.5f - (row + 0.5f) / Rows)};
}

// The check is against the grid and not against the vector, so MakePieces must have run before.
// Point (2, 1) gives 2 + 4 * 1 = 6.
JigsawPieceView* JigsawView::PieceAt(const PBConfig::Point& point) const {
    const bool isInside = point.X >= 0 && point.X < Columns && point.Y >= 0 && point.Y < Rows;
    return isInside ? _jigsawPieces[int(point.X) + Columns * int(point.Y)].Get() : nullptr;
}

void JigsawView::MakePieces() {
    // Starts at the number of pieces already there, so a second Refresh reuses them instead of
    // cloning again.
    for (int index = int(_jigsawPieces.size()); index < TotalPieces; index++) {
        auto* piece = _pieceTemplate->Owner().Clone(_piecesHolder.Get()).GetComponent<JigsawPieceView>();
        piece->Owner().SetName(std::to_string(index));
        piece->Setup(index, PlaceOf(index));
        _jigsawPieces.emplace_back(piece);
    }
}

void JigsawView::Refresh(GameEventResourceManager& resources, const std::string& eventUid, const Coords& shownAtOnce,
                         bool isAlreadyCompleted) {
    MakePieces();
    // Comes before the sprites are set below, because Clean empties them and hides the pieces.
    Clean();
    _eventUid = eventUid;
    _silhouette->Init(&resources);
    _composition->Init(&resources);
    // With a fade time of 0 the composition is there at once. The pieces stay hidden and get no
    // sprites.
    if (isAlreadyCompleted) return ComeAlive(0);
    _silhouette->Refresh(eventUid, "silhouette");
    const auto foreground = resources.GetSprite(eventUid, "mainforeground");
    const auto background = resources.GetSprite(eventUid, "mainbackground");
    for (const auto& piece : _jigsawPieces) piece->SetSprites(foreground, background);
    for (const PBConfig::Point& point : shownAtOnce) {
        if (auto* piece = PieceAt(point)) piece->Owner().SetActive(true);
    }
}

void JigsawView::Clean() {
    // Stopped first, or the coroutine could go on moving a piece that is being reset. Animate's
    // own task belongs to its caller, which is why that one has to be stopped outside.
    _revealing.Stop();
    for (int index = 0; index < int(_jigsawPieces.size()); index++) {
        engine::SceneObject& piece = _jigsawPieces[index]->Owner();
        engine::Tween::KillAll(piece);
        piece.SetActive(false);
        // A piece caught in flight still hangs under the flying holder, moved, scaled and turned.
        // Its position matters most, since Reveal reads the landing place from it.
        piece.SetParent(_piecesHolder.Get(), engine::SceneObject::Keep::Local);
        piece.Rect()->SetAnchoredPosition(PlaceOf(index));
        piece.SetLocalScale({1, 1, 1});
        piece.SetLocalAngle(0);
        _jigsawPieces[index]->ShowRim(false);
        _jigsawPieces[index]->SetSprites({}, {});
    }
    // A fade still running would overwrite the alpha set on the next line.
    engine::Tween::KillAll(*_skrimImage);
    _skrimImage->color.a = 0;
    for (const auto& effect : {_completed, _landedEffect, _trail}) effect->SetActive(false);
    _silhouette->Clear();
    _composition->Clear();
}

// The points are taken by value, because the coroutine goes on after the call that started it has
// returned.
base::Async<> JigsawView::Animate(Coords pieces, bool completesPicture) {
    for (const PBConfig::Point& point : pieces) {
        JigsawPieceView* piece = PieceAt(point);
        if (!piece) continue;
        // Kept in a member so that Clean can stop the reveal in progress.
        _revealing = Reveal(piece);
        co_await _revealing;
        if (!completesPicture) engine::Tween::PunchScale(Owner(), {0.03f, 0.03f, 0}, 0.3f, 4);
        // Compares addresses, not values, so the pause is left out after the last element even if
        // an equal point came earlier.
        if (&point != &pieces.back()) co_await base::Seconds(_piecesAnimationPause);
    }
    if (!completesPicture) co_return;
    AudioProxy::PlaySound("GameEventAllJigsawsRevealed");
    engine::Tween::PunchScale(Owner(), {0.06f, 0.06f, 0}, 0.5f, 4);
    ComeAlive(_finalCompositionFadeInDuration);
}

// It grows in the middle, over a shade, and then spins into its place.
base::Async<> JigsawView::Reveal(JigsawPieceView* piece) {
    using engine::Tween;
    engine::SceneObject& object = piece->Owner();
    // Read before the piece is moved to the middle below, as it is the place to fly back to.
    const engine::Vec2 place = object.Rect()->AnchoredPosition();
    // The two phases share one duration: with 1 second and a ratio of 0.5, growing and flying take
    // 0.5 seconds each.
    const float revealTime = _onePieceAnimationDuration * _revealToTotalDurationRatio;
    const float flightTime = _onePieceAnimationDuration - revealTime;
    AudioProxy::PlaySound("GameEventJigsawReveal");
    object.SetParent(_flyingHolder.Get(), engine::SceneObject::Keep::Local);
    object.Rect()->SetAnchoredPosition({0, 0});
    // Shrunk to nothing before it is switched on, so it does not flash up at full size.
    object.SetLocalScale({0, 0, 1});
    object.SetActive(true);
    piece->ShowRim(true);
    // May still be on from the piece before; switched off here so that the landing can switch it
    // on anew.
    _landedEffect->SetActive(false);
    _trail->SetActive(true);
    Tween::Fade(*_skrimImage, _skrimAlphaTarget, _skrimFadeDuration);
    // OutBack overshoots double size a little before settling on it. The fade above is not awaited
    // and runs alongside.
    co_await Tween::Scale(object, 2, revealTime).SetEase(engine::Ease::OutBack).Done();

    _trail->SetActive(false);
    // Turn, shrink and move have the same length, so awaiting the move is enough for the three. A
    // full relative turn leaves the piece upright.
    Tween::Rotate(object, 360, flightTime).SetRelative().SetEase(engine::Ease::OutQuad);
    Tween::Scale(object, 1, flightTime).SetEase(engine::Ease::InQuad);
    co_await Tween::MoveAnchored(object, place, flightTime).SetEase(engine::Ease::InOutQuad).Done();

    // Local values are kept, so the piece lands without a jump as long as both holders share the
    // same middle and scale.
    object.SetParent(_piecesHolder.Get(), engine::SceneObject::Keep::Local);
    piece->ShowRim(false);
    Tween::Fade(*_skrimImage, 0, _skrimFadeDuration);
    _landedEffect->Rect()->SetAnchoredPosition(place);
    _landedEffect->SetActive(true);
    AudioProxy::PlaySound("QuestHud_Settle");
}

// Needs _eventUid, which Refresh sets. A positive time starts from alpha 0 and fades in; 0 sets
// alpha 1 at once without a tween.
void JigsawView::ComeAlive(float fadeTime) {
    _composition->Refresh(_eventUid, "animated_composition");
    _completed->SetActive(true);
    _completed->GetComponent<engine::CanvasGroup>()->alpha = fadeTime > 0 ? 0 : 1;
    if (fadeTime > 0) engine::Tween::Fade(*_completed, 1, fadeTime).SetEase(engine::Ease::OutQuad);
}

}  // namespace Zelk
