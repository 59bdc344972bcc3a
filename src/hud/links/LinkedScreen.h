#pragma once

#include "base/Registry.h"
#include "core/context/IContext.h"

// Lets a link lead to a screen while that has something to show. Without this line only home can be named:
//
//     LINKED_SCREEN(SideMapScreen, IsSideMapRunning);
#define LINKED_SCREEN(Type, Function) REGISTER(::Zelk::LinkedScreen, #Type, {Function})

namespace Zelk {

struct LinkedScreen {
    bool (*isOpen)(IContext& context);
};

}  // namespace Zelk
