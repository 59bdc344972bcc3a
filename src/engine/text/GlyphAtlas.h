#pragma once

#include "engine/draw/Texture.h"
#include "engine/text/DistanceField.h"

#include <memory>
#include <vector>

namespace engine {

// The textures that glyphs of all fonts share. Main thread only.
class GlyphAtlas {
public:
    static constexpr int Side = 1024;  // of each texture, in pixels

    struct Place {
        std::shared_ptr<Texture> texture;
        Rect uv;
    };

    static GlyphAtlas& Instance();

    // Changes when a new window has made all earlier places worthless.
    unsigned Window();
    Place Add(const DistanceField& field);
    // A spot that is inside everywhere, for lines under and through text.
    Place Solid();

private:
    struct Page {
        std::shared_ptr<Texture> texture;
        int x = 0, y = 0, rowHeight = 0;
    };

    std::vector<Page> _pages;
    unsigned _window = 0;
};

}  // namespace engine
