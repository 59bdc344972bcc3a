#pragma once

#include "base/Describe.h"

#include <filesystem>

namespace engine {

class Window;

// Where the game stands on the desktop: where its player has left it, or at first large and in the middle. It always
// fits, with its frame, between the desktop's panels.
class WindowPlace {
public:
    struct Place {
        DESCRIBED;
        int x = 0, y = 0, width = 0, height = 0;  // without the frame
        bool isMaximised = false;
        bool operator==(const Place&) const = default;
    };

    explicit WindowPlace(std::filesystem::path file);

    // Shows a window that was hidden until now.
    void Open(Window& window);
    // Once a frame, since nobody tells what size a window had before it was maximised.
    void Follow(const Window& window);
    // For the next run.
    void Save(const Window& window);

private:
    static Place Now(const Window& window);

    std::filesystem::path _file;
    Place _kept, _seen;
    double _seenSince = 0;
};

}  // namespace engine
