// Turns what a frame has recorded into calls to the graphics driver.

#include "engine/draw/Graphics.h"
#include "engine/draw/RendererState.h"

#include <GLES3/gl3.h>

#include <cstddef>

namespace engine {

// The vertex array stores the layout below together with the index buffer, so it has to be bound
// first; Upload() then only binds the array again. Each attribute also remembers the vertex buffer
// that is bound while its pointer is set.
Renderer::Renderer(int texturesPerDraw) : _state(std::make_unique<State>()) {
    State& s = *_state;
    s.inSoftware = DrawsInSoftware();
    // A request above MostTextures is cut down to it; zero or less leaves the choice to the driver
    // check.
    s.texturesPerDraw = texturesPerDraw > 0 ? std::min(texturesPerDraw, Programs::MostTextures)
                        : s.inSoftware      ? 1
                                            : Programs::MostTextures;
    glGenVertexArrays(1, &s.vertexArray);
    glBindVertexArray(s.vertexArray);
    glGenBuffers(1, &s.vertexBuffer);
    glGenBuffers(1, &s.indexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, s.vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, s.indexBuffer);
    const auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, uv)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    glVertexAttribIPointer(3, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), at(offsetof(Vertex, effect)));
    // Undoes Vertex::Edge(): two 16-bit halves, divided by 65535 again. An edge of 0.5 is packed
    // as 32768 and arrives as about 0.5.
    glVertexAttribPointer(4, 2, GL_UNSIGNED_SHORT, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, edge)));
    for (unsigned i = 0; i < 5; ++i) glEnableVertexAttribArray(i);
}

// Its graphics objects go with the window's context.
Renderer::~Renderer() = default;

const Renderer::Stats& Renderer::LastFrame() const { return _state->stats; }

