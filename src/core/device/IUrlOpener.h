#pragma once

#include <string>

namespace Zelk {

// Shows a web page outside of the game.
class IUrlOpener {
public:
    virtual ~IUrlOpener() = default;

    // Addresses come from tables, links and other players: they may show a page, never start anything else. False for
    // what is no web address.
    bool OpenUrl(const std::string& url) {
        const bool isWeb = url.starts_with("https://") || url.starts_with("http://");
        if (isWeb) OpenWebAddress(url);
        return isWeb;
    }

protected:
    // Hands it to the system as it is, never through a shell.
    virtual void OpenWebAddress(const std::string& url) = 0;
};

}  // namespace Zelk
