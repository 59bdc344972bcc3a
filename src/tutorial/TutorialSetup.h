#pragma once

#include "base/Async.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "ui/views/ScreenType.h"

#include <string>

// Two questions about a kind of tutorial, by the `Type` of its row in TutorialConfig: may it play now, and is it done
// or no longer wanted?
//
//     static bool MayShowMenu(const TutorialSetup& setup) { return setup.IsOnMap() && setup.IsWon(); }
//     static bool IsMenuKnown(const TutorialSetup& setup) { return setup.IsNextWon(); }
//     TUTORIAL_SETUP("MenuIntroSetup", MayShowMenu, IsMenuKnown);
#define TUTORIAL_SETUP(type, MayEnter, MustExit) REGISTER(::Zelk::TutorialSetupType, type, {MayEnter, MustExit})

// What it does, by the `Prefab` of its row: one coroutine (TutorialStep.h).
#define TUTORIAL_STEP(name, Function) REGISTER(::Zelk::TutorialStepType, name, {Function})

// One without a row, which waits beside the sequence for as long as it takes. Its step has the same name.
#define JUST_IN_TIME_TUTORIAL(name, type, order) REGISTER(::Zelk::JustInTimeTutorial, name, {type}, order)

namespace Zelk {

class TutorialStep;

// Where a tutorial belongs, and how far the player is.
class TutorialSetup : public base::Object {
public:
    TutorialSetup(IContext& context, std::string name, std::string levelUid);

    IContext& Context;
    const std::string Name;  // under which the player's record keeps that it is done
    const std::string LevelUid, PreviousLevelUid, NextLevelUid;
    const std::string Location;  // "MainProgression" for the levels of the main road

    int StageOf(const std::string& levelUid) const;  // above 0: it has been won
    bool IsPreviousWon() const { return StageOf(PreviousLevelUid) > 0; }
    bool IsWon() const { return StageOf(LevelUid) > 0; }
    bool IsNextWon() const { return StageOf(NextLevelUid) > 0; }
    bool IsCompleted() const;  // it has played, or was passed over
    // That level has been won, and another is played. What home had to show in between must not hold up the lessons.
    bool IsPlayingAfter(const std::string& levelUid) const;

    bool IsOnMap() const;                      // home is on display, and the curtain is open
    bool IsInLevel(ScreenType screens) const;  // this level is played, on one of these
    static bool IsOnline();
};

struct TutorialSetupType {
    bool (*mayEnter)(const TutorialSetup& setup);
    bool (*mustExit)(const TutorialSetup& setup);
};
struct TutorialStepType {
    base::Async<> (*play)(TutorialStep& step);
};
struct JustInTimeTutorial {
    std::string type;
};

}  // namespace Zelk