// Replays the commands in the order of recording, then empties the lists for the next frame. The
// caches of framebuffer, program and textures start out unknown, since others may have used the
// driver since the last frame; setting a texture's filter, for one, binds it to unit 0.
void Renderer::Render(Vec2 windowSize) {
    State& s = *_state;
    s.Upload();
    s.counting = {0, int(s.vertices.size()), int(s.indices.size() / 3)};
    // No framebuffer has this number, so the first camera binds its own even when that is the
    // window's 0.
    s.framebuffer = ~0u;
    s.program = nullptr;
    std::fill(std::begin(s.bound), std::end(s.bound), 0);
    for (const State::Command& command : s.commands) {
        if (command.kind == State::Command::Kind::Camera) {
            s.StartCamera(s.cameras[std::size_t(command.camera)], windowSize);
        } else {
            s.Execute(command);
        }
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // Copied only now, so that LastFrame() shows a finished frame and no half-counted one.
    s.stats = s.counting;
    s.vertices.clear();
    s.indices.clear();
    s.commands.clear();
    s.cameras.clear();
    s.clips.clear();
    s.values.clear();
    s.vectors.clear();
    s.materialTextures.clear();
    // It holds an index into `values`, which has just been emptied.
    s.resolved = {};
    s.masksUsed = false;
    // Comes after the last draw: commands name textures by number only and keep none of them
    // alive.
    DeleteLetGo();
}

void Renderer::State::Upload() {
    glBindVertexArray(vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    // New storage each time: the driver may still read the last frame's.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STREAM_DRAW);
    glEnable(GL_BLEND);
    // For premultiplied colours. One setting also covers adding: a source of 0.3 with alpha 0 over
    // 0.5 gives 0.8.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_DEPTH_TEST);
    // Matches the corner order of quads: lower left, upper left, upper right, lower right.
    glFrontFace(GL_CW);
}

void Renderer::State::StartCamera(const Camera& next, Vec2 windowSize) {
    camera = &next;
    // The camera's matrix lives in the programs, so UseProgram() must set it again even if the
    // next draw needs the same program.
    program = nullptr;
    targetSize = next.framebuffer ? next.size : windowSize;
    if (framebuffer != next.framebuffer) {
        // A driver without a card draws two targets side by side, and then holds on to all textures of the second one
        // until it does so again.
        if (inSoftware) glFinish();
        framebuffer = next.framebuffer;
        BindFramebuffer(framebuffer);
        // Masks start from an empty stencil on a new target. Scissor and stencil mask both limit
        // glClear, so both are opened first.
        if (masksUsed) {
            glDisable(GL_SCISSOR_TEST);
            glStencilMask(0xff);
            glClear(GL_STENCIL_BUFFER_BIT);
        }
    }
    const Vec2 from = next.view.viewport.Min() * targetSize, size = next.view.viewport.Size() * targetSize;
    glViewport(GLint(from.x + 0.5f), GLint(from.y + 0.5f), GLsizei(size.x + 0.5f), GLsizei(size.y + 0.5f));
    if (!next.view.clear) return;
    // glClear ignores the viewport but heeds the scissor; without this the whole target would be
    // filled.
    SetClip(next.view.viewport);
    const Color& c = *next.view.clear;
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::State::SetClip(const Rect& fractions) {
    if (fractions == Rect{0, 0, 1, 1}) {
        glDisable(GL_SCISSOR_TEST);
        return;
    }
    // Edges are rounded, not sizes, so that neighbouring areas meet without gap or overlap. On a
    // target 101 wide, two halves become 0..51 and 51..101.
    const int x0 = int(std::lround(fractions.x * targetSize.x)), y0 = int(std::lround(fractions.y * targetSize.y));
    const int x1 = int(std::lround((fractions.x + fractions.width) * targetSize.x));
    const int y1 = int(std::lround((fractions.y + fractions.height) * targetSize.y));
    glEnable(GL_SCISSOR_TEST);
    // A negative size is an error to the driver, which would leave the former clip in force; zero
    // hides everything.
    glScissor(x0, y0, std::max(0, x1 - x0), std::max(0, y1 - y0));
}

void Renderer::State::Execute(const Command& command) {
    SetClip(clips[std::size_t(command.clip)]);
    if (command.kind == Command::Kind::ClearMask) {
        // Limits the clearing to this mask's bit, so that the masks around it stay.
        glStencilMask(command.maskBit);
        glClear(GL_STENCIL_BUFFER_BIT);
        return;
    }
    if (command.count == 0) return;
    SetMask(command);
    UseProgram(command);
    BindTextures(command);
    command.cullBack ? glEnable(GL_CULL_FACE) : glDisable(GL_CULL_FACE);
    glDrawElements(GL_TRIANGLES, GLsizei(command.count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(std::size_t(command.first) * 4));
    ++counting.drawCalls;
}

// Each mask owns one stencil bit. A shape writes its bit and no colour; other draws write no
// stencil but compare all bits that count at once. With tested 0b11 and wanted 0b01, a pixel shows
// inside the first mask and outside the second.
void Renderer::State::SetMask(const Command& command) {
    const bool shape = command.features & Cut;
    glColorMask(!shape, !shape, !shape, !shape);
    if (!shape && !command.maskTested) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    glStencilMask(shape ? command.maskBit : 0);
    if (shape) {
        glStencilFunc(GL_ALWAYS, 0xff, 0xff);
    } else {
        glStencilFunc(GL_EQUAL, command.maskWanted, command.maskTested);
    }
    // The reference 0xff is cut by the stencil mask, so a shape sets just its own bit. For other
    // draws that mask is 0 and nothing is written.
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
}

void Renderer::State::UseProgram(const Command& command) {
    ProgramKey key{command.look, command.features, 0};
    // Which textures a material has set is part of the key, so materials of one look may need
    // different programs.
    if (command.values >= 0) key.textures = values[std::size_t(command.values)].textureMask;
    const Program& wanted = programs.Get(key);
    if (program != &wanted) {
        program = &wanted;
        glUseProgram(wanted.id);
        glUniformMatrix4fv(wanted.camera, 1, GL_FALSE, camera->matrix.m);
    }
    if (command.values < 0) return;
    glUniform4fv(wanted.picture, 1, &command.picture.x);
    const Values& from = values[std::size_t(command.values)];
    const auto properties = Looks()[command.look].properties;
    for (std::size_t i = 0; i < properties.size(); ++i) {
        // Textures are bound in BindTextures(), and a negative location means that the program
        // does not use the value. Skipped properties still take up a place in `vectors`, hence the
        // plain `+ i`.
        if (properties[i].texture || wanted.properties[i] < 0) continue;
        glUniform4fv(wanted.properties[i], 1, &vectors[std::size_t(from.firstVector) + i].x);
    }
}

void Renderer::State::BindTextures(const Command& command) {
    const auto bind = [this](int unit, unsigned texture) {
        if (bound[unit] == texture) return;
        bound[unit] = texture;
        glActiveTexture(GL_TEXTURE0 + GLenum(unit));
        glBindTexture(GL_TEXTURE_2D, texture);
    };
    for (int i = 0; i < command.textureCount; ++i) {
        bind(i, command.textures[i]);
        NoteDrawn(command.textures[i]);
    }
    if (command.values < 0) return;
    const Values& from = values[std::size_t(command.values)];
    // Only textures that are set were stored, without gaps. They follow the picture in unit 0: a
    // mask of 0b101 fills units 1 and 2.
    const int count = __builtin_popcount(from.textureMask);
    for (int i = 0; i < count; ++i) bind(1 + i, materialTextures[std::size_t(from.firstTexture + i)]);
}

}  // namespace engine
