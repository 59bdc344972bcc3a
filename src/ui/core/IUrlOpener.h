#pragma once

#include <string>

namespace Zelk {

// Shows a web page outside of the game.
class IUrlOpener {
public:
    virtual ~IUrlOpener() = default;
    // Handed to the system as it is, never through a shell.
    virtual void OpenUrl(const std::string& url) = 0;
};

}  // namespace Zelk
