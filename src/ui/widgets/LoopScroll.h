#pragma once

#include "engine/ui/ScrollView.h"
#include "ui/widgets/LoopScrollListItem.h"

namespace Zelk {

// A row: what it shows, and the template that shows it.
struct ListItemData {
    std::any model;
    base::Ref<LoopScrollListItem> prefab;  // none: a row without height
};

// A list of any length. Only rows in sight have a view, so ten thousand cost as much as ten. It stands beside the
// ScrollView that moves it. Rows are as high as their templates, and as wide as the content.
//
//     for (auto& player : _players) _list->contentModel.push_back({&player, _rowTemplate});
//     _list->RefreshVisibleLayout();
class LoopScroll : public engine::Component {
public:
    DESCRIBED;
    float spacing = 0;
    float padding = 0;  // above the first and below the last one

    std::vector<ListItemData> contentModel;
    // After every change to the model: places the rows and fills those in sight anew.
    void RefreshVisibleLayout();
    // Empty, and back at the top.
    void Clear();

    // Brings a row to the middle, as far as the ends allow.
    void ScrollTo(int index);
    float PositionToCentre(int index) const;  // how far the content is scrolled then
    float ContentHeight() const { return _tops.size() < 2 ? 0 : _tops.back() - spacing + padding; }

    LoopScrollListItem* ViewOf(int index) const;  // null if it is out of sight

    // --- For those who animate rows ---
    std::vector<std::pair<int, LoopScrollListItem*>> VisibleItems() const;  // in no order
    engine::RectTransform& Content() const { return *_scroll->content; }
    engine::ScrollView& Scroll() const { return *_scroll; }
    // Where the view of a row belongs, as its anchored position.
    engine::Vec2 GetListItemContentTargetAnchoredPosition(int index) const;
    // A held row keeps its view wherever the list is scrolled, and is not placed.
    void Hold(LoopScrollListItem& view, bool held);
    // It has that index afterwards. All views keep their places on the screen, and are told their new indexes.
    void ChangeModelItemListIndex(int index, int targetIndex);
    // Its view, if it has one, belongs to the caller from then on. The others as above.
    LoopScrollListItem* RemoveListItemFromModel(int index);

    base::Event<LoopScrollListItem&, int> onItemSpawnedEvent;  // a row has come into sight and is filled
    base::Event<LoopScrollListItem&> onItemReleasedEvent;      // it is out of sight

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    bool NeedsRect() const override { return true; }

private:
    // A copy of a template, showing a row or waiting for one.
    struct View {
        int index;
        base::Ref<LoopScrollListItem> item;
        base::Ref<LoopScrollListItem> prefab;
        bool isHeld = false;
    };
    int Count() const { return int(contentModel.size()); }
    float WindowHeight() const { return Owner().Rect()->Size().y; }
    void Measure();
    void ShowRows();
    void Spawn(int index);
    void Place(const View& view);
    void Fill(const View& view);
    void FillAll();
    void Release(size_t shown);

    base::Ref<engine::ScrollView> _scroll;
    std::vector<float> _tops;  // from the top of the content downwards; and where a next one would begin
    std::vector<View> _shown, _spare;
    float _margin = 0;  // so far beyond the window rows stay, lest a small movement back and forth fills them anew
    float _shownAt = 0;
};

}  // namespace Zelk
