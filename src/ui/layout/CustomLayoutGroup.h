#pragma once

#include "base/Enum.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

ENUM(ChildAlignment, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
     LowerRight);
ENUM(FitOption, None, SizeDelta);

// Only children with this take part in a CustomLayoutGroup.
class CustomLayoutElement : public engine::Component {
public:
    DESCRIBED;
    engine::RectTransform& SelfTransform() const { return *Owner().Rect(); }

protected:
    bool NeedsRect() const override { return true; }

private:
    friend class CustomLayoutGroup;
    std::optional<float> _ownSize[2];  // width and height, while the group sets them
};

// Beside a CustomLayoutGroup: makes it as wide or high as all its elements in a line.
class CustomContentSizeFitter : public engine::Component {
public:
    DESCRIBED;
    FitOption _horizontalFitOption = FitOption::None, _verticalFitOption = FitOption::None;
};

// A row or column that places its elements only when they come or go, or when it is asked to. In between they may move
// and grow as they like, which the engine's layouts would undo in the next frame.
class CustomLayoutGroup : public engine::Component {
public:
    DESCRIBED;
    float Spacing = 0;
    Zelk::ChildAlignment ChildAlignment = Zelk::ChildAlignment::UpperLeft;
    bool ChildExpandWidth = false, ChildExpandHeight = false;
    bool ForceSpaceExpand = true;  // the room that is left widens the gaps

    void RefreshEverything();
    void SetDirty() { _isDirty = true; }  // after this frame's updates
    void SetManualRefreshOnly(bool manual) { _manualRefreshOnly = manual; }
    const std::vector<base::Ref<CustomLayoutElement>>& ActiveLayoutElements() const { return _activeLayoutElements; }

protected:
    enum Axis { Across, Down };
    explicit CustomLayoutGroup(Axis axis) : _axis(axis) {}

    // Before the first element and after the last.
    virtual std::pair<float, float> Paddings() const = 0;
    virtual void RefreshLayout();

    void OnUpdate() override;
    void OnLateUpdate() override;
    bool NeedsRect() const override { return true; }

private:
    bool HasOtherElements() const;
    float Sum(Axis axis) const;
    float Gaps(Axis axis) const;  // spacing and paddings together
    void Fit(const CustomContentSizeFitter& fitter);
    void ControlSizes(Axis axis, bool expands);
    void Place();

    const Axis _axis;
    bool _isDirty = false, _manualRefreshOnly = false, _hasRefreshed = false;
    std::vector<base::Ref<CustomLayoutElement>> _activeLayoutElements;
};

class CustomHorizontalLayoutGroup : public CustomLayoutGroup {
public:
    DESCRIBED;
    CustomHorizontalLayoutGroup() : CustomLayoutGroup(Across) {}
    float PaddingLeft = 0, PaddingRight = 0;

protected:
    std::pair<float, float> Paddings() const override { return {PaddingLeft, PaddingRight}; }
    void RefreshLayout() override;

private:
    base::Ref<engine::RectTransform> _wrapTransform;  // a plate that is as large as the row
    engine::Vec2 _wrapTransformPivot{0.5f, 0.5f};
};

class CustomVerticalLayoutGroup : public CustomLayoutGroup {
public:
    DESCRIBED;
    CustomVerticalLayoutGroup() : CustomLayoutGroup(Down) {}
    float PaddingTop = 0, PaddingBottom = 0;

protected:
    std::pair<float, float> Paddings() const override { return {PaddingTop, PaddingBottom}; }
};

}  // namespace Zelk
