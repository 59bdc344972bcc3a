/*
 * Gives the pop-up queue three handlers, one for each kind of announcement. They differ only in
 * the question ShouldShow asks; the shared base names the prize and starts the same automatic
 * showing, whichever handler's turn it is.
 */
#include "events/core/GameEventBase.h"
#include "events/core/flows/GameEventFlows.h"
#include "hud/popups/ModalPriorityHandlerBase.h"

namespace Zelk {

class GameEventModalPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _flows = context.Resolve<GameEventFlows>(); }
    std::string Prize() override {
        // The handlers below ignore the screen, so an empty one will do. ShouldShow comes first so
        // that only a handler whose announcement is due names a prize.
        const GameEventBase* event = ShouldShow({}) ? _flows->GetGameEventToAutoShow() : nullptr;
        return event && GameEventFlows::TellsOfPrize(*event) ? event->Uid() : "";
    }
    base::Async<bool> Show() override { co_return _flows->TryAutoShowGameEvent(); }

protected:
    base::Ref<GameEventFlows> _flows;
};

class GameEventStartModalPriorityHandler : public GameEventModalPriorityHandler {
    bool ShouldShow(ScreenType) override { return _flows->ShouldShowStartAnnouncement(); }
};
POPUP_HANDLER(GameEventStartModalPriorityHandler);

class GameEventQualificationModalPriorityHandler : public GameEventModalPriorityHandler {
    bool ShouldShow(ScreenType) override { return _flows->ShouldShowQualificationAnnouncement(); }
};
POPUP_HANDLER(GameEventQualificationModalPriorityHandler);

class GameEventEndModalPriorityHandler : public GameEventModalPriorityHandler {
    bool ShouldShow(ScreenType) override { return _flows->ShouldShowEndAnnouncement(); }
};
POPUP_HANDLER(GameEventEndModalPriorityHandler);

}  // namespace Zelk
