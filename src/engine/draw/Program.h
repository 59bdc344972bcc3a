#pragma once

#include "engine/draw/Looks.h"

#include <cstdint>
#include <map>
#include <vector>

namespace engine {

// What a shader can do beyond its look; draw calls with equal sets can be joined.
enum Feature : std::uint8_t {
    Textured = 1,       // has a picture; else plain colour
    DistanceField = 2,  // the picture may be a distance field
    Greyed = 4,
    ManyTextures = 8,  // each corner names one of eight textures, or none
    Cut = 16,          // drops what is less than half opaque: for masks
};

struct ProgramKey {
    std::uint8_t look = 0, features = 0;
    std::uint32_t textures = 0;  // a bit for each property of the look that is a texture and set

    auto operator<=>(const ProgramKey&) const = default;
};

struct Program {
    unsigned id = 0;
    int camera = -1, picture = -1;
    std::vector<int> properties;  // uniforms, in the order of the look's properties
};

// The shaders, each made when it is first needed. Only for the renderer.
class Programs {
public:
    static constexpr int MostTextures = 8;

    const Program& Get(const ProgramKey& key);

private:
    std::map<ProgramKey, Program> _programs;
};

}  // namespace engine
