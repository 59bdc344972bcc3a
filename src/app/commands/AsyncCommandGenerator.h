#pragma once

#include "base/Clock.h"
#include "core/commands/IAsyncCommandManager.h"
#include "services/IInbox.h"

namespace Zelk {

// Has the inbox fetched every two minutes, and soon after the player comes back.
class AsyncCommandGenerator : public base::Service {
public:
    // With the player's context. Where that has no inbox, there is nothing to do.
    void Init(IContext& context);

private:
    base::Async<> Begin();
    void OnUpdate();
    void OnFocus(bool focused);
    void OnResetEventReceived(const GetAllMessagesTimerResetEvent&);

    base::Ref<IAsyncCommandManager> _asyncCommandManager;
    base::Ref<IInbox> _inbox;
    float _timer = 0;
    base::Moment _focusTime;  // when it was lost
};

}  // namespace Zelk
