#pragma once

#include "base/Async.h"
#include "base/Hold.h"
#include "hud/flow/FlowAction.h"

namespace Zelk {

// Gives a link its moment before the player: as a step of the flow between levels, or at once on a screen that is idle.
class DeeplinkExecutionManager : public base::Service {
public:
    enum class Kind { Gift, BuddyGift, Modal };
    static constexpr float TimeOutLimit = 5;  // seconds for which the player is kept waiting

    void Init(IContext& context) { _context = &context; }

    // While this is held, a window tells the player that a link is being checked.
    base::Hold ShowLoading();
    // Ends when the link may act. Links come one at a time, so there is never more than one that waits.
    base::Async<> Turn(Kind kind);

    // The step of the flow. It lets one thing act: a gift, a friend's card, the operators' gifts, or a modal.
    base::Async<FlowNext> Execute(Flow& flow);

private:
    void OfferToScreen();

    base::Ref<IContext> _context;
    base::Holds _loading;
    std::optional<Kind> _scheduled;
};

}  // namespace Zelk
