#pragma once

#include "engine/Math.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

#include <memory>
#include <optional>
#include <span>

namespace engine {

class RenderTarget;

// What one camera sees, for one frame.
struct CameraView {
    Matrix view;  // from world to camera: x right, y up, z forward
    Matrix projection;
    Rect viewport{0, 0, 1, 1};       // as fractions of the target
    std::optional<Color> clear;      // the colour that the viewport is filled with first
    std::uint32_t layers = ~0u;      // one bit a layer; whoever submits skips what the camera does not see
    RenderTarget* target = nullptr;  // the window when there is none

    constexpr bool Sees(int layer) const { return layers >> layer & 1; }
};

enum class Blend : std::uint8_t { Normal, Additive };

// How a thing is drawn, apart from its shape.
struct DrawStyle {
    Color color = White;                 // multiplies the picture; a material may put its own in place of it
    float opacity = 1;                   // of the groups around it; always counts
    const Material* material = nullptr;  // plain when there is none; read during the call only
    Blend blend = Blend::Normal;
    float grey = 0;         // 0..1, works with every material
    bool cullBack = false;  // leave out triangles that face away (clockwise is the front)
};

// A corner in world space. Draw calls that return corners have filled all but position and uv.
struct Vertex {
    Vec3 position;
    Vec2 uv;
    std::uint32_t color = 0xffffffff;  // Color::Packed(), not premultiplied
    std::uint32_t effect = 0;          // set by the renderer
    std::uint32_t edge = 0;            // of a distance field; see Edge()

    // For distance fields: inside is where the texture's value is above `edge` (0.5 is the outline itself), over a
    // transition of `softness` to both sides, but at least one pixel.
    static constexpr std::uint32_t Edge(float edge, float softness = 0) {
        return std::uint32_t(Clamp01(edge) * 65535 + 0.5f) | std::uint32_t(Clamp01(softness) * 65535 + 0.5f) << 16;
    }
};

// The part of a picture that a progress image shows.
struct Fill {
    enum class Method { Horizontal, Vertical, Radial90, Radial180, Radial360 };

    Method method = Method::Horizontal;
    // Where the picture starts to show. Horizontal: 0 left, 1 right. Vertical: 0 bottom, 1 top. Radial360: 0 bottom,
    // 1 right, 2 top, 3 left. Radial180: the side with the centre: 0 bottom, 1 left, 2 top, 3 right. Radial90: the
    // corner with the centre, from the lower left clockwise.
    int origin = 0;
    float amount = 1;
    bool clockwise = true;
};

// Draws everything, in the order in which it is handed over. Calls only record; Render() draws. Neighbours that can
// share a draw call do; up to eight textures fit into one.
//
//     renderer.Begin(camera);
//     renderer.Draw(sprite, place);
//     renderer.End();
//     renderer.Render();
//     window.Show();
class Renderer {
public:
    struct Stats {
        int drawCalls = 0, vertices = 0, triangles = 0;
    };

    // `texturesPerDraw`: 0 takes what suits the graphics card. Software drivers pay for every texture that a draw call
    // could read, so there it is 1.
    explicit Renderer(int texturesPerDraw = 0);
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    void Begin(const CameraView& camera);
    void End();
    // Draws all cameras in the order of their Begin(), then forgets them. `targetSize` is the window's size in pixels.
    void Render(Vec2 targetSize);
    const Stats& LastFrame() const;

    // The sprite in its own size, with its pivot at the origin of `toWorld`.
    void Draw(const Sprite& sprite, const Matrix& toWorld, const DrawStyle& style = {});
    // Stretched to `where`.
    void Draw(const Sprite& sprite, const Rect& where, const Matrix& toWorld, const DrawStyle& style = {});
    // Edges keep their width times `borderScale`, the middle stretches.
    void DrawSliced(const Sprite& sprite, const Rect& where, const Matrix& toWorld, const DrawStyle& style = {},
                    float borderScale = 1, bool fillCentre = true);
    // Repeated in its own size times `tileScale` from the lower left, cut at the far edges.
    void DrawTiled(const Sprite& sprite, const Rect& where, const Matrix& toWorld, const DrawStyle& style = {},
                   float tileScale = 1);
    void DrawFilled(const Sprite& sprite, const Rect& where, const Fill& fill, const Matrix& toWorld,
                    const DrawStyle& style = {});
    // A plain rectangle.
    void DrawRect(const Rect& where, const Matrix& toWorld, const DrawStyle& style = {});

    // Room for `count` quads, four corners each: lower left, upper left, upper right, lower right. Fill in position
    // and uv (and colours, when they differ) before the next call. Without a texture they are plain colour.
    std::span<Vertex> DrawQuads(int count, const Texture* texture, const DrawStyle& style = {});
    // Triangles; `indices` count from 0 in the corners that are returned to be filled in.
    std::span<Vertex> DrawMesh(int vertexCount, std::span<const std::uint16_t> indices, const Texture* texture,
                               const DrawStyle& style = {});
    // Quads cut from a distance field, as glyphs are; the caller may give corners other edges.
    std::span<Vertex> DrawDistanceField(int count, const Texture& texture, std::uint32_t edge,
                                        const DrawStyle& style = {});

    // Until PopClip() only what lies inside `area` shows, and inside all clips around it. Turned areas clip to the
    // upright rectangle around them.
    void PushClip(const Rect& area, const Matrix& toWorld);
    void PopClip();

    // What is drawn between BeginMask() and UseMask() is not shown but forms a mask: where it is at least half opaque
    // counts. From UseMask() to EndMask() only what lies inside it shows, or only what lies outside. Up to eight nest.
    void BeginMask();
    void UseMask(bool inside = true);
    void EndMask();

private:
    struct State;
    std::unique_ptr<State> _state;
};

}  // namespace engine
