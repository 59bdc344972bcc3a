#pragma once

namespace engine {

class Window;

// Hands all that has happened at the window to Touches, Keyboard, Screen and Application.
void ReadWindowEvents(Window& window);

}  // namespace engine
