/*
 * Answers questions about the machine from SDL, the kernel's files and OpenGL, and opens web
 * pages, which under a simulated clock are only logged.
 */
#include "engine/app/Device.h"

#include "base/Clock.h"
#include "base/Log.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include <fstream>

namespace engine {

Device::Hardware Device::ReadHardware() {
    Hardware hardware;
    hardware.systemMemory = SDL_GetSystemRAM();
    hardware.processorCount = SDL_GetCPUCount();
    // The kernel tells kilohertz: 2400000 becomes 2400. Without the file, or a number in it, the
    // field stays absent.
    if (int kilohertz = 0; std::ifstream("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq") >> kilohertz)
        hardware.processorFrequency = kilohertz / 1000;
    // OpenGL can be asked only while a context is current.
    if (SDL_GL_GetCurrentContext()) {
        GLint minor = 0;
        glGetIntegerv(GL_MINOR_VERSION, &minor);
        hardware.shaderLevel = minor == 0 ? 35 : minor == 1 ? 45 : 50;
    }
    return hardware;
}

int Device::RefreshRate() {
    SDL_DisplayMode mode;
    return SDL_GetCurrentDisplayMode(0, &mode) == 0 && mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

// Adaptive sync is -1 in SDL and counts as 1.
int Device::SyncCount() { return std::abs(SDL_GL_GetSwapInterval()); }

void Device::OpenUrl(const std::string& url) {
    if (base::Clock::IsSimulated()) return base::LogInfo("a page would open now");
    if (SDL_OpenURL(url.c_str()) != 0) base::LogWarning("the page cannot be opened: {}", SDL_GetError());
}

}  // namespace engine
