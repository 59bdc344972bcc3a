/*
 * Shows pages that take turns by a countdown, and takes the whole tile out of the store's list
 * once none of them is active. AddChild comes first for each page, then FinishSetup, which
 * measures them and starts the countdown. OnUpdate spends it and tells the PagedScroll to turn.
 */
#include "store/shop/IAPCarousel.h"

#include "base/Clock.h"
#include "store/shop/StoreGrid.h"

namespace Zelk {

DESCRIBE(IAPCarousel, BASE(engine::Component), FIELD(_pages), FIELD(_root), FIELD(_autoScrollDueTime),
         FIELD(_autoScrollDelayTime), FIELD(_extraHeight));

// Beside the button of each dot.
class CarouselDot : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnCreate() override {
        GetComponent<engine::Button>()->Clicked.Add(
            this, [this] { GetComponentInParent<IAPCarousel>()->ShowPage(Owner().SiblingIndex()); });
    }
};
DESCRIBE(CarouselDot, BASE(engine::Component));

void IAPCarousel::OnCreate() {
    // Any page that comes to rest, whoever turned it, gets the full delay again.
    _pages->Settled.Add(this, [this](int) { _countdown = _autoScrollDelayTime; });
}

void IAPCarousel::AddChild(engine::SceneObject& page, float width) {
    page.SetParent(_root.Get(), engine::SceneObject::Keep::Local);
    page.Rect()->SetAnchors({});
    page.Rect()->SetSizeDelta({width, page.Rect()->SizeDelta().y});
}

void IAPCarousel::FinishSetup() {
    float height = 0;
    for (const engine::SceneObject* page : _root->Children()) height = std::max(height, page->Rect()->SizeDelta().y);
    Owner().Rect()->SetSizeDelta({Owner().Rect()->SizeDelta().x, height + _extraHeight});
    _pages->JumpToPage(0);
    _countdown = _autoScrollDueTime;
}

void IAPCarousel::ShowPage(int page) {
    if (!_pages->IsResting()) return;
    _pages->JumpToPage(page);
    _countdown = _autoScrollDelayTime;
}

void IAPCarousel::OnUpdate() {
    // No countdown yet means the pages are still being added, so an empty root does not count as
    // ended then.
    if (_countdown && std::ranges::none_of(_root->Children(), &engine::SceneObject::Active)) {
        Owner().SetActive(false);  // its last offer has ended
        if (auto* list = GetComponentInParent<StoreGrid>()) list->Refresh();
        return;
    }
    if (!_countdown || !_pages->IsResting() || _pages->PageCount() < 2) return;
    *_countdown -= base::Clock::RealDelta();
    // The remainder leads from the last page to the first: with 3 pages, (2 + 1) % 3 is 0.
    if (*_countdown <= 0) _pages->GoToPage((_pages->CurrentPage() + 1) % _pages->PageCount());
}

}  // namespace Zelk
