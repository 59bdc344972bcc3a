#pragma once

#include <optional>
#include <string>

namespace engine {

// What the game runs on, and what it may ask of it.
class Device {
public:
    // Absent where the system does not tell.
    struct Hardware {
        std::optional<int> graphicsMemory, systemMemory;  // megabytes
        std::optional<int> shaderLevel;                   // 35, 45, 50 for OpenGL ES 3.0, 3.1, 3.2
        std::optional<int> processorFrequency;            // megahertz
        std::optional<int> processorCount;
    };
    static Hardware ReadHardware();

    static int RefreshRate();  // of the display, in hertz
    static int SyncCount();    // refreshes that each frame waits for; 0: it waits for none

    // Frames a second at most; 0: as many as the display shows.
    static inline int TargetFrameRate = 0;
    // From 0 to 2. The lower ones get fewer particles.
    static inline int QualityLevel = 2;
    // A window with more lines of pixels shows a picture of so many, stretched; 0: all that it has.
    static inline int MostLines = 0;

    // In the browser, or in the app that the address belongs to. It never passes a shell.
    static void OpenUrl(const std::string& url);
};

}  // namespace engine
