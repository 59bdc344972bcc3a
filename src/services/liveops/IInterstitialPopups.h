#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

namespace Zelk {

// An invisible touch area. Its edges are fractions of the picture, from its upper left corner.
struct InterstitialButton {
    float left = 0, top = 0, right = 0, bottom = 0;
    std::function<void()> OnButtonTriggered;
};

// A message that is one picture.
struct InterstitialControllerContext {
    std::string UniqueID, ImagePath;
    std::set<std::string> Tags;
    bool ShowCancelButton = false;
    std::vector<InterstitialButton> buttons;
};

// Puts messages on the screen; hud/liveops does.
class IInterstitialPopups {
public:
    virtual ~IInterstitialPopups() = default;
    virtual void Display(InterstitialControllerContext message) = 0;
    virtual void DestroyPopups() = 0;
};

}  // namespace Zelk
