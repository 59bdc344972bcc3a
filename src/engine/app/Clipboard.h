#pragma once

#include <string>

namespace engine {

// The device's clipboard. Without a window it is the game's own.
class Clipboard {
public:
    static std::string Text();
    static void SetText(const std::string& text);
};

}  // namespace engine
