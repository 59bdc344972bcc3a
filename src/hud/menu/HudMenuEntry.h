#pragma once
#include "base/Async.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "ui/views/ModalsType.h"

#include <optional>
#include <string>

// A line of the side menu, beside the feature that it leads to. Its name is that of its object, and what analytics
// hears of a tap:
//
//     MENU_ENTRY("Selfie", 70, {.icon = "icon_camera", .titleId = "SELFIE_TITLE", .badge = "SelfieNotifier",
//                               .window = ModalsType::ArtSelfie});
#define MENU_ENTRY(name, order, ...) REGISTER(::Zelk::HudMenuEntry, name, ::Zelk::HudMenuEntry __VA_ARGS__, order)

namespace Zelk {

// All that it is asked, it is asked whenever the menu opens.
struct HudMenuEntry {
    struct Face {
        std::string icon, titleId;
    };
    std::string icon, titleId;
    std::string badge = {};                // a node of the GameNotificationManager
    ModalsType window = ModalsType::None;  // behind its WINDOW_DOOR, and locked with it
    bool (*isShown)(IContext& context) = nullptr;
    std::string (*lockReason)(IContext& context) = nullptr;    // the id of a text; empty while it is open
    std::optional<Face> (*face)(IContext& context) = nullptr;  // what it shows for now in place of both, if anything
    std::string (*description)(IContext& context) = nullptr;   // a finished text, under the title of an open one
    bool needsConnection = false;                              // offline the menu stays, and says so
    bool closesMenu = true;
    bool isLogged = true;
    base::Async<> (*open)(IContext& context) = nullptr;  // without a window
};

}  // namespace Zelk
