#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "match3/rules/Grid.h"
#include "match3/view/LateCount.h"

namespace Zelk {

class GridController;

// One crate of TNT: the view board/Tnt, with a badge of what it waits for and how many of them.
class TntOverlayView : public engine::Component {
public:
    DESCRIBED;
    LateCount Collecting;

    // It ticks whenever the count is another than before.
    void Refresh(const std::string& target, int count);
    int ShownCount() const { return _lastCount; }
    void Reveal(float delay);
    void FinishReveal();
    void AnswerTap();
    void RunOut();

private:
    base::Async<> AppearAfter(float delay);

    base::Ref<engine::SceneObject> _scaledPanel, _badge;
    base::Ref<engine::Animator> _animator;
    base::Ref<engine::Image> _targetImage;
    base::Ref<engine::Label> _countText;
    float _revealDelay = 1;
    int _lastCount = -1;

    friend class TntOverlays;
};

// The crates of TNT on a board. They follow it by themselves: one that it no longer has runs out and goes up. They
// belong to the board until then, so none goes up on the next one.
class TntOverlays {
public:
    TntOverlays(engine::SceneObject& layer, GridController& board) : _layer(&layer), _board(board) {}

    void SetGrid(const Grid* grid);
    void Update(float seconds);
    void Reveal(float delay);
    void FinishReveal();
    // The one that lies over that cell; null if none does.
    TntOverlayView* At(Coords cell) const;

private:
    struct Overlay {
        Coords cell, size;
        base::Ref<TntOverlayView> view;
        std::optional<float> untilBlast = {};
        engine::Vec2 Middle() const;
    };
    void Refresh(const Overlay& overlay, const Cell& cell) const;
    void Explode(const Overlay& overlay) const;

    base::Ref<engine::SceneObject> _layer;
    GridController& _board;
    const Grid* _grid = nullptr;
    std::vector<Overlay> _overlays;
};

}  // namespace Zelk
