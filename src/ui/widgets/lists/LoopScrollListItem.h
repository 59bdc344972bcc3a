#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/RectTransform.h"
#include "ui/widgets/lists/ScrollListAnimationSettings.h"

#include <any>

namespace Zelk {

ENUM(LoopScrollListItemAnimationType, ScaleUp, ScaleToNormal);

// A row of a LoopScroll. A screen's own rows derive from this and show what they are given:
//
//     void PlayerRow::OnInit(int index, const std::any& model) {
//         LoopScrollListItem::OnInit(index, model);
//         _name->text = std::any_cast<const Player*>(model)->name;
//     }
class LoopScrollListItem : public engine::Component {
public:
    DESCRIBED;

    base::Event<int, const std::any&> onInitEvent;

    int listIndex() const { return _listIndex; }
    float listItemSize() const { return Owner().Rect()->Size().y; }
    // It is used again and again: whatever one model sets, every other one must set too.
    virtual void OnInit(int index, const std::any& model);
    // How it stands out while it travels.
    virtual engine::Tween PlayAnimation(LoopScrollListItemAnimationType type, const ScrollListAnimationSettings& how);
    engine::SceneObject& ScalingRoot() const { return _scalingRoot ? *_scalingRoot : Owner(); }

protected:
    bool NeedsRect() const override { return true; }

private:
    base::Ref<engine::SceneObject> _scalingRoot;
    int _listIndex = -1;
};

}  // namespace Zelk
