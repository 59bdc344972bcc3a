/*
 * Keeps track of the current window and of graphics objects that wait to be deleted or used again.
 * LetGo() and LetGoTexture() put objects on a locked heap from any thread. DeleteLetGo(), meant to
 * run once a frame, ages them and deletes those that are due, while TakeOverTexture() may fetch a
 * texture of the same shape before that. Each entry carries its window's number, so that ids of a
 * closed window are not used in the next one.
 */
#include "engine/draw/Graphics.h"

#include "base/Async.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <mutex>
#include <utility>
#include <vector>

namespace engine {

namespace {

struct Discarded {
    GraphicsKind kind;
    GLuint id;
    unsigned window;
    TextureShape shape = {};  // only of textures
    int frames = 0;           // since it was let go of
};

// A list that scrolls needs its next picture within so many frames.
constexpr int FramesToTakeOver = 20;

// Atomic, because LetGo() compares with it before it takes the lock. windowsSoFar goes on counting
// while current is 0, so a new window does not get an old number.
std::atomic<unsigned> current{0};
unsigned windowsSoFar = 0;
unsigned standIn = 0;
std::mutex lock;
// Not under the lock, so NoteDrawn() and TakeDrawn() belong on one thread.
std::unordered_set<unsigned> drawn;

// Never destroyed: textures held by static objects may go after everything else.
std::vector<Discarded>& Heap() {
    static auto* heap = new std::vector<Discarded>;
    return *heap;
}

}  // namespace

unsigned CurrentWindow() { return current; }

void SetCurrentWindow(bool open) { current = open ? ++windowsSoFar : 0; }

bool DrawsInSoftware() {
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    // Without a name from the driver the answer is false.
    return name && (std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe") || std::strstr(name, "SwiftShader"));
}

void DrawWindowInto(unsigned framebuffer) { standIn = framebuffer; }

void BindFramebuffer(unsigned target) { glBindFramebuffer(GL_FRAMEBUFFER, target ? target : standIn); }

void ClearWindow() {
    BindFramebuffer(0);
    glClearColor(0.07f, 0.08f, 0.18f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void LetGo(GraphicsKind kind, unsigned id, unsigned window) {
    // An object of an earlier window died with it, and its id may by now belong to something else.
    if (id == 0 || window != current) return;
    const std::lock_guard guard(lock);
    Heap().push_back({kind, id, window});
}

void LetGoTexture(unsigned id, unsigned window, const TextureShape& shape) {
    if (id == 0 || window != current) return;
    const std::lock_guard guard(lock);
    Heap().push_back({GraphicsKind::Texture, id, window, shape});
}

unsigned TakeOverTexture(const TextureShape& shape) {
    if (!base::IsMainThread()) return 0;  // another context does not wait for what the window still draws
    const std::lock_guard guard(lock);
    auto& heap = Heap();
    const auto fits = [&](const Discarded& object) {
        // With frames at 0, DeleteLetGo() has not run since the texture was let go of, and the
        // present frame may still draw it.
        return object.frames > 0 && object.window == current && object.shape == shape;
    };
    const auto found = std::find_if(heap.begin(), heap.end(), fits);
    if (found == heap.end()) return 0;
    const unsigned id = found->id;
    heap.erase(found);
    return id;
}

void NoteDrawn(unsigned texture) { drawn.insert(texture); }

std::unordered_set<unsigned> TakeDrawn() { return std::exchange(drawn, {}); }

void DeleteLetGo() {
    const std::lock_guard guard(lock);
    for (Discarded& object : Heap()) object.frames++;
    std::erase_if(Heap(), [](const Discarded& object) {
        // Dropped without a GL call, as the id means nothing in the present window.
        if (object.window != current) return true;
        // Only LetGoTexture() gives a shape. Such a texture is kept for 19 calls and deleted in
        // the 20th, while objects from LetGo() have width 0 and go in the first.
        if (object.shape.width > 0 && object.frames < FramesToTakeOver) return false;
        switch (object.kind) {
        case GraphicsKind::Texture:
            glDeleteTextures(1, &object.id);
            break;
        case GraphicsKind::Framebuffer:
            glDeleteFramebuffers(1, &object.id);
            break;
        case GraphicsKind::Renderbuffer:
            glDeleteRenderbuffers(1, &object.id);
            break;
        }
        return true;
    });
}

}  // namespace engine
