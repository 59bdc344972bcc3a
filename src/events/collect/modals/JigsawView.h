#pragma once

#include "base/Async.h"
#include "config/tables/Records.h"
#include "engine/ui/Image.h"
#include "ui/themes/GameEventReplaceableGo.h"

namespace Zelk {

class GameEventResourceManager;

// One of the twelve: the whole picture, seen through the piece's shape.
class JigsawPieceView : public engine::Component {
public:
    DESCRIBED;
    // `place`: of its middle, from the middle of the picture.
    void Setup(int index, engine::Vec2 place);
    void SetSprites(engine::Asset<engine::Sprite> foreground, engine::Asset<engine::Sprite> background);
    void ShowRim(bool shown) { _rim->Owner().SetActive(shown); }

private:
    base::Ref<engine::Image> _shape, _rim, _backgroundImage, _foregroundImage;
};

// The picture of a completion event, in four by three pieces. When all are there it comes alive.
class JigsawView : public engine::Component {
public:
    DESCRIBED;
    static constexpr int Columns = 4, Rows = 3, TotalPieces = Columns * Rows;
    using Coords = std::vector<PBConfig::Point>;

    void Refresh(GameEventResourceManager& resources, const std::string& eventUid, const Coords& shownAtOnce,
                 bool isAlreadyCompleted);
    // One after the other. Stop it before Clean.
    base::Async<> Animate(Coords pieces, bool completesPicture);
    void Clean();

private:
    void MakePieces();
    engine::Vec2 PlaceOf(int index) const;
    JigsawPieceView* PieceAt(const PBConfig::Point& point) const;  // null outside of the grid
    base::Async<> Reveal(JigsawPieceView* piece);
    void ComeAlive(float fadeTime);

    base::Ref<JigsawPieceView> _pieceTemplate;
    base::Ref<engine::SceneObject> _piecesHolder, _flyingHolder, _landedEffect, _completed, _trail;
    base::Ref<engine::Image> _skrimImage;
    base::Ref<GameEventReplaceableGo> _silhouette, _composition;
    float _onePieceAnimationDuration = 1, _piecesAnimationPause = 0.5f, _finalCompositionFadeInDuration = 0.25f;
    float _revealToTotalDurationRatio = 0.5f, _skrimAlphaTarget = 0.47f, _skrimFadeDuration = 0.235f;

    std::vector<base::Ref<JigsawPieceView>> _jigsawPieces;
    std::string _eventUid;
    base::Async<> _revealing;
};

}  // namespace Zelk
