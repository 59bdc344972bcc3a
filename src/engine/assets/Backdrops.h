#pragma once

#include "base/Async.h"
#include "base/Json.h"

#include <string>

namespace engine {

class SceneObject;

// Large pictures that have a page to themselves: skies, lands, the logo. They are most of the graphics memory, and a
// screen that is only hidden would hold its own for good.
class Backdrops {
public:
    // Any thread may ask about what assets.json says of a page.
    static bool Is(const std::string& page, const base::Json& details);

    // Frees those that no active Image shows, whoever names them. Each is loaded again when it is next drawn, so call
    // this when the screen has changed, not all the time.
    static void FreeHidden();
    // Returns what loading has left behind in the heap. That takes milliseconds, so do it behind a curtain.
    static void TidyHeap();
    // The same for all pictures of that atlas, of whatever size: for a place that has been left for long.
    static void FreeAtlas(const std::string& atlas);

    // From now on Assets::FreeUnused takes the pictures that only this view shows, of whatever size, while it is
    // hidden. Await Restore before showing it again: it brings them back without a hitch, and is done at once if none
    // has gone.
    static void FreeWhileHidden(SceneObject& view);
    // Now, if more than so many of them are hidden with their pictures.
    static void FreeWindows(int most);
    static base::Async<> Restore(SceneObject& view);
};

}  // namespace engine
