#include "engine/draw/Uploads.h"

#include "base/Async.h"
#include "engine/draw/Graphics.h"

#include <EGL/egl.h>
#include <GLES3/gl3.h>

#include <mutex>
#include <string_view>

namespace engine {

namespace {

std::mutex one;  // thread at a time
EGLDisplay display = EGL_NO_DISPLAY;
EGLContext context = EGL_NO_CONTEXT;

// Before Mesa's llvmpipe writes into a texture, it goes through what each context of the process is drawing, shared or
// not, and nothing keeps their threads from changing that meanwhile. So there only the window's thread may write.
bool mayWrite = false;

// The shared context belongs to this thread as long as it lives.
class Turn {
public:
    Turn() : _lock(one) {
        if (context == EGL_NO_CONTEXT) return;
        eglBindAPI(EGL_OPENGL_ES_API);
        _isOurs = eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context);
    }
    ~Turn() {
        if (!_isOurs) return;
        glBindTexture(GL_TEXTURE_2D, 0);  // or it would keep its memory when the window's context deletes it
        glFinish();                       // the window's context may draw it from now on
        eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    }
    explicit operator bool() const { return _isOurs; }

private:
    std::lock_guard<std::mutex> _lock;
    bool _isOurs = false;
};

}  // namespace

std::function<std::shared_ptr<Texture>()> Uploads::Begin(Bitmap image) {
    const auto held = std::make_shared<Bitmap>(std::move(image));
    if (!base::IsMainThread()) {
        if (const Turn turn; turn) {
            if (mayWrite) return [texture = std::make_shared<Texture>(std::move(*held))] { return texture; };
            return [texture = std::shared_ptr<Texture>(new Texture(*held, Texture::Unfilled())), held] {
                if (texture->_window == CurrentWindow()) texture->UploadAll(*held);
                base::Work([held] { *held = {}; });  // to give memory back takes longer than to copy it
                return texture;
            };
        }
    }
    return [held] { return std::make_shared<Texture>(std::move(*held)); };
}

void Uploads::Open() {
    const std::lock_guard lock(one);
    display = eglGetCurrentDisplay();
    const EGLContext ofWindow = eglGetCurrentContext();
    if (display == EGL_NO_DISPLAY || ofWindow == EGL_NO_CONTEXT) return;  // another system than EGL
    const char* extensions = eglQueryString(display, EGL_EXTENSIONS);
    if (!extensions || std::string_view(extensions).find("EGL_KHR_surfaceless_context") == std::string_view::npos)
        return;
    EGLint id = 0, found = 0;
    EGLConfig config = nullptr;
    eglQueryContext(display, ofWindow, EGL_CONFIG_ID, &id);
    const EGLint wanted[] = {EGL_CONFIG_ID, id, EGL_NONE};
    if (!eglChooseConfig(display, wanted, &config, 1, &found) || found == 0) return;
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    context = eglCreateContext(display, config, ofWindow, version);
    mayWrite = !DrawsInSoftware();
}

void Uploads::Close() {
    const std::lock_guard lock(one);
    if (context != EGL_NO_CONTEXT) eglDestroyContext(display, std::exchange(context, EGL_NO_CONTEXT));
}

}  // namespace engine
