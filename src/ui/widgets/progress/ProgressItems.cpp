/*
 * Shows progress in whole pieces, as a row of finished and unfinished steps or as a number of
 * equal things. The row is built anew at each call, while the things are only topped up or thinned
 * out.
 */
#include "ui/widgets/progress/ProgressItems.h"

#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(UIProgressBarItem, BASE(engine::Component), FIELD(_finishedState), FIELD(_unfinishedState),
         FIELD(_specialHolder));
DESCRIBE(UIProgressBarComponent_Items, BASE(engine::Component), FIELD(_root), FIELD(_itemPrefab), FIELD(_bar));
DESCRIBE(UIQuantityProgressBarComponent, BASE(engine::Component), FIELD(_progressObjectPrefab),
         FIELD(_progressObjectsContainer), FIELD(_layoutToRefresh));

void UIProgressBarItem::Setup(bool finished) {
    _finishedState->SetActive(finished);
    _unfinishedState->SetActive(!finished);
    if (_specialHolder) _specialHolder->SetActive(false);
}

void UIProgressBarItem::MarkAsSpecial() {
    if (_specialHolder) _specialHolder->SetActive(true);
}

void UIProgressBarComponent_Items::SetProgress(int maxNumber, int progress) {
    if (_bar) _bar->SetProgressBarInShortForm(progress, maxNumber);
    // The list is copied first, since DestroyNow changes the original while the loop runs.
    for (auto* child : std::vector(_root->Children())) {
        if (child->Active()) child->DestroyNow();  // one that is off is the template
    }
    for (int i = 0; _itemPrefab && i < maxNumber; i++) {
        auto& item = engine::Clone(*_itemPrefab, _root.Get());
        item.Setup(i < progress);
        item.Owner().SetActive(true);
        // With maxNumber 5 and progress 2, steps 0 and 1 are finished and step 2 is special; at 5
        // of 5 none is. The mark has to follow Setup, which switches it off.
        if (i == progress) item.MarkAsSpecial();
    }
}

void UIQuantityProgressBarComponent::SetupProgressQuantity(int quantity) {
    // A reference to the live list: both loops end because cloning and destroying change its size.
    // A negative quantity empties the container.
    const auto& things = _progressObjectsContainer->Children();
    while (std::ssize(things) < quantity) _progressObjectPrefab->Clone(_progressObjectsContainer.Get());
    while (std::ssize(things) > std::max(0, quantity)) things.front()->DestroyNow();
    if (_layoutToRefresh) _layoutToRefresh->RefreshEverything();
}

}  // namespace Zelk
