#include "engine/draw/Graphics.h"

#include <GLES3/gl3.h>

#include <atomic>
#include <mutex>
#include <vector>

namespace engine {

namespace {

struct Discarded {
    GraphicsKind kind;
    GLuint id;
    unsigned window;
};

std::atomic<unsigned> current{0};
unsigned windowsSoFar = 0;
unsigned standIn = 0;
std::mutex lock;

// Never destroyed: textures held by static objects may go after everything else.
std::vector<Discarded>& Heap() {
    static auto* heap = new std::vector<Discarded>;
    return *heap;
}

}  // namespace

unsigned CurrentWindow() { return current; }

void SetCurrentWindow(bool open) { current = open ? ++windowsSoFar : 0; }

void DrawWindowInto(unsigned framebuffer) { standIn = framebuffer; }

void BindFramebuffer(unsigned target) { glBindFramebuffer(GL_FRAMEBUFFER, target ? target : standIn); }

void ClearWindow() {
    BindFramebuffer(0);
    glClearColor(0.07f, 0.08f, 0.18f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void LetGo(GraphicsKind kind, unsigned id, unsigned window) {
    if (id == 0 || window != current) return;
    const std::lock_guard guard(lock);
    Heap().push_back({kind, id, window});
}

void DeleteLetGo() {
    const std::lock_guard guard(lock);
    for (const Discarded& object : Heap()) {
        if (object.window != current) continue;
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
    }
    Heap().clear();
}

}  // namespace engine
