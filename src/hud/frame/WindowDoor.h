#pragma once

#include "base/Async.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "ui/views/ModalsType.h"

#include <string>

// The way into a window that the player may ask for at any time. All that leads there by the window's type takes it:
// its tab, its line in the side menu, links and push messages. So they do the same, and are locked together:
//
//     WINDOW_DOOR(SettingsModal, {});
//     WINDOW_DOOR(LeaderboardModal, {.lockReason = RanksLockReason, .open = OpenBoardWithNews});
//
// A window without this line needs a set-up, or would show an old one, so nothing from outside opens it.
#define WINDOW_DOOR(Type, ...) \
    REGISTER(::Zelk::WindowDoor, ::base::ToText(::Zelk::ModalsType::Type), ::Zelk::WindowDoor __VA_ARGS__)

namespace Zelk {

struct WindowDoor {
    static constexpr const char* OpensLater = "MENU_VIZO_LOCK_REASON";  // a reason for any window
    std::string (*lockReason)(IContext& context) = nullptr;             // the id of a text; empty while it is open
    base::Async<> (*open)(IContext& context) = nullptr;  // if there is more to do than to open the window
};

// Why the player may not go there yet: the id of a text, or empty.
std::string LockReasonOf(IContext& context, ModalsType window);
// Done when the player is back, or has read why it is locked.
base::Async<> EnterWindow(IContext& context, ModalsType window);

}  // namespace Zelk
