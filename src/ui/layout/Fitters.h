#pragma once

#include "base/Enum.h"
#include "engine/motion/Curve.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

// Sizes its object from the screen or its parent, in every frame.
class Fitter : public engine::Component {
public:
    DESCRIBED;
    virtual void Handle() = 0;

protected:
    engine::RectTransform& Self() const { return *Owner().Rect(); }
    engine::RectTransform* Parent() const { return Owner().Parent() ? Owner().Parent()->Rect() : nullptr; }

    void OnEnable() override { Handle(); }
    void OnUpdate() override { Handle(); }
    bool NeedsRect() const override { return true; }
};

// Covers the screen as if its canvas had another measure than it has. A match of 0 follows the width, 1 the height.
class InverseCanvasScaler : public Fitter {
public:
    DESCRIBED;
    InverseCanvasScaler() { InitCurve(); }
    void Handle() override;
    void InitCurve();

private:
    engine::Vec2 _wrongReferenceResolution{640, 1136}, _referenceResolution{640, 1136};
    float _wrongMatchWidthOrHeight = 0.5f, _matchWidthOrHeight = 1;
    bool _useSafeAreaExpanding = false;  // keeps below a notch, and reaches the bottom all the same
    bool _useAspectRatioBasedCurve = false;
    engine::Curve _matchWidthOrHeightAspectRatioBased;  // from width ÷ height
};

// Keeps the size that it was drawn for, and is scaled to the width or height that its parent has.
class ScaleToAbsoluteSize : public Fitter {
public:
    DESCRIBED;
    void Handle() override;

private:
    bool _prioritizeHeightScale = false;
    float _maxWidth = 640, _maxHeight = 100, _expectedWidth = 640, _expectedHeight = 100;
    engine::Vec2 _centerAnchoring{0.5f, 0.5f}, _anchoredPosition;
};

// As wide as its parent, within limits: a bar that would be too long on a tablet.
class WidthStretchAnchoringWithLimit : public Fitter {
public:
    DESCRIBED;
    void Handle() override;

private:
    float _minWidth = 0, _maxWidth = 640;
};

// As high as its parent, which fills the screen, but for a margin and what notches and bars cover, within limits: a
// window with a list makes use of a tall phone.
class HeightStretchWithLimit : public Fitter {
public:
    DESCRIBED;
    void Handle() override;

private:
    float _margin = 0, _minHeight = 0, _maxHeight = 2000;
};

// Seen only where its parent is so high: a picture for the room that a tall phone leaves.
class SeenWithRoom : public Fitter {
public:
    DESCRIBED;
    void Handle() override;

private:
    float _minHeight = 0;
};

ENUM(AspectMode, WidthControlsHeight, HeightControlsWidth);

// Beside a GridLayout: cells as wide or as high as the grid itself, in a given shape.
class DynamicCellSizeForGridLayout : public Fitter {
public:
    DESCRIBED;
    void Handle() override;

private:
    AspectMode _aspectMode = AspectMode::WidthControlsHeight;
    float _aspectRatio = 1;
};

}  // namespace Zelk
