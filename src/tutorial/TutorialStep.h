#pragma once

#include "base/Enum.h"
#include "base/Hold.h"
#include "tutorial/TutorialOverlay.h"
#include "tutorial/TutorialSetup.h"
#include "ui/views/ModalsType.h"

namespace Zelk {

// What the rest of the game holds back for a tutorial.
// clang-format off
ENUM(TutorialHold,
     None = 0,
     Map = 1,     // windows that wait for their turn, the flow after a level, links, and the map's scrolling
     Hud = 2,     // the HUD shows, whatever is open
     Sides = 4);  // a device on its side covers what lies beside the screen
// clang-format on
FLAGS(TutorialHold);

// Something on the screen that the player is shown.
struct TutorialPointer {
    std::string element;  // TutorialElementsHighlighter; a step whose element is missing ends
    std::string text;     // what the guide says about it; empty: nothing
    std::vector<std::string> alsoLifted = {};
    bool hasHand = true;  // it taps on the element
    engine::Vec2 handOffset = {};
    bool isDimmed = true;  // the rest of the screen
    float delay = 0.3f;    // seconds, in which no touch counts
    // Ends it without a tap as well.
    std::function<bool()> until = nullptr;
    // Touches go through to the game; without it the screen is one button, and what the tap shall do is the step's
    // affair. Then `until` must say when it is done.
    bool letsTouchesThrough = false;
};

// A tutorial while it plays. Its step is one coroutine that reads from top to bottom:
//
//     static base::Async<> PlayFirstLevel(TutorialStep& step) {
//         const base::Hold alone = step.HoldBack(TutorialHold::Map | TutorialHold::Hud);
//         co_await step.HomeAtRest();
//         const auto hand = step.PointAt({.element = "hud_level_button", .text = "TUTORIAL_PLAY"});
//         co_await hand;
//         step.Context.Resolve<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{});
//     }
//     TUTORIAL_STEP("PlayFirstLevel", PlayFirstLevel);
//
// It ends when it returns or throws, and when the screen on which it began is left. However it ends, the coroutine goes
// with all that it holds, and so does all that it shows. So keep locks, flags and listeners in values of the coroutine
// (base::Hold), and nothing needs a clean-up.
class TutorialStep : public base::Object {
public:
    TutorialStep(IContext& context, const TutorialSetup& setup);
    ~TutorialStep() override;

    IContext& Context;
    const TutorialSetup& Setup;

    base::Hold HoldBack(TutorialHold what) const;

    // --- Waiting. Each of these ends by itself in the end ---
    // What the last level has brought has been seen, the HUD has come in, and nobody speaks any more, or a touch says
    // that it has been read. Otherwise no touch counts meanwhile: whoever tapped on before he is shown something would
    // be fetched back.
    base::Async<> HomeAtRest();
    // False if that window did not open in so many seconds.
    base::Async<bool> Opened(ModalsType type, float seconds = 5);

    // --- Showing. Each is done when the player has tapped, or `until` says so ---
    base::Async<> PointAt(TutorialPointer pointer);
    // The guide speaks, at most two sentences. A tap while he comes in only lets him stand.
    base::Async<> Say(std::string textId, std::function<bool()> until = nullptr);

    // What it shows by itself. Made when it is first asked for.
    TutorialOverlay& Overlay();
    bool HasLeftItsScreen() const;
    bool IsScreenReloaded() const;  // the same screen is about to be shown anew

private:
    base::Async<> Tapped(std::function<bool()> until);

    base::Ref<TutorialOverlay> _overlay;
    const ScreenType _screen;
};

}  // namespace Zelk
