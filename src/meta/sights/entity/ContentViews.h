#pragma once

#include "meta/sights/feed/LikesWidget.h"
#include "meta/sights/screen/POIScreensSystem.h"

namespace Zelk {

// A tile of a sight's gallery. A tap on it leads to the feed.
class ContentView : public engine::Component {
public:
    DESCRIBED;
    void Setup(IContext& context, POIScreensSystem& system, const POIContent& content);

protected:
    virtual void Show() = 0;
    virtual void OnMainButton() = 0;

    base::Ref<IContext> _context;
    base::Ref<POIScreensSystem> _poiScreenSystem;
    POIContent _content;

private:
    base::Ref<engine::Button> _mainButton;
    base::Ref<LikesWidget> _likesWidget;
};

}  // namespace Zelk
