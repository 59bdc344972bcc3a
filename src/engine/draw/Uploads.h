#pragma once

#include "engine/draw/Texture.h"

#include <functional>

namespace engine {

// Fresh memory for a large texture takes a driver milliseconds, which no frame has. So the threads that decode pictures
// also bring them to the graphics card, through a context that shares its textures with the window's.
class Uploads {
public:
    // Makes the texture at once, if this is another thread than the main one and the driver can; or else when the main
    // thread calls the result. A picture may be let go of before that. Where a driver draws in software, the texture
    // gets its memory at once and is filled by the main thread, which costs little.
    static std::function<std::shared_ptr<Texture>()> Begin(Bitmap image);

private:
    friend class Window;
    static void Open();   // with the window's context current
    static void Close();  // waits for whoever is uploading
};

}  // namespace engine
