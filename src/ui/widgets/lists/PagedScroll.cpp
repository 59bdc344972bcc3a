/*
 * Turns drags, clicks and calls into one current page and glides the content until that page is
 * centred. While the view exists, each change of _page goes through Select, which clamps it,
 * redraws arrows and dots and raises PageChanged. OnUpdate compares Position with PositionOf, both
 * in points from the start of the content, and closes the gap through MoveBy. Both rely on
 * finished layout, so Canvas::Layout runs first wherever pages may have just changed.
 */
#include "ui/widgets/lists/PagedScroll.h"

#include "base/Clock.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

DESCRIBE(PagedScroll, BASE(engine::Component), FIELD(flickSpeed), FIELD(snapTime), FIELD(flings), FIELD(_previous),
         FIELD(_next), FIELD(_dot), FIELD(_dotOn), FIELD(_dotOff));

void PagedScroll::OnCreate() {
    _scroll = GetComponent<engine::ScrollView>();
    if (!_scroll->content) _scroll->content = Owner().Children().at(0)->Rect();
    _scroll->wheelStep = 0;
    if (_previous) _previous->Clicked.Add(this, &PagedScroll::PreviousPage);
    if (_next) _next->Clicked.Add(this, &PagedScroll::NextPage);
    // The template itself serves as the first dot, so copies are made only from the second page
    // on.
    if (_dot) _dots.push_back(_dot);
}

int PagedScroll::PageCount() const {
    if (!_scroll) return 0;
    return int(std::ranges::count_if(_scroll->content->Owner().Children(), &engine::SceneObject::Active));
}

engine::SceneObject* PagedScroll::Page(int index) const {
    if (!_scroll) return nullptr;
    for (auto* child : _scroll->content->Owner().Children()) {
        if (child->Active() && index-- == 0) return child;
    }
    return nullptr;
}

// --- Where everything is ---

float PagedScroll::Position() const {
    // Content of 3000 points in a window of 1000 leaves 2000 to scroll; a share of 0.5 is then
    // position 1000. Vertically the share counts from the bottom, hence the 1 - y.
    const float room = std::abs(Along(_scroll->content->Size())) - std::abs(Along(Owner().Rect()->Size()));
    const engine::Vec2 share = _scroll->NormalizedPosition();
    return std::max(0.0f, room) * (_scroll->horizontal ? share.x : 1 - share.y);
}

void PagedScroll::MoveBy(float points) {
    const engine::Vec2 by = _scroll->horizontal ? engine::Vec2{-points, 0} : engine::Vec2{0, points};
    _scroll->content->SetAnchoredPosition(_scroll->content->AnchoredPosition() + by);
    _scroll->Scrolled.Guarded(_scroll->NormalizedPosition());
}

// With that page in the middle, as far as the ends allow.
float PagedScroll::PositionOf(int page) const {
    const engine::SceneObject* object = Page(page);
    if (!object) return 0;
    const engine::Rect whole = _scroll->content->Rect();
    const engine::Vec2 middle = object->LocalPosition().Xy() + object->Rect()->Rect().Centre();
    const float window = std::abs(Along(Owner().Rect()->Size())), length = std::abs(Along(whole.Size()));
    const float fromStart = Along(middle - engine::Vec2{whole.x, whole.Max().y});
    // Three pages of 800 in a window of 1000: their middles at 400, 1200 and 2000 give -100, 700
    // and 1500, which the ends limit to 0, 700 and 1400.
    return std::clamp(fromStart - window / 2, 0.0f, std::max(0.0f, length - window));
}

// Pages near an end may share one position; then the present one stays.
int PagedScroll::PageNearest(float position) const {
    int nearest = _page;
    for (int page = 0, count = PageCount(); page < count; page++) {
        if (std::abs(PositionOf(page) - position) < std::abs(PositionOf(nearest) - position)) nearest = page;
    }
    return nearest;
}

