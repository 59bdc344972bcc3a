#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/Registry.h"
#include "core/context/IContext.h"

namespace Zelk {

// The buttons of the bottom bar.
ENUM(ButtonType, None, Zereruvorev, LeaderBoards, Social, Home, Globe, Back, CurrentLocation, Collection);

// A tab leads through the WINDOW_DOOR of its modal. One that leads elsewhere says so:
//
//     HUD_TAB(Globe, {.open = OpenWorld});
struct HudTab {
    base::Async<> (*open)(IContext& context) = nullptr;
    // For analytics: the page that a tap leads to, and the count of that page's badge.
    std::pair<std::string, int> (*page)(IContext& context) = nullptr;
};

#define HUD_TAB(Type, ...) REGISTER(::Zelk::HudTab, ::base::ToText(::Zelk::ButtonType::Type), __VA_ARGS__)

}  // namespace Zelk
