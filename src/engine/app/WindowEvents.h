#pragma once

namespace engine {

class Window;

// Hands all that has happened at the window to Touches, Keyboard, Screen and Application.
void ReadWindowEvents(Window& window);

// Makes a window that is taller than the desktop smaller, in the same shape.
void FitOnDesktop(Window& window);

}  // namespace engine
