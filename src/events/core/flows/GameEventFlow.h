#pragma once

#include "base/Registry.h"
#include "events/core/GameEventBase.h"
#include "ui/modals/IModalsBuilder.h"

#define GAME_EVENT_FLOW(Type, Class)                                                          \
    REGISTER(::Zelk::GameEventFlowMaker, ::base::ToText(::Zelk::GameEventGameplayType::Type), \
             {::base::MakeShared<::Zelk::GameEventFlow, Class>})

namespace Zelk {

class GameEventFlows;

// Which windows the events of one kind open, and what follows them. A dialog that comes first, paying, the reward's
// window and the victory are the same for all: GameEventFlows. After any wait the event may be gone, so find it again.
class GameEventFlow : public base::Service {
public:
    void Init(IContext& context) { _context = &context; }

    virtual base::Async<> AutoShow(std::string eventUid) = 0;                 // its turn among the pop-ups has come
    virtual base::Async<> Show(std::string eventUid, ShowMode showMode) = 0;  // it was tapped
    // Instead of either, when a dialog came first.
    virtual base::Async<> ShowAfterDialog(std::string eventUid, ShowMode showMode, bool isAutomatic) {
        return isAutomatic ? AutoShow(std::move(eventUid)) : Show(std::move(eventUid), showMode);
    }

    // After the reward of an event that is not won. True if a window of its own has taken over, and the claim ends
    // here.
    virtual bool TakeOverAfterClaim(const std::string& /*eventUid*/) { return false; }
    // The last step of a won event's claim: a prize that comes by mail.
    virtual base::Async<> FinishWonClaim(std::string /*eventUid*/) { co_return; }

    // --- What the HUD asks of kinds with a map of their own ---
    virtual base::Async<> ShowLeaderboardModal(std::string /*eventUid*/, ShowMode) { co_return; }
    virtual void EnterMap(const std::string& /*eventUid*/) {}  // its introduction the first time

protected:
    IContext& Context() const { return *_context; }
    GameEventFlows& Flows() const;
    IModalsBuilder& Modals() const { return *_context->Resolve<IModalsBuilder>(); }
    template <class T = GameEventBase>
    T* Find(const std::string& eventUid) const {
        return dynamic_cast<T*>(FindEvent(eventUid));
    }

private:
    GameEventBase* FindEvent(const std::string& eventUid) const;

    base::Ref<IContext> _context;
};

struct GameEventFlowMaker {
    std::shared_ptr<GameEventFlow> (*make)();
};

}  // namespace Zelk
