/*
 * Tells of the menu, the quests and the trophies, all through one helper that holds back map and
 * HUD, waits for home to be at rest and shows a bubble without a hand. The menu lesson also asks
 * for a save once its bubble is done. The trophies have a just-in-time entry besides, whose setup
 * counts levels of Paris and does not ask for a certain location or win.
 */
#include "core/messages/MessageDispatcher.h"
#include "core/messages/SaveMessages.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "tutorial/TutorialStep.h"

// What the guide says at home about things that stand there already: one sentence each.
namespace Zelk {

static bool MayTellAtHome(const TutorialSetup& setup) {
    const std::string location = setup.Context.Resolve<IPlayerManager>()->CurrentLocationUid();
    // The level must be won and its own location must be the current one, so nothing is told while
    // the player stays in another city.
    return setup.IsOnMap() && location == setup.Location && setup.IsWon();
}
static bool IsHomeKnown(const TutorialSetup& setup) {
    return setup.IsNextWon() || setup.IsPlayingAfter(setup.LevelUid);
}
TUTORIAL_SETUP("MenuIntroSetup", MayTellAtHome, IsHomeKnown);

// The pointer is taken by value because the callers pass a temporary. That is gone when they await
// the result, while this coroutine still needs the pointer after its own wait for home.
static base::Async<> TellAbout(TutorialStep& step, TutorialPointer pointer) {
    const base::Hold alone = step.HoldBack(TutorialHold::Map | TutorialHold::Hud);
    co_await step.HomeAtRest();
    co_await step.PointAt(std::move(pointer));
}

static base::Async<> MenuIntro(TutorialStep& step) {
    const auto telling = TellAbout(step, {.element = "hud_menu", .text = "TUTORIAL_MENU", .hasHand = false});
    co_await telling;
    // Sent on the next frame, not from within the step.
    step.Context.Resolve<MessageDispatcher>()->TriggerEventNextFrame(TutorialForceSaveEvent{});
}
TUTORIAL_STEP("MenuIntro", MenuIntro);

static base::Async<> QuestsIntro(TutorialStep& step) {
    const auto telling = TellAbout(step, {.element = "hud_profile", .text = "TUTORIAL_QUESTS", .hasHand = false});
    co_await telling;
}
TUTORIAL_STEP("QuestsIntro", QuestsIntro);

static base::Async<> TrophiesIntro(TutorialStep& step) {
    const auto telling = TellAbout(step, {.element = "hud_ranks", .text = "TUTORIAL_TROPHIES", .hasHand = false});
    co_await telling;
}
TUTORIAL_STEP("TrophiesIntro", TrophiesIntro);

// A first level of Paris that has been won a second time brings it too, wherever the player is on the road.
static int LevelsWonTwice(const TutorialSetup& setup) {
    // The second argument is the stage, here 2.
    return setup.Context.Resolve<ILocationManager>()->GetTotalLevelsAtStage("paris", 2);
}
static bool HasFirstTrophy(const TutorialSetup& setup) { return setup.IsOnMap() && LevelsWonTwice(setup) == 1; }
// With 0 such levels neither condition holds and the lesson stays ahead; with 1 it may be shown on
// the map; from 2 on it counts as known, so a player who is past the first trophy is not told
// late.
static bool HasMoreTrophies(const TutorialSetup& setup) { return LevelsWonTwice(setup) > 1; }
TUTORIAL_SETUP("TrophiesIntroSetup", HasFirstTrophy, HasMoreTrophies);
JUST_IN_TIME_TUTORIAL("TrophiesIntro", "TrophiesIntroSetup", 50);

}  // namespace Zelk
