/*
 * Records what cameras draw as growing lists of vertices, indices and commands. Begin() opens a
 * camera, the drawing calls follow, and End() closes it. State::now describes the next command:
 * clips and masks change it, and Prepare() either adds to the last command or starts another from
 * it. Whatever changes the clip or mask must clear mayJoin, or later drawing would slip into a
 * command with the old settings. Commands name cameras, clips and material values by index, so
 * those lists only grow while recording.
 */
#include "engine/draw/Renderer.h"

#include "base/Error.h"
#include "engine/draw/RenderTarget.h"
#include "engine/draw/RendererState.h"

namespace engine {

namespace {

// The shader has no such unit and draws white, which the tint then colours.
constexpr std::uint8_t NoTexture = 255;

// One byte each from the lowest: unit, additive, greyness. Unit 2, additive, half grey gives
// 0x80ff02.
std::uint32_t Effect(int unit, Blend blend, float grey) {
    return std::uint32_t(unit) | (blend == Blend::Additive ? 0xff00u : 0u) |
           std::uint32_t(Clamp01(grey) * 255 + 0.5f) << 16;
}

}  // namespace

// Copies the values a look reads and returns their index. Equal revisions mean equal values, so a
// material drawn repeatedly is copied once, while a Set between two draws makes a new entry and
// leaves the earlier draw its old values.
int Renderer::State::Snapshot(const Material& material) {
    for (std::size_t i = 0; i < values.size(); ++i) {
        if (values[i].revision == material.Revision()) return int(i);
    }
    // Names are looked up once; the lists stand in the order of Looks(), so LookIndex() finds the
    // right one.
    static const std::vector<std::vector<Property>> properties = [] {
        std::vector<std::vector<Property>> all;
        for (const Look& look : Looks()) {
            auto& list = all.emplace_back();
            for (const LookProperty& property : look.properties) list.emplace_back(property.name);
        }
        return all;
    }();
    Values entry{material.Revision(), 0, int(vectors.size()), int(materialTextures.size())};
    const auto& list = properties[std::size_t(material.LookIndex())];
    for (std::size_t i = 0; i < list.size(); ++i) {
        // Every property adds a vector, textures included, so property i is at the entry's first
        // vector plus i. Texture ids are added only where one is set, and the mask tells which:
        // the first and third give 0b101.
        vectors.push_back(material.GetVector(list[i]));
        const std::shared_ptr<Texture> texture = material.GetTexture(list[i]);
        if (!texture) continue;
        materialTextures.push_back(texture->Id());
        entry.textureMask |= 1u << i;
    }
    values.push_back(entry);
    return int(values.size()) - 1;
}

// Remembers the last material, since neighbouring draws often share one. The address alone is not
// enough: the material may have been changed since, which its revision shows.
const Renderer::State::Resolved& Renderer::State::Resolve(const Material* material) {
    if (material == resolved.material && (!material || material->Revision() == resolved.revision)) return resolved;
    resolved = {};
    resolved.material = material;
    if (!material) return resolved;
    static const Property colorName("_Color"), alphaName("_Alpha"), greyName("_Grey");
    resolved.revision = material->Revision();
    resolved.ownColor = material->Has(colorName);
    resolved.ownAlpha = material->Has(alphaName);
    if (resolved.ownColor) resolved.color = material->GetColor(colorName);
    if (resolved.ownAlpha) resolved.alpha = material->GetFloat(alphaName);
    resolved.grey = material->GetFloat(greyName);
    const Look& look = Looks()[std::size_t(material->LookIndex())];
    // A look without code keeps the default look and values, so its draws can join those without a
    // material. Its greyness travels in the vertices.
    if (look.HasCode()) {
        resolved.look = std::uint8_t(material->LookIndex());
        resolved.usesPlace = look.usesPlace;
        resolved.values = Snapshot(*material);
    }
    return resolved;
}

// Returns the texture's place in the command, adding it if new. There must be room, which Fits()
// has checked or a fresh command provides.
int Renderer::State::TextureUnit(Command& command, unsigned texture) const {
    for (int i = 0; i < command.textureCount; ++i) {
        if (command.textures[i] == texture) return i;
    }
    command.textures[command.textureCount] = texture;
    return command.textureCount++;
}

// Camera, clip and mask are not compared, because changing them clears mayJoin. A full command
// still takes a texture it already has.
bool Renderer::State::Fits(const Command& command, const Command& wanted, unsigned texture) const {
    if (command.look != wanted.look || command.features != wanted.features || command.values != wanted.values ||
        command.cullBack != wanted.cullBack || !(command.picture == wanted.picture)) {
        return false;
    }
    return texture == 0 || command.textureCount < Room(command) ||
           std::find(command.textures, command.textures + command.textureCount, texture) !=
               command.textures + command.textureCount;
}

// Must run before the indices and vertices are added, because a new command starts at the present
// end of the indices. The vertex it returns has colour and effect filled in; position and uv are
// left to the caller.
Vertex Renderer::State::Prepare(const Texture* texture, const DrawStyle& style, bool field, const Rect& picture) {
    const Resolved& look = Resolve(style.material);
    const float grey = std::max(style.grey, look.grey);
    now.look = look.look;
    now.values = look.values;
    now.cullBack = style.cullBack;
    // Only looks that ask for the place get the real rectangle. For the others it is the same
    // throughout, so different pictures do not keep draws apart.
    now.picture = look.usesPlace ? Vec4{picture.x, picture.y, picture.width, picture.height} : Vec4{0, 0, 1, 1};
    now.features = now.maskBit ? Cut : 0;
    // Plain draws all get the same features, so pictures, bare colour, text and grey things can
    // share a command; the vertices tell them apart.
    if (look.look == 0 && texturesPerDraw > 1) {
        now.features |= ManyTextures | Textured | DistanceField | Greyed;
    } else {
        now.features |= (texture ? Textured : 0) | (field ? DistanceField : 0) | (grey > 0 ? Greyed : 0);
    }
    const unsigned id = texture ? texture->Id() : 0;
    if (!mayJoin || !Fits(commands.back(), now, id)) {
        now.first = std::uint32_t(indices.size());
        commands.push_back(now);
        mayJoin = true;
    }
    Color color = look.ownColor ? look.color : style.color;
    // The material's opacity replaces the colour's, but the style's still multiplies it: 0.5 with
    // a style of 0.5 gives 0.25.
    if (look.ownAlpha) color.a = look.alpha;
    color.a *= style.opacity;
    // Textures are listed in the recorded command, not in now, whose list would otherwise be
    // copied into the next command.
    const int unit = texture ? TextureUnit(commands.back(), id) : NoTexture;
    return {{}, {}, color.Packed(), Effect(unit, style.blend, grey), 0};
}

// Call it after Prepare() and before the vertices are added, since it counts from their present
// end. With 8 vertices there, a quad gets 8, 9, 10 and 8, 10, 11.
void Renderer::State::QuadIndices(int count) {
    const std::uint32_t start = std::uint32_t(vertices.size());
    const std::size_t at = indices.size();
    indices.resize(at + std::size_t(count) * 6);
    std::uint32_t* index = indices.data() + at;
    for (int i = 0; i < count; ++i, index += 6) {
        const std::uint32_t corner = start + std::uint32_t(i) * 4;
        index[0] = corner, index[1] = corner + 1, index[2] = corner + 2;
        index[3] = corner, index[4] = corner + 2, index[5] = corner + 3;
    }
    commands.back().count += std::uint32_t(count) * 6;
}

// The pointer is good only until more vertices are added.
Vertex* Renderer::State::AddQuad(const Texture* texture, const DrawStyle& style, const Rect& picture) {
    const Vertex corner = Prepare(texture, style, false, picture);
    QuadIndices(1);
    vertices.insert(vertices.end(), 4, corner);
    return vertices.data() + vertices.size() - 4;
}

// The upright rectangle around the projected points, within the viewport. An x / w of 0.5 lies at
// 0.75 of its width.
Rect Renderer::State::Screen(const Camera& on, const Vertex* from, const Vertex* to) const {
    Vec2 min{1, 1}, max{0, 0};
    for (const Vertex* vertex = from; vertex != to; ++vertex) {
        const Vec4 p = on.matrix * Vec4{vertex->position.x, vertex->position.y, vertex->position.z, 1};
        // Behind the camera there is no sensible place: anything may be covered.
        if (p.w <= 0) return on.view.viewport;
        const Vec2 place = on.view.viewport.At({p.x / p.w * 0.5f + 0.5f, p.y / p.w * 0.5f + 0.5f});
        min = {std::min(min.x, place.x), std::min(min.y, place.y)};
        max = {std::max(max.x, place.x), std::max(max.y, place.y)};
    }
    return on.view.viewport.Intersection(Rect::FromCorners(min, max));
}

void Renderer::Begin(const CameraView& view) {
    State& s = *_state;
    s.now = {};
    s.now.camera = int(s.cameras.size());
    s.now.clip = int(s.clips.size());
    s.clips.push_back(view.viewport);
    // The viewport is the lowest clip and stays: PopClip() refuses to remove it.
    s.clipStack.assign(1, s.now.clip);
    s.masks.clear();
    s.mayJoin = false;
    State::Camera camera{view, view.projection * view.view, 0, {}};
    if (view.target) {
        camera.framebuffer = view.target->Id();
        camera.size = view.target->Picture()->Size();
    }
    s.cameras.push_back(camera);
    State::Command& start = s.commands.emplace_back(s.now);
    start.kind = State::Command::Kind::Camera;
}

void Renderer::End() {
    // Whoever failed to close a mask must not spoil what comes next.
    while (!_state->masks.empty()) EndMask();
    _state->mayJoin = false;
}

void Renderer::Draw(const Sprite& sprite, const Matrix& toWorld, const DrawStyle& style) {
    Draw(sprite, sprite.Bounds(), toWorld, style);
}

void Renderer::Draw(const Sprite& sprite, const Rect& where, const Matrix& toWorld, const DrawStyle& style) {
    if (!sprite.texture) return;  // it is on its way
    const Rect uv = sprite.Uv();
    Vertex* v = _state->AddQuad(sprite.texture.get(), style, uv);
    // The size includes the margins that trimming cut off, so the kept part is placed within it. A
    // sprite 100 wide, kept from 10 for 80, drawn 200 wide from 0, covers 20 to 180. A size of
    // zero collapses the quad instead of dividing by zero.
    const float scaleX = sprite.size.x != 0 ? where.width / sprite.size.x : 0;
    const float scaleY = sprite.size.y != 0 ? where.height / sprite.size.y : 0;
    const float x0 = where.x + sprite.trim.x * scaleX, x1 = x0 + sprite.trim.width * scaleX;
    const float y0 = where.y + sprite.trim.y * scaleY, y1 = y0 + sprite.trim.height * scaleY;
    v[0].position = toWorld.Point({x0, y0});
    v[1].position = toWorld.Point({x0, y1});
    v[2].position = toWorld.Point({x1, y1});
    v[3].position = toWorld.Point({x1, y0});
    v[0].uv = {uv.x, uv.y};
    v[1].uv = {uv.x, uv.y + uv.height};
    v[2].uv = {uv.x + uv.width, uv.y + uv.height};
    v[3].uv = {uv.x + uv.width, uv.y};
}

void Renderer::DrawRect(const Rect& where, const Matrix& toWorld, const DrawStyle& style) {
    Vertex* v = _state->AddQuad(nullptr, style, {0, 0, 1, 1});
    constexpr Vec2 corners[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i) {
        v[i].position = toWorld.Point(where.At(corners[i]));
        // Runs 0..1 over the rectangle, so a look finds its place even without a picture.
        v[i].uv = corners[i];
    }
}

// The caller fills in position and uv before drawing anything else, because the span points into a
// list that may move when it grows. Inside a mask that also means before UseMask(), which reads
// the positions.
std::span<Vertex> Renderer::DrawQuads(int count, const Texture* texture, const DrawStyle& style) {
    if (count <= 0) return {};
    const Vertex corner = _state->Prepare(texture, style, false, {0, 0, 1, 1});
    _state->QuadIndices(count);
    _state->vertices.insert(_state->vertices.end(), std::size_t(count) * 4, corner);
    return std::span(_state->vertices).last(std::size_t(count) * 4);
}

std::span<Vertex> Renderer::DrawDistanceField(int count, const Texture& texture, std::uint32_t edge,
                                              const DrawStyle& style) {
    if (count <= 0) return {};
    Vertex corner = _state->Prepare(&texture, style, true, {0, 0, 1, 1});
    // With many textures, this is what tells the shader that these corners belong to a distance
    // field.
    corner.edge = edge;
    _state->QuadIndices(count);
    _state->vertices.insert(_state->vertices.end(), std::size_t(count) * 4, corner);
    return std::span(_state->vertices).last(std::size_t(count) * 4);
}

std::span<Vertex> Renderer::DrawMesh(int vertexCount, std::span<const std::uint16_t> indices, const Texture* texture,
                                     const DrawStyle& style) {
    if (vertexCount <= 0 || indices.empty()) return {};
    State& s = *_state;
    const Vertex corner = s.Prepare(texture, style, false, {0, 0, 1, 1});
    const std::uint32_t start = std::uint32_t(s.vertices.size());
    // All indices are checked before the first is stored, so a bad mesh adds none.
    for (const std::uint16_t index : indices) {
        if (index >= vertexCount) throw base::BadCall("a mesh has an index beyond its corners");
    }
    // The mesh counts from its own first corner: with 100 vertices already there, its 2 becomes
    // 102.
    for (const std::uint16_t index : indices) s.indices.push_back(start + index);
    s.commands.back().count += std::uint32_t(indices.size());
    s.vertices.insert(s.vertices.end(), std::size_t(vertexCount), corner);
    return std::span(s.vertices).last(std::size_t(vertexCount));
}

// Clips are upright rectangles, so a turned area clips to the box around it. Each is cut by the
// one below it, and so never shows more.
void Renderer::PushClip(const Rect& area, const Matrix& toWorld) {
    State& s = *_state;
    Vertex corners[4];
    constexpr Vec2 unit[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i) corners[i].position = toWorld.Point(area.At(unit[i]));
    const Rect clip = s.Screen(s.cameras.back(), corners, corners + 4);
    s.now.clip = int(s.clips.size());
    s.clips.push_back(clip.Intersection(s.clips[std::size_t(s.clipStack.back())]));
    s.clipStack.push_back(s.now.clip);
    s.mayJoin = false;
}

void Renderer::PopClip() {
    State& s = *_state;
    if (s.clipStack.size() <= 1) throw base::BadCall("PopClip() without a PushClip()");
    s.clipStack.pop_back();
    s.now.clip = s.clipStack.back();
    s.mayJoin = false;
}

void Renderer::BeginMask() {
    State& s = *_state;
    std::uint8_t used = 0;
    for (const State::Mask& mask : s.masks) used |= mask.bit;
    // Each open mask has a bit of the stencil to itself. The ninth has none left and hides nothing.
    const std::uint8_t bit = std::uint8_t(~used & (used + 1));
    s.masks.push_back({bit, s.now.maskTested, s.now.maskWanted, std::uint32_t(s.vertices.size()), {}});
    s.now.maskBit = bit;
    // Without a bit the mask's shapes would be drawn as ordinary pictures, so an empty clip
    // swallows them.
    if (bit == 0) {
        s.now.clip = int(s.clips.size());
        s.clips.push_back({});
    }
    s.masksUsed = true;
    s.mayJoin = false;
}

// Everything drawn since BeginMask() is the shape, and its bounds are kept for the clearing. Tests
// build on those from before the mask, so a second call switches sides instead of adding up. With
// bit 1 wanted outside and bit 2 here for the outside, tested is 3 and wanted is 1.
void Renderer::UseMask(bool inside) {
    State& s = *_state;
    if (s.masks.empty()) throw base::BadCall("UseMask() without a BeginMask()");
    State::Mask& mask = s.masks.back();
    mask.bounds =
        s.Screen(s.cameras.back(), s.vertices.data() + mask.firstVertex, s.vertices.data() + s.vertices.size());
    s.now.maskBit = 0;
    s.now.clip = s.clipStack.back();
    s.now.maskTested = mask.testedBefore | mask.bit;
    s.now.maskWanted = mask.wantedBefore | (inside ? mask.bit : 0);
    s.mayJoin = false;
}

void Renderer::EndMask() {
    State& s = *_state;
    if (s.masks.empty()) throw base::BadCall("EndMask() without a BeginMask()");
    const State::Mask mask = s.masks.back();
    s.masks.pop_back();
    // The bit is free for the next mask from here on, which would otherwise find the old shape
    // still in the stencil. Only the shape's bounds are cleared.
    if (mask.bit) {
        State::Command& clear = s.commands.emplace_back(s.now);
        clear.kind = State::Command::Kind::ClearMask;
        clear.maskBit = mask.bit;
        clear.clip = int(s.clips.size());
        s.clips.push_back(mask.bounds);
    }
    s.now.maskBit = 0;
    s.now.clip = s.clipStack.back();
    s.now.maskTested = mask.testedBefore;
    s.now.maskWanted = mask.wantedBefore;
    // The last command may now be the clearing, which no drawing may join.
    s.mayJoin = false;
}

}  // namespace engine
