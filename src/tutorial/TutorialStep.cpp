/*
 * Gives the coroutine of a playing tutorial its tools: holding back the rest of the game, waiting
 * for a quiet moment, and showing things through one overlay that is opened on first use. The
 * waits poll once a frame, and those that could hang on something that never comes are bounded by
 * a Patience. What is taken from the game is returned as a Hold or kept in the coroutine's own
 * values, so ending the coroutine gives it back. The destructor therefore ends the coroutines
 * first and sends the overlay away after them.
 */
#include "tutorial/TutorialStep.h"

#include "base/Clock.h"
#include "base/Patience.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Touches.h"
#include "hud/bottom/BottomBarController.h"
#include "hud/flow/FlowController.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "services/platform/StandIns.h"
#include "ui/layout/OrientationRotator.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

TutorialStep::TutorialStep(IContext& context, const TutorialSetup& setup)
    : Context(context), Setup(setup), _screen(context.Resolve<IScreensManager>()->TargetScreen()) {}

TutorialStep::~TutorialStep() {
    EndLife();  // the coroutines let go of what they hold while all of this still stands
    if (_overlay) _overlay->Leave();
}

// Compares with the target screen noted at construction, so the answer depends on where the game
// is heading and not on what is still displayed.
bool TutorialStep::HasLeftItsScreen() const {
    const auto screens = Context.Resolve<IScreensManager>();
    return _screen != (screens->TargetScreen());
}

bool TutorialStep::IsScreenReloaded() const {
    return Context.Resolve<IScreensManager>()->IsTransitionInProgress() && !HasLeftItsScreen();
}

TutorialOverlay& TutorialStep::Overlay() {
    if (!_overlay) _overlay = &TutorialOverlay::Open(Context);
    return *_overlay;
}

// Without such an overlay in the scene the hold is empty and releasing it does nothing. The
// reference is tested again on release, because the scene may have changed meanwhile.
static base::Hold CoverSides() {
    const base::Ref sides = engine::Scene::Current().FindComponent<LandscapeOrientationOverlay>();
    if (!sides) return {};
    sides->SetTutorialForce(true);
    return base::Hold([sides] {
        if (sides) sides->SetTutorialForce(false);
    });
}

// Bundles one hold for each flag that is set, so Map | Hud collects two. Releasing the returned
// hold clears the shared list and lets go of them together.
base::Hold TutorialStep::HoldBack(TutorialHold what) const {
    auto holds = std::make_shared<std::vector<base::Hold>>();
    if (HasAny(what, TutorialHold::Map)) holds->push_back(Context.Resolve<FlowController>()->BlockByTutorial());
    if (HasAny(what, TutorialHold::Hud)) holds->push_back(Context.Resolve<GenericHudManager>()->ForceShow());
    if (HasAny(what, TutorialHold::Sides)) holds->push_back(CoverSides());
    return base::Hold([holds] { holds->clear(); });
}

// --- Waiting ---

base::Async<> TutorialStep::HomeAtRest() {
    Overlay().Lock(true);
    const auto blocker = Context.Resolve<IGenericModalsBlocker>();
    while (blocker->IsBlockedBy(BlockingReason::LevelFX)) co_await base::NextFrame();
    // The lock set above stays on through all the waits that follow, and is taken off only in the
    // last line.
    const auto hud = Context.Resolve<GenericHudManager>();
    base::Patience patience("the bottom bar", 15, base::Clock::Time);
    while (!hud->BottomBar().IsReady() && patience.Lasts()) co_await base::NextFrame();
    const auto flow = Context.Resolve<FlowController>();
    base::Patience manners("the end of a speech", 15, base::Clock::Time);
    const auto isListening = [] { return engine::Touches::Count() == 0; };  // whoever taps has read it
    while (flow->IsSomebodySpeaking() && isListening() && manners.Lasts()) co_await base::NextFrame();
    // The platform may offer no sheets at all, and then there is nothing to wait for.
    const auto sheets = Context.Find<IPlatformSheets>();
    while (sheets && sheets->IsShowing()) co_await base::NextFrame();
    Overlay().Lock(false);
}

// The manager is asked once more after the loop, so the result tells whether the window is there
// and not whether the time ran out.
base::Async<bool> TutorialStep::Opened(ModalsType type, float seconds) {
    const auto modals = Context.Resolve<IModalsManager>();
    base::Patience patience("the modal " + base::ToText(type), seconds, base::Clock::Time);
    while (!modals->IsShowingModal(type) && patience.Lasts()) co_await base::NextFrame();
    co_return modals->IsShowingModal(type);
}

// --- Showing ---

static base::Ref<engine::SceneObject> FindElement(const std::string& type) {
    // Several elements may share a type, for instance on different screens, and only an active one
    // can be shown.
    for (TutorialElementsHighlighter* element : TutorialElementsHighlighter::GetElementsOfType(type)) {
        if (element->IsActive()) return &element->Owner();
    }
    return nullptr;
}

base::Async<> TutorialStep::PointAt(TutorialPointer pointer) {
    Overlay().Lock(true);
    base::Patience patience("what a lesson points at", 3, base::Clock::Time);  // a window may still be filled
    co_await base::Seconds(pointer.delay);
    while (!FindElement(pointer.element) && patience.Lasts()) co_await base::NextFrame();
    Overlay().Clear();

    // Looked up again after the wait, which may have ended because patience ran out. Throwing here
    // ends the whole step.
    const auto* found = TutorialElementsHighlighter::GetElementOfType(pointer.element);
    if (!found) throw base::NotFound("nothing to point at");
    const base::Ref<engine::SceneObject> element = &found->Owner();
    // These holds live in the coroutine, so the elements drop back when it returns or is stopped.
    std::vector<base::Hold> lifted;
    if (pointer.isDimmed) {
        lifted.push_back(TutorialElementsHighlighter::Highlight(pointer.element));
        for (const auto& other : pointer.alsoLifted) lifted.push_back(TutorialElementsHighlighter::Highlight(other));
    }
    // Measured anew at each call, so hand and bubble can follow an element that moves. Once the
    // element is gone the rectangle is empty.
    const auto place = [element] { return element ? engine::Canvas::ScreenRect(*element->Rect()) : engine::Rect(); };
    Overlay().Dim(pointer.isDimmed);
    if (!pointer.text.empty()) Overlay().Say(pointer.text, {place});
    if (pointer.hasHand) Overlay().ShowHand(place, nullptr, pointer.handOffset);
    // An element that is destroyed or switched off ends the pointing too, since the player could
    // no longer find it.
    const auto isOver = [element, until = pointer.until] {
        return !element || !element->IsActive() || (until && until());
    };
    if (pointer.letsTouchesThrough) {
        while (!isOver()) co_await base::NextFrame();
    } else {
        co_await Tapped(isOver);
    }
    Overlay().Clear();
}

base::Async<> TutorialStep::Say(std::string textId, std::function<bool()> until) {
    Overlay().Dim(true);
    Overlay().Say(textId);
    co_await Tapped(std::move(until));
    Overlay().Clear();
}

// Without `until` only a tap ends this. The tap is asked for first, so a tap and a fulfilled
// `until` in the same frame still use up the tap.
base::Async<> TutorialStep::Tapped(std::function<bool()> until) {
    Overlay().AwaitTap(true);
    while (!Overlay().TakeTap() && !(until && until())) co_await base::NextFrame();
    Overlay().AwaitTap(false);
}

}  // namespace Zelk
