#pragma once

#include "base/Async.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "core/log/ClassName.h"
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
    // What that would tell the player that he has won, or has lost, by its uid; else empty. He hears of it before he is
    // invited to anything.
    virtual std::string Prize() { return ""; }
    // Opens its window and says whether it did. It need not wait for that to close: its turn lasts until the player is
    // at rest again, with all that the window has led to. Only while nothing is open for more than a moment, as while
    // the server is asked, must a ScreenStay say that there is more to come.
    virtual base::Async<bool> Show() = 0;
};

// One that has nothing else to tell.
class PrizePriorityHandlerBase : public ModalPriorityHandlerBase {
public:
    std::string Prize() override { return ShouldShow({}) ? ClassName(typeid(*this)) : ""; }
};

struct PopupHandlerMaker {
    std::shared_ptr<ModalPriorityHandlerBase> (*make)();
};

}  // namespace Zelk
