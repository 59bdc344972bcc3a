#pragma once

#include "base/Async.h"
#include "base/Registry.h"
#include "core/context/IncrementalContext.h"

// What a feature does at a moment in the life of the game. The lowest order comes first:
//
//     static void RefillLives(IContext& context) { context.Resolve<LivesManager>()->Init(); }
//     GAME_HOOK(PlayerServicesMade, 40, RefillLives);
#define GAME_HOOK(Moment, order, Function) \
    REGISTER(::Zelk::GameHook, #Moment " " #Function, {::Zelk::GameMoment::Moment, Function}, order)

// Fills the step of that name in app/StartupChain.cpp: START_STEP("SetupRpcCommand", SetupRpc);
#define START_STEP(name, Function) REGISTER(::Zelk::StartStep, name, {Function})

namespace Zelk {

enum class GameMoment {
    // All are initialised; no screen or modal knows them yet. Again, behind a curtain, whenever a save from the server
    // has replaced the player.
    PlayerServicesMade,
    PlayerReady,  // behind the curtain of the first screen, once all of the above has run
    FirstScreenShown,
    GoingToBackground,  // before the save; the process may end there without another word
    CameBack,
    Ending,  // before the last save of a restart or of the program; all services still stand
};

struct GameHook {
    GameMoment moment;
    // The context is the player's. The last three moments may come before there is one: then it is the game's.
    void (*run)(IContext& context);
};

// One that throws is logged, and the others still run.
void RunGameHooks(GameMoment moment, IContext& context);

struct StartStep {
    // It may add services to the game, and then calls RegisterContext.
    base::Async<> (*run)(IncrementalContext& game);
};

}  // namespace Zelk
