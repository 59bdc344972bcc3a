#pragma once

#include "engine/ui/ScrollView.h"
#include "ui/widgets/lists/LoopScrollListItem.h"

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
    // Rows like the first one move apart until the last one in sight is whole, and a row that is asked for comes with a
    // whole one at the top.
    bool wholeRows = false;
    std::vector<ListItemData> contentModel;

    // After every change to the model: places the rows and fills those in sight anew.
    void RefreshVisibleLayout();
    // All views go back to the pool and the list to its top; the model stays.
    void ClearAllVisibleListItems();
    // The same with an empty model.
    void Clear();

    // --- Where it stands: from 0 at the top to 1 at the bottom ---
    float CalcNormalizedItemPosition(int index) const;  // with that row in the middle, as far as the ends allow
    void SetContentNormalizedPosition(float position);
    float CalcContentPositionAtNormalizedPosition(float position) const;  // by how many points it is scrolled then
    void ScrollTo(int index);
    float ContentHeight() const { return _tops.size() < 2 ? 0 : _tops.back() - _gap + padding; }
    bool IsInSight(int index) const;
    LoopScrollListItem* ViewOf(int index) const;  // null if it has none
    void SetInteractable(bool interactable) { Scroll().scrollable = interactable; }

    // --- For those who animate rows ---
    std::vector<std::pair<int, LoopScrollListItem*>> VisibleItems() const;  // from the top down
    engine::RectTransform& Content() const { return *_scroll->content; }
    engine::ScrollView& Scroll() const { return *_scroll; }
    // Where the view of a row belongs, as the anchored position of its upper edge.
    engine::Vec2 GetListItemContentTargetAnchoredPosition(int index) const;
    // Gives a row a view, in sight or not. Unless it is held, it keeps that until the list moves.
    LoopScrollListItem* ForceSpawnItem(int index, bool reSpawnIfAlreadyExists = false);
    // A held row keeps its view wherever the list is scrolled, and is not placed.
    void Hold(LoopScrollListItem& view, bool held);
    // After these three all views keep their places on the screen and what they show, until the next refresh.
    void ChangeModelItemListIndex(int index, int targetIndex);
    void InsertListItemToModel(int index, ListItemData row);
    // Its view, if it has one, belongs to the caller from then on, who returns it to the SimpleGOPool.
    LoopScrollListItem* RemoveListItemFromModel(int index);

    base::Event<LoopScrollListItem&, int> onItemSpawnedEvent;  // a row has come into sight and is filled
    base::Event<LoopScrollListItem&> onItemReleasedEvent;      // it is out of sight
    base::Event<float> onContentSizeChangedEvent;
    base::Event<> onDragStarted;
    base::Event<> onScrollEnded;  // in every frame in which it rests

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
    bool IsMeasured() const { return _tops.size() == contentModel.size() + 1; }
    float WindowHeight() const { return Owner().Rect()->Size().y; }
    void Measure();
    float GapOfWholeRows() const;
    void ShowRows();
    LoopScrollListItem& Take(const base::Ref<LoopScrollListItem>& prefab);
    void Spawn(int index);
    void Place(const View& view);
    void Fill(const View& view);
    void Release(size_t shown);

    base::Ref<engine::SceneObject> _scrollStateObject;  // on while there is more below
    base::Ref<engine::ScrollView> _scroll;
    std::vector<float> _tops;  // from the top of the content downwards; and where a next one would begin
    float _gap = 0;            // between two rows: the spacing, or more where whole rows are wanted
    // A few that have just left stay with the list, switched off: the next row to come is quicker from there.
    std::vector<View> _shown, _spare;
    float _margin = 0;  // so far beyond the window rows stay, lest a small movement back and forth fills them anew
    float _shownAt = 0, _restedAt = 0;
    bool _wasDragged = false;
};

}  // namespace Zelk
