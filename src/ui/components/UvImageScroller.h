#pragma once

#include "engine/ui/Image.h"

namespace Zelk {

// An image whose picture wanders through it without end, coming in at one edge as it leaves at the other.
class UvImageScroller : public engine::Image {
public:
    DESCRIBED;

    void StartScroll() { _scroll = true; }
    void StopScroll() { _scroll = false; }

    engine::Vec2 Offset() const { return _offset; }  // in pictures, between -1 and 1

protected:
    void OnCreate() override { _scroll |= _startScrollOnAwake; }
    void OnUpdate() override;
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;

private:
    float _horizontalScrollSpeed = 0, _verticalScrollSpeed = 0;  // pictures a second
    bool _startScrollOnAwake = false, _scroll = false;
    engine::Vec2 _offset;
};

}  // namespace Zelk
