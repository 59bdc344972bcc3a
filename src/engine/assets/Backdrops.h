#pragma once

#include <string>

namespace engine {

// Large pictures that have a page to themselves: skies, lands, the logo. They are most of the graphics memory, and a
// screen that is only hidden would hold its own for good.
class Backdrops {
public:
    static bool Is(const std::string& page);

    // Frees those that no active Image shows, whoever names them. Each is loaded again when it is next drawn, so call
    // this when the screen has changed, not all the time.
    static void FreeHidden();
    // The same for all pictures of that atlas, of whatever size: for a place that has been left for long.
    static void FreeAtlas(const std::string& atlas);
};

}  // namespace engine
