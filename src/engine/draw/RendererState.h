#pragma once

#include "engine/draw/Program.h"
#include "engine/draw/Renderer.h"

#include <vector>

namespace engine {

// What a frame has recorded so far. Everything is kept from frame to frame, so that a steady one allocates nothing.
struct Renderer::State {
    // One step of the frame: a camera's start, a draw call, or the end of a mask.
    struct Command {
        enum class Kind : std::uint8_t { Camera, Draw, ClearMask } kind = Kind::Draw;
        std::uint8_t look = 0, features = 0;
        std::uint8_t textureCount = 0;
        bool cullBack = false;
        std::uint8_t maskBit = 0;     // the mask whose shape this draws or clears
        std::uint8_t maskTested = 0;  // all masks that count
        std::uint8_t maskWanted = 0;  // those of them that one must be inside of
        int values = -1;              // where the material's values start, or none
        int clip = 0;                 // 0: the whole viewport
        int camera = 0;
        unsigned textures[Programs::MostTextures] = {};
        Vec4 picture{0, 0, 1, 1};  // the part of the texture that looks call their place
        std::uint32_t first = 0, count = 0;
    };

    struct Camera {
        CameraView view;
        Matrix matrix;
        unsigned framebuffer = 0;
        Vec2 size;  // of the render target; none for the window
    };

    // A material's values as they were when something was drawn with it.
    struct Values {
        unsigned revision = 0;
        std::uint32_t textureMask = 0;
        int firstVector = 0, firstTexture = 0;
    };

    // What a style comes down to; kept because neighbours mostly share theirs.
    struct Resolved {
        const Material* material = nullptr;
        unsigned revision = 0;
        std::uint8_t look = 0;
        bool usesPlace = false, ownColor = false, ownAlpha = false;
        Color color;
        float alpha = 1, grey = 0;
        int values = -1;
    };

    struct Mask {
        std::uint8_t bit, testedBefore, wantedBefore;
        std::uint32_t firstVertex;
        Rect bounds;
    };

    // Finds or starts the draw call for a thing; returns the corner that all its corners start from.
    Vertex Prepare(const Texture* texture, const DrawStyle& style, bool field, const Rect& picture);
    const Resolved& Resolve(const Material* material);
    int Snapshot(const Material& material);
    int TextureUnit(Command& command, unsigned texture) const;
    int Room(const Command& command) const { return command.look == 0 ? texturesPerDraw : 1; }
    bool Fits(const Command& command, const Command& wanted, unsigned texture) const;
    void QuadIndices(int count);
    Vertex* AddQuad(const Texture* texture, const DrawStyle& style, const Rect& picture);

    // Where world points fall, as fractions of the target.
    Rect Screen(const Camera& camera, const Vertex* from, const Vertex* to) const;

    void Upload();
    void StartCamera(const Camera& camera, Vec2 windowSize);
    void Execute(const Command& command);
    void SetMask(const Command& command);
    void SetClip(const Rect& fractions);
    void UseProgram(const Command& command);
    void BindTextures(const Command& command);

    bool inSoftware = false;
    int texturesPerDraw = 1;
    Stats stats, counting;

    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<Command> commands;
    std::vector<Camera> cameras;
    std::vector<Rect> clips;  // as fractions of the target
    std::vector<int> clipStack;
    std::vector<Mask> masks;
    std::vector<Values> values;
    std::vector<Vec4> vectors;
    std::vector<unsigned> materialTextures;

    Command now;           // the state that the next draw call starts with
    bool mayJoin = false;  // whether the last command is a draw call in the present state
    Resolved resolved;

    // While drawing.
    Programs programs;
    unsigned vertexArray = 0, vertexBuffer = 0, indexBuffer = 0;
    const Program* program = nullptr;
    const Camera* camera = nullptr;
    Vec2 targetSize;
    unsigned bound[16] = {};
    unsigned framebuffer = ~0u;
    int valuesSet = -1;
    Vec4 pictureSet;
    bool masksUsed = false;
};

}  // namespace engine
