#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace Zelk {

// Lies over the whole screen while a won level celebrates: a tap anywhere passes over the rest.
class LevelSkipper : public engine::Component {
public:
    DESCRIBED;

    void ShowSkipText(const std::string& text);
    void ForbidToSkip();
    // Until it is unblocked a tap only shows why not. The first reason stays.
    void BlockSkipping(const std::string& reason);
    void UnblockSkipping() { _blockedBecause.clear(); }

    base::Event<> Skipped;

protected:
    void OnCreate() override;

private:
    void OnTap();

    base::Ref<engine::Button> _showSkipButton;
    base::Ref<engine::Label> _skipTitle;
    std::string _blockedBecause;
};

}  // namespace Zelk
