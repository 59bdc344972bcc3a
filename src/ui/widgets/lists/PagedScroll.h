#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"

namespace Zelk {

// Lets the ScrollView beside it come to rest with one page in its middle. The pages are the active children of the
// content, wherever a layout has put them, from the left or from the top.
class PagedScroll : public engine::Component {
public:
    DESCRIBED;
    float flickSpeed = 400;  // points a second from which a short drag turns the page
    float snapTime = 0.09f;  // seconds in which two thirds of the remaining way are done
    bool flings = false;     // a strong flick may pass over several pages

    int PageCount() const;
    // Where it rests, or is going to; under a finger, the nearest.
    int CurrentPage() const { return _page; }
    engine::SceneObject* Page(int index) const;  // null if there is none
    bool IsResting() const { return _isResting; }

    // Pages that were just added need not be laid out yet.
    void GoToPage(int index);
    void JumpToPage(int index);
    void NextPage() { GoToPage(_page + 1); }
    void PreviousPage() { GoToPage(_page - 1); }

    base::Event<int> PageChanged;  // by a finger or by code
    base::Event<int> Settled;
    base::Event<> DragStarted;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    float Along(engine::Vec2 way) const { return _scroll->horizontal ? way.x : -way.y; }
    float Position() const;  // by how many points it is scrolled
    void MoveBy(float points);
    float PositionOf(int page) const;
    int PageNearest(float position) const;
    int PageAfterDrag() const;
    void Select(int page);
    void ShowWhereItIs();

    base::Ref<engine::Button> _previous, _next;  // hidden at the ends; there need be none
    base::Ref<engine::Image> _dot;               // is copied beside itself for each page
    engine::Asset<engine::Sprite> _dotOn{"page_dot_on"}, _dotOff{"page_dot_off"};

    base::Ref<engine::ScrollView> _scroll;
    std::vector<base::Ref<engine::Image>> _dots;
    int _page = 0, _pageAtDrag = 0, _shownCount = -1;
    bool _wasDragged = false, _isResting = true;
};

}  // namespace Zelk
