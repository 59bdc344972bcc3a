#pragma once

#include "base/Registry.h"
#include "core/context/IContext.h"

// What a feature adds to the save of a player who is made to go on from a level: stars spent, introductions seen.
// Levels are passed at order 0.
//
//     static void SeeIntro(IContext& context, int level) { if (level > 20) RecordOf(context).IntroSeen = true; }
//     JOURNEY(50, SeeIntro);
#define JOURNEY(order, Function) REGISTER(::Zelk::Journey, #Function, {Function}, order)

namespace Zelk {

// Believable saves for tests, pictures and the script step "from 25".
struct Journey {
    void (*prepare)(IContext& context, int nextLevel);

    // Takes effect when the player's services are next made, before the first screen.
    static void GoOnFrom(int nextLevel);
    static bool IsPlanned();
};

}  // namespace Zelk
