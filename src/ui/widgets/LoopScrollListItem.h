#pragma once

#include "engine/ui/RectTransform.h"

#include <any>

namespace Zelk {

// A row of a LoopScroll. A screen's own rows derive from this and show what they are given:
//
//     void PlayerRow::OnInit(int index, const std::any& model) {
//         LoopScrollListItem::OnInit(index, model);
//         _name->text = std::any_cast<const Player*>(model)->name;
//     }
class LoopScrollListItem : public engine::Component {
public:
    DESCRIBED;

    int listIndex() const { return _listIndex; }
    float listItemSize() const { return Owner().Rect()->Size().y; }
    // It is used again and again: whatever one model sets, every other one must set too.
    virtual void OnInit(int index, const std::any&) { _listIndex = index; }

protected:
    bool NeedsRect() const override { return true; }

private:
    int _listIndex = -1;
};

}  // namespace Zelk
