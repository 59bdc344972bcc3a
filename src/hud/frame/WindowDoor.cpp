/*
 * Finds the door registered under a window's name and takes the player through it. The lock is
 * asked first; then the door's own function runs or, without one, the modals builder opens the
 * window. Links reach the same EnterWindow through the "window" action.
 */
#include "hud/frame/WindowDoor.h"

#include "core/formats/EnumText.h"
#include "core/log/BDebug.h"
#include "logic/actions/SimpleAction.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/IModalsBuilder.h"

#include <charconv>

namespace Zelk {

static const WindowDoor* DoorOf(ModalsType window) { return base::Registry<WindowDoor>::Find(base::NameOf(window)); }

std::string LockReasonOf(IContext& context, ModalsType window) {
    const WindowDoor* door = DoorOf(window);
    // No door and a door without a lock both give an empty text, so an empty text alone does not
    // mean that EnterWindow will work.
    return door && door->lockReason ? door->lockReason(context) : "";
}

base::Async<> EnterWindow(IContext& context, ModalsType window) {
    const WindowDoor* door = DoorOf(window);
    if (!door) throw base::BadCall("there is no WINDOW_DOOR for " + base::ToText(window));
    if (const std::string reason = LockReasonOf(context, window); !reason.empty()) {
        context.Resolve<IFloatingTextManager>()->ShowFloatingText(reason);
    } else if (door->open) {
        const auto visit = door->open(context);
        co_await visit;
    } else {
        const auto visit = context.Resolve<IModalsBuilder>()->Open(window, ShowMode::Delayed);
        co_await visit;
    }
}

// --- Links ---

// By its name in any case, or by its number.
static ModalsType WindowNamed(const std::string& name) {
    int number = 0;
    const char* end = name.data() + name.size();
    // Only digits up to the last character make a number: "12" gives type 12, while "12a" stops
    // early and is looked up as a name.
    if (std::from_chars(name.data(), end, number).ptr == end) return ModalsType(number);
    return TryParseToEnum<ModalsType>(name, true);
}

static SimpleAction ActionForWindow(std::string name) {
    const ModalsType window = WindowNamed(name);
    if (!DoorOf(window)) {
        BDebug::LogError(LogCat::Modals, "Can't find modal {} for {}", window == ModalsType::None ? "type" : "view",
                         name);
        return {};
    }
    // The lock does not count here, because EnterWindow tells the player the reason itself.
    return {.Execute = [window](IContext& context, const ActionParams&) { return EnterWindow(context, window); },
            .CanBeExecuted = [](IContext&, const ActionParams&) { return true; }};
}
REGISTER(FallbackAction, "window", {ActionForWindow});

}  // namespace Zelk
