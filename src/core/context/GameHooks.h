#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/Registry.h"
#include "core/context/IncrementalContext.h"

// What a feature does at a moment in the life of the game, and its place in it:
//
//     static void RefillLives(IContext& context) { context.Resolve<LivesManager>()->Init(); }
//     GAME_HOOK(PlayerServicesMade, Lives, RefillLives);
#define GAME_HOOK(Moment, Place, Function)                                                    \
    REGISTER(::Zelk::GameHook, #Moment " " #Function, {::Zelk::GameMoment::Moment, Function}, \
             int(::Zelk::HookPlace::Place))

// Fills the step of that name in app/StartupChain.cpp: START_STEP("SetupRpcCommand", SetupRpc);
#define START_STEP(name, Function) REGISTER(::Zelk::StartStep, name, {Function})

namespace Zelk {

//   PlayerServicesMade    all are initialised; no screen or modal knows them yet. Again, behind a curtain, whenever a
//                         save from the server has replaced the player
//   PlayerReady           behind the curtain of the first screen, once all of the above has run
//   FirstScreenShown
//   ClockSetBack          the time is earlier than in the last frame
//   GoingToBackground     before the save; the process may end there without another word
//   CameBack
//   Ending                before the last save of a restart or of the program; all services still stand
ENUM(GameMoment, PlayerServicesMade, PlayerReady, FirstScreenShown, ClockSetBack, GoingToBackground, CameBack, Ending)

// The places within a moment, in their order. Those that share one go by the names of their functions, so whoever needs
// another to be done takes a later place. `mossgate --chain` prints them all.
//
//   First        what the others ask: the clock, the account, the badges
//   Location … Lives    what the player is and has
//   Commands     what runs beside the game
//   Downloads    before the resources that they bring
//   Features     where most stand
//   Hud          icons that join it
//   Journey      what asks, or changes, anything of the above
//   Profile      what others learn of the player, now that all is known
//   Events, Offers      what depends on how far he is
//   Account, Last       letting go of the server
ENUM(HookPlace, First, Location, Wallet, Player, Boosters, Lives, Commands, Downloads, Resources, Features, Hud,
     Tutorials, Journey, Profile, Events, Offers, Account, Last)

struct GameHook {
    GameMoment moment;
    // The context is the player's. The last three moments may come before there is one: then it is the game's.
    void (*run)(IContext& context);
};

// One that throws is logged, and the others still run.
void RunGameHooks(GameMoment moment, IContext& context);

// All of them as a list for people to read.
std::string DescribeGameHooks();

struct StartStep {
    // It may add services to the game, and then calls RegisterContext.
    base::Async<> (*run)(IncrementalContext& game);
};

}  // namespace Zelk
