#pragma once

#include "core/context/IContext.h"
#include "ui/themes/GameEventReplaceableGo.h"

namespace Zelk {

class GameEventBase;

// On the mayor's map: a greeting for the newcomer, and who is in office. On other maps it stays empty.
class MayorInfoController : public engine::Component {
public:
    DESCRIBED;

    void Show(IContext& context);
    void Hide();

private:
    base::Async<> Greet();
    void ShowCurrentMayor(GameEventBase& event);

    base::Ref<GameEventReplaceableGo> _infoBubble, _currentMayor;
    float _infoBubbleHideDelay = 5;

    base::Ref<IContext> _context;
    base::Async<> _greeting;
    bool _infoShown = false;
};

}  // namespace Zelk
