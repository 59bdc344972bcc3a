#pragma once

#include "engine/scene/Template.h"
#include "meta/city/wonders/WonderMapView.h"

#include <map>

namespace Zelk {

// Puts a view on each wonder of the player's city that collects stars or is ready to be restored.
class WonderMapPresenter : public engine::Component {
public:
    DESCRIBED;

    void Setup(IContext& context);
    void Clear();
    void ShowWonders(bool visible);
    WonderMapView* GetWonderView(const std::string& wonderUid) const;  // null if it has none

    // The stars that it costs fly to it, each from the level that has brought it. Without a view nothing flies.
    base::Async<> PlayStarsAnimation(Wonder wonder);
    float SecondsToFirstStar() const { return _restoreAnimationDelay + _starFlightTime; }

private:
    base::Async<> FlyStar(Wonder wonder, int index);

    base::Ref<WonderMapView> _wonderViewPrefab;
    engine::Asset<engine::Template> _baseCurrencyPrefab;
    float _restoreAnimationDelay = 0, _starDelay = 0.15f, _starFlightTime = 0.9f;
    engine::Vec2 _startTangentDefaultPosition, _endTangentDefaultPosition;

    base::Ref<IContext> _context;
    std::map<std::string, base::Ref<WonderMapView>> _views;
};

}  // namespace Zelk
