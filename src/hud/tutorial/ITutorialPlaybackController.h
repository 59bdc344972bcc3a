#pragma once

#include <string>

namespace Zelk {

// What the rest of the game may ask of the tutorial, which lies above all features. What it holds back it holds by
// itself: modals, the HUD, the flow after a level.
class ITutorialPlaybackController {
public:
    virtual ~ITutorialPlaybackController() = default;

    // A lesson shows moves on that level's board, and the level has not been won yet: no boosters come onto it by
    // themselves. What a lesson only explains keeps none back.
    virtual bool IsLevelBusyWithTutorial(const std::string& levelUid, int stage) const = 0;
    // The level that is still to teach a booster; empty once that is won, or if none does. Until then the booster costs
    // nothing.
    virtual std::string TutorialLevelUidByBooster(const std::string& booster) const = 0;
};

}  // namespace Zelk
