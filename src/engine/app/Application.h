#pragma once

#include "base/Event.h"

#include <string>

namespace engine {

// What the device tells the game, whatever device it is. The window and the play script raise these.
class Application {
public:
    static inline base::Event<bool> Paused;   // true: gone to the background, the process may end there; false: back
    static inline base::Event<bool> Focused;  // false: something lies over the game, or another window is in front
    static inline base::Event<> LowMemory;
    static inline base::Event<> BackPressed;                   // the back key of a phone, Escape on a desk
    static inline base::Event<const std::string&> LinkOpened;  // while the game runs

    // The address that the game was started with, if any.
    static inline std::string LaunchLink;

    // Ends the main loop after this frame.
    static void Quit() { _quitting = true; }
    static bool IsQuitting() { return _quitting; }
    static void Begin() { _quitting = false; }  // another run in the same process

private:
    static inline bool _quitting = false;
};

}  // namespace engine
