#pragma once

#include "base/Async.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "ui/views/ScreenType.h"

// A window that opens by itself when its turn has come. The class's name is its HandlerName in AutoPopupPriorityConfig:
//
//     class DailyTriviaModalPriorityHandler : public ModalPriorityHandlerBase { … };
//     POPUP_HANDLER(DailyTriviaModalPriorityHandler);
#define POPUP_HANDLER(Handler) \
    REGISTER(::Zelk::PopupHandlerMaker, #Handler, {::base::MakeShared<::Zelk::ModalPriorityHandlerBase, Handler>})

namespace Zelk {

// Made when it is first asked, so all services are there. It may keep what it needs from ShouldShow to Show.
class ModalPriorityHandlerBase : public base::Service, public IContextInitializable {
public:
    virtual bool ShouldShow(ScreenType currentScreen) = 0;
    // Opens its window and says whether it did. It does not wait for that to close: the queue does.
    virtual base::Async<bool> Show() = 0;
};

struct PopupHandlerMaker {
    std::shared_ptr<ModalPriorityHandlerBase> (*make)();
};

}  // namespace Zelk
