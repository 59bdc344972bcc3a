#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

#include <string>

// The small windows of the HUD. The one without a word to say is opened by its type: EndOfContentInfo.
namespace Zelk {

// For a task that is too dear. True if the player has closed it; otherwise it has asked for the next level, or was
// swept away.
base::Async<bool> ShowNotEnoughStars(IContext& context);
// From the counter of the stars: its button asks for the next level. Once all is built, it says so.
base::Async<> ShowEarnStars(IContext& context);

struct NoMoreLivesVisit {
    std::string sourceLevelUid = {};  // what the player wanted to play; its difficulty colours the window
    bool reopensLevelStart = true;    // if he can play it afterwards
    bool isImmediate = false;         // over what is open
    std::string tag = {};
};
// Done at the final close, after any detour through the store or the team. True if the player can play then.
base::Async<bool> ShowNoMoreLives(IContext& context, NoMoreLivesVisit visit);

}  // namespace Zelk