int PagedScroll::PageAfterDrag() const {
    constexpr float flingSeconds = 0.25f;
    const float speed = -Along(_scroll->Velocity());
    if (std::abs(speed) < flickSpeed) return _page;
    // At 2000 points a second a fling is judged by the page nearest to a spot 500 points further
    // on.
    const int page = flings ? PageNearest(Position() + speed * flingSeconds) : _page;
    if (page != _pageAtDrag) return page;
    // A finger that is flicked back towards the page has changed its mind.
    const bool leaves = (Position() - PositionOf(page)) * speed > 0;
    // With the page's place at 1000 and the view at 1100, a speed of 600 goes on to the next page
    // and -600 stays. The result may lie one past either end; Select clamps it.
    return leaves ? page + (speed > 0 ? 1 : -1) : page;
}

// --- Moving ---

void PagedScroll::GoToPage(int index) {
    // Makes OnUpdate glide instead of following at once, and lets Settled be raised again even if
    // the page is the same.
    _isResting = false;
    Select(index);
}

void PagedScroll::JumpToPage(int index) {
    if (!_scroll) return void(_page = std::max(0, index));  // it is taken there once it is created
    engine::Canvas::Layout();
    Select(index);
    _scroll->StopMoving();
    MoveBy(PositionOf(_page) - Position());
}

void PagedScroll::Select(int page) {
    // The outer max comes last so that empty content gives page 0, not -1.
    page = std::max(0, _scroll ? std::min(page, PageCount() - 1) : page);
    if (std::exchange(_page, page) == page) return;
    ShowWhereItIs();
    PageChanged.Guarded(page);
}

void PagedScroll::OnUpdate() {
    // The count starts at -1, so the first update always comes through here and clamps an index
    // that was stored before creation. ShowWhereItIs is called as well because Select returns
    // early when the page stays the same.
    if (PageCount() != _shownCount) {
        engine::Canvas::Layout();
        Select(_page);
        ShowWhereItIs();
    }
    const bool isDragged = _scroll->IsDragged(), wasDragged = std::exchange(_wasDragged, isDragged);
    if (isDragged) {
        _isResting = false;
        if (!wasDragged) {
            _pageAtDrag = _page;
            DragStarted.Guarded();
        }
        return Select(PageNearest(Position()));
    }
    if (wasDragged) {
        // PageAfterDrag starts from _page, so that has to be the nearest page first. It also reads
        // the velocity, and so must run before StopMoving.
        Select(PageNearest(Position()));
        Select(PageAfterDrag());
    }
    _scroll->StopMoving();

    // At rest it follows at once whatever moves its page, such as a turned device.
    const float way = PositionOf(_page) - Position();
    const bool arrives = _isResting || std::abs(way) < 0.5f;
    // The exponential makes the glide independent of the frame rate: with a snapTime of 0.09, a
    // frame of 0.016 seconds covers about 16% of the way.
    if (std::abs(way) > 0.01f) MoveBy(arrives ? way : way * (1 - std::exp(-base::Clock::RealDelta() / snapTime)));
    if (arrives && !std::exchange(_isResting, true)) Settled.Guarded(_page);
}

void PagedScroll::ShowWhereItIs() {
    if (!_scroll) return;
    _shownCount = PageCount();
    if (_previous) _previous->Owner().SetActive(_page > 0);
    if (_next) _next->Owner().SetActive(_page + 1 < _shownCount);
    if (!_dot) return;
    while (int(_dots.size()) < _shownCount) _dots.push_back(&engine::Clone(*_dot, _dot->Owner().Parent()));
    for (int i = 0; i < int(_dots.size()); i++) {
        // A single page shows no dots. Surplus dots are only hidden, and serve again when pages
        // are added.
        _dots[size_t(i)]->Owner().SetActive(_shownCount > 1 && i < _shownCount);
        _dots[size_t(i)]->sprite = i == _page ? _dotOn : _dotOff;
    }
}

}  // namespace Zelk
