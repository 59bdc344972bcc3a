#pragma once

#include "base/OrderedMap.h"

#include <string>
#include <vector>

namespace Zelk {

// The scene that the story button stands for.
struct HudScene {
    std::string uid;
    std::string nameTextId;
    int order = 0;                       // 0 for the first
    int spentStars = 0, totalStars = 0;  // what its finished tasks have cost, and what all cost
    int tasksToFinish = 0;               // those that the player can pay for now
    base::OrderedMap<std::string, int> reward;
};

// What the flow buttons ask of the episodes. Without this service there is no story button.
class IHudStory {
public:
    virtual ~IHudStory() = default;

    // The one on display, which a finished scene stays until its end has been shown.
    virtual HudScene UICurrentScene() = 0;
    // What is left to pay of each scene that is not completed, in their order.
    virtual std::vector<int> RemainingSceneCosts() = 0;
};

}  // namespace Zelk
