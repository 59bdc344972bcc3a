#pragma once

#include <unordered_set>

namespace engine {

enum class GraphicsKind { Texture, Framebuffer, Renderbuffer };

// Counts the windows there have been; 0 while there is none. Graphics objects die with their window.
unsigned CurrentWindow();
void SetCurrentWindow(bool open);
// Whether the window's driver has no graphics card.
bool DrawsInSoftware();

// Where cameras without a target of their own draw: the window (0), or a smaller picture that stands in for it.
void DrawWindowInto(unsigned framebuffer);
void BindFramebuffer(unsigned target);

// Dark, where no camera will draw: the bars beside the game, whose pixels are otherwise whatever was there before.
void ClearWindow();

// Any thread may let go of a graphics object; the main thread deletes it after the frame that may still use it.
void LetGo(GraphicsKind kind, unsigned id, unsigned window);
void DeleteLetGo();

// Fresh memory for a texture can take a driver milliseconds. So the next one of the same shape takes over a texture
// that was let go of lately, with whatever it shows.
struct TextureShape {
    int width = 0, height = 0, levels = 0;
    unsigned format = 0;
    bool operator==(const TextureShape&) const = default;
};
void LetGoTexture(unsigned id, unsigned window, const TextureShape& shape);
unsigned TakeOverTexture(const TextureShape& shape);  // 0 if there is none

// The ids of all textures that have been drawn since the last call.
void NoteDrawn(unsigned texture);
std::unordered_set<unsigned> TakeDrawn();

}  // namespace engine
