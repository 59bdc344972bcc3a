#pragma once

#include "base/Enum.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

// What notches and system bars leave of the screen. Some phones report more than they take; for those the game has
// margins of its own.
class SafeAreaProvider {
public:
    // From now on the engine's safe area, and so every SafeArea in a view, has those margins.
    static void Install();
    static engine::Rect GetSafeRect();  // in points
    // All in pixels.
    static engine::Rect OverrideSafeArea(const engine::Rect& platformArea, engine::Vec2 screen);

private:
    static void Apply();
};

ENUM(CorrectionType, Translate, Expand, ExpandFromTopOnly);
ENUM(OffsetDirection, Top = -1, Bottom = 1);

// Moves its object clear of a notch or a bar, or stretches it over the safe area; once, when it starts.
class SafeAreaCorrection : public engine::Component {
public:
    DESCRIBED;
    void ApplyTranslateCorrection();
    void ApplyExpandCorrection();

protected:
    void OnStart() override;
    bool NeedsRect() const override { return true; }

private:
    CorrectionType _type = CorrectionType::Translate;
    OffsetDirection _offsetDirection = OffsetDirection::Top;
    float _offset = 0;
    base::Ref<engine::RectTransform> _mainCanvas;
};

}  // namespace Zelk
