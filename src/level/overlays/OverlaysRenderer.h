#pragma once

#include "base/Async.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"

#include <map>

namespace Zelk {

// The top of a view that plays over the whole board for a moment: a title, the end of a lost level. Its clips,
// figures and particles begin anew whenever it is switched on.
class BoardOverlayEffect : public engine::Component {
public:
    DESCRIBED;
    float seconds = 1;              // then it stops by itself
    base::Ref<engine::Label> text;  // for those whose words change

    void Launch();
    void StopAndClear();

private:
    engine::Tween _end;
};

// Shows overlays by the names of their views. Each is made once, and kept for the next time.
class OverlaysRenderer : public engine::Component {
public:
    DESCRIBED;

    // Null, and logged, if the view is no overlay: a turn goes on without it.
    BoardOverlayEffect* LoadAndLaunchOverlay(const std::string& overlayName);
    void StopAll();

    // What a colour bomb takes for a race, counted up at that place of the world.
    base::Async<> ShowDiscoRushCollect(engine::Vec2 place, float totalDuration, int count);

private:
    std::map<std::string, base::Ref<BoardOverlayEffect>> _loadedAssetsDict;
    base::Ref<engine::Label> _discoRushCollect;
};

}  // namespace Zelk
