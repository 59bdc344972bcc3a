/*
 * Turns raw touches into calls to components and into gesture events. Press, Move, Release and
 * Wheel just queue messages; once a frame Step takes them in their order, then Hold sends what
 * goes on for the fingers that are down, and HoldTwo what two do together. A press finds its
 * target and the handlers above it, and keeps them in a Finger until EndTouch. A press that
 * MeantTaps refuses waits in idle instead. Handlers run in the midst of this and may destroy
 * objects, so objects are held by Ref and fingers looked up again by their number.
 */
#include "engine/ui/Touches.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "engine/app/Application.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/MeantTaps.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float dragDistance = 22;  // points that a resting finger may wander: a good millimetre on a phone
constexpr double longTap = 0.6, doubleTap = 0.35;

// Its last is where Hold saw it before, and gives the delta. At the end of the touch moved and
// isLong decide which event is told, and moved comes first. The references are to the objects that
// were told of the press, would get the click, took the drag and were entered last.
struct Finger {
    Pointer pointer;
    double began = 0;
    Vec2 last;
    bool isNew = true, moved = false, isLong = false, overUi = false;
    base::Ref<SceneObject> pressed, clicked, dragged, entered;
};

struct Message {
    enum What { Press, Move, Release, Cancel, Wheel } what;  // Cancel: of all fingers
    int finger;
    Vec2 position, steps;
};

std::vector<Message> messages;
std::vector<Finger> fingers;
std::vector<Pointer> idle;  // fingers that were refused: they reach nothing until they begin to swipe
std::vector<Graphic*> hits;
// While Step runs stepping is set; a Reset in that time sets resetting and is done at its end.
bool uiEnabled = true, uiCompatibility = false, pinching = false, stepping = false, resetting = false;
float pinchDistance = 0;
Vec2 pinchCentre, pinchStart;
double lastTap = -1;
Vec2 lastTapPlace;

// The object of the front graphic there; null if nothing catches a touch.
SceneObject* FindTarget(Vec2 position) {
    if (!Scene::Exists()) return nullptr;
    Canvas::Hit(position, hits);
    return hits.empty() ? nullptr : &hits.front()->Owner();
}

template <class Handler>
bool Has(const SceneObject& object) {
    return std::any_of(object.Components().begin(), object.Components().end(), [](auto& component) {
        return component->IsActive() && dynamic_cast<Handler*>(component.get());
    });
}

template <class Handler>
SceneObject* FindHandler(SceneObject* object) {
    while (object && !Has<Handler>(*object)) object = object->Parent();
    return object;
}

// All components of the object that handle it. They may destroy each other.
template <class Handler, class Call>
void Tell(const base::Ref<SceneObject>& object, Call call) {
    // Index, object and size are looked at again on each round, because a handler may remove
    // components or destroy the object itself.
    for (size_t i = 0; object && i < object->Components().size(); i++) {
        Component& component = *object->Components()[i];
        if (!component.IsActive()) continue;
        if (auto* handler = dynamic_cast<Handler*>(&component)) base::Guard([&] { call(*handler); });
    }
}

void Enter(Finger& finger, SceneObject* object) {
    if (finger.entered == object) return;
    Pointer pointer = finger.pointer;
    auto before = finger.entered;
    finger.entered = object;
    Tell<PointerExitHandler>(before, [&](auto& handler) { handler.OnPointerExit(pointer); });
    Tell<PointerEnterHandler>(object, [&](auto& handler) { handler.OnPointerEnter(pointer); });
}

SceneObject* FindEntered(SceneObject* target) {
    SceneObject* enter = FindHandler<PointerEnterHandler>(target);
    SceneObject* exit = FindHandler<PointerExitHandler>(target);
    // The inner of the two wins: an object that handles exit alone, inside one that handles enter,
    // is entered in its place.
    return !enter || (exit && exit->IsInside(*enter)) ? exit : enter;
}

Finger* FindFinger(int id) {
    auto found =
        std::find_if(fingers.begin(), fingers.end(), [&](auto& finger) { return finger.pointer.finger == id; });
    return found == fingers.end() ? nullptr : &*found;
}

bool HasWandered(const Finger& finger) {
    return (finger.pointer.position - finger.pointer.start).Length() > dragDistance;
}

Gesture MakeGesture(const Finger& finger) {
    Gesture gesture;
    gesture.finger = finger.pointer.finger;
    gesture.touchCount = int(fingers.size());
    gesture.position = finger.pointer.position;
    gesture.startPosition = finger.pointer.start;
    gesture.delta = finger.pointer.delta;
    gesture.deltaTime = base::Clock::RealDelta();
    gesture.time = base::Clock::RealTime() - finger.began;
    gesture.startedOverUi = uiCompatibility && finger.overUi;
    return gesture;
}

// What a tap would reach: a button, or what catches the touch.
SceneObject* FindTapped(Vec2 position) {
    SceneObject* target = FindTarget(position);
    SceneObject* button = FindHandler<ClickHandler>(target);
    return button ? button : target;
}

// A refused finger comes here once it has begun to swipe. Its target is narrowed to the nearest
// drag handler and it gets nothing to click, so it can scroll a list but click no button.
void Begin(int id, Vec2 place, bool isRefused) {
    Finger finger;
    finger.pointer.finger = id;
    finger.pointer.position = finger.pointer.start = finger.last = place;
    finger.began = base::Clock::RealTime();
    SceneObject* target = FindTarget(place);
    finger.overUi = target != nullptr;
    if (isRefused) target = FindHandler<DragHandler>(target);
    // With the canvases switched off the pointer's target stays empty, so no handler is found
    // later either, but the gesture events still come.
    if (uiEnabled) {
        finger.pointer.target = target;
        finger.pressed = FindHandler<PointerDownHandler>(target);
        if (!isRefused) finger.clicked = FindHandler<ClickHandler>(target);
    }
    // Added before anyone is told, so that Touches::Count and the gesture already count it.
    fingers.push_back(finger);
    if (uiEnabled) {
        Enter(fingers.back(), FindEntered(target));
        Pointer pointer = finger.pointer;
        Tell<PointerDownHandler>(finger.pressed, [&](auto& handler) { handler.OnPointerDown(pointer); });
    }
    Touches::TouchStart.Guarded(MakeGesture(finger));
}

void OnPress(const Message& message) {
    if (FindFinger(message.finger)) return;
    Keyboard::Commit();
    SceneObject* tapped = FindTapped(message.position);
    if (MeantTaps::OfFingers().Reach(tapped, message.position)) return Begin(message.finger, message.position, false);
    // What slides away under the finger is held, so that the next tap reaches it.
    for (; tapped; tapped = tapped->Parent()) {
        if (auto* list = tapped->GetComponent<ScrollView>()) list->StopMoving();
    }
    // Kept out of fingers, so it sends no events and is not counted.
    idle.push_back({.finger = message.finger, .position = message.position, .start = message.position});
}

// What it came down on was not meant to be clicked.
void LetGo(Finger& finger) {
    finger.clicked = nullptr;
    Enter(finger, nullptr);
}

// The first object above that takes it.
void BeginDrag(Finger& finger) {
    // Set before asking, so that a swipe nobody takes is not offered again each frame.
    finger.pointer.isDragging = true;
    Pointer pointer = finger.pointer;
    SceneObject* object = FindHandler<DragHandler>(pointer.target.Get());
    bool taken = false;
    while (object && !taken) {
        base::Ref<SceneObject> asked = object;
        // The call stands before the "or", so that each active component of the object is asked
        // even after one has taken it.
        Tell<DragHandler>(asked, [&](auto& handler) { taken = handler.OnBeginDrag(pointer) || taken; });
        if (taken && asked) {
            finger.dragged = asked;
        } else {
            object = asked && asked->Parent() ? FindHandler<DragHandler>(asked->Parent()) : nullptr;
        }
    }
    // Where the dragged object is also the one to click, the click stays possible.
    if (taken && finger.dragged != finger.clicked) LetGo(finger);
}

// Begins the touch where the finger first came down, not where it is now, so that Hold finds it
// more than 22 points away and can start the drag in the same frame.
void WakeIdle(const Message& message) {
    const auto found = std::ranges::find(idle, message.finger, &Pointer::finger);
    if (found == idle.end() || (message.position - found->start).Length() <= dragDistance) return;
    const Vec2 start = found->start;
    idle.erase(found);
    Begin(message.finger, start, true);
}

void OnMove(const Message& message) {
    WakeIdle(message);
    Finger* finger = FindFinger(message.finger);
    if (!finger) return;
    // Just noted: however many moves come in a frame, Hold makes one step of them.
    finger->pointer.position = message.position;
    if (!MeantTaps::StillMeans(finger->clicked.Get(), finger->pointer)) LetGo(*finger);
}

void Hold(int id);

void EndTouch(int id, bool isCancelled) {
    Finger* found = FindFinger(id);
    if (!found) return;
    // A copy, because the finger leaves the list before its handlers run. The gesture is made
    // while it is still in it, so a lone finger counts as 1.
    Finger finger = *found;
    if (isCancelled) {
        finger.pointer.position = finger.pointer.start;  // a swipe has gone nowhere
        finger.clicked = nullptr;
    }
    finger.pointer.delta = finger.pointer.position - finger.last;
    Gesture gesture = MakeGesture(finger);
    fingers.erase(fingers.begin() + (found - fingers.data()));
    Pointer pointer = finger.pointer;
    if (isCancelled) pointer.position = {-1e6f, -1e6f};  // nor was it lifted from anything
    bool clicks = false;
    if (uiEnabled) {
        // Without a press handler the release goes to the nearest object from the target upwards
        // that handles it.
        Tell<PointerUpHandler>(finger.pressed
                                   ? finger.pressed
                                   : base::Ref<SceneObject>(FindHandler<PointerUpHandler>(pointer.target.Get())),
                               [&](auto& handler) { handler.OnPointerUp(pointer); });
        // A click needs the same handler under the finger as at the press. It is looked up after
        // OnPointerUp, which may have changed what stands there.
        clicks = finger.clicked && FindHandler<ClickHandler>(FindTarget(pointer.position)) == finger.clicked.Get();
        if (clicks) Tell<ClickHandler>(finger.clicked, [&](auto& handler) { handler.OnPointerClick(pointer); });
    }
    // A drag that began ends, also when the canvases have been switched off since.
    Tell<DragHandler>(finger.dragged, [&](auto& handler) { handler.OnEndDrag(pointer); });
    Enter(finger, nullptr);

    if (finger.moved) {
        Touches::SwipeEnd.Guarded(gesture);
    } else if (finger.isLong) {
        Touches::LongTapEnd.Guarded(gesture);
    } else if (gesture.touchCount == 1 && !isCancelled) {
        Touches::SimpleTap.Guarded(gesture);
        double now = base::Clock::RealTime();
        // Three taps at 0, 0.3 and 0.6 seconds in one place give a simple tap, then a simple and a
        // double one, then a simple one: the tap that ends a pair does not begin another.
        bool again = lastTap >= 0 && now - lastTap < doubleTap && (lastTapPlace - gesture.position).Length() < 60;
        if (again) Touches::DoubleTap.Guarded(gesture);
        lastTap = again ? -1 : now;
        lastTapPlace = gesture.position;
    }
    Touches::TouchUp.Guarded(gesture);
    MeantTaps::OfFingers().Lift(pointer.start, gesture.position, clicks, finger.dragged.Get());
}

void OnRelease(const Message& message) {
    OnMove(message);
    // A flick may begin and end between two frames, and is a swipe all the same.
    if (Finger* last = FindFinger(message.finger); last && !last->moved && HasWandered(*last)) {
        // Otherwise Hold would stop before the swipe events, as it does in a finger's first frame.
        last->isNew = false;
        Hold(message.finger);
    }
    EndTouch(message.finger, false);
    // A refused finger that OnMove did not wake is still here: it ends without handlers or gesture
    // events.
    if (const auto found = std::ranges::find(idle, message.finger, &Pointer::finger); found != idle.end()) {
        MeantTaps::OfFingers().Lift(found->start, message.position, false, nullptr);
        idle.erase(found);
    }
}

void OnCancel() {
    // Over a copy, as EndTouch takes each one out of the list.
    for (const Finger& finger : std::vector(fingers)) EndTouch(finger.pointer.finger, true);
    idle.clear();
}

void OnWheel(const Message& message) {
    if (!uiEnabled) return;
    base::Ref<SceneObject> target = FindHandler<WheelHandler>(FindTarget(message.position));
    Tell<WheelHandler>(target, [&](auto& handler) { handler.OnWheel(message.position, message.steps); });
}

// What goes on while fingers are down, once a frame. Handlers may end a touch, so each is looked up again.
void Hold(int id) {
    auto current = [&] { return FindFinger(id); };
    Finger* finger = current();
    if (!finger) return;
    finger->pointer.delta = finger->pointer.position - finger->last;
    finger->last = finger->pointer.position;
    const bool wandered = HasWandered(*finger);
    if (uiEnabled) {
        if (wandered && !finger->pointer.isDragging) BeginDrag(*finger);
        if (!(finger = current())) return;
        Pointer pointer = finger->pointer;
        if (pointer.delta != Vec2()) {
            // A finger that has nothing entered stays so, also after it was let go.
            if (finger->entered) Enter(*finger, FindEntered(FindTarget(pointer.position)));
            if (!(finger = current())) return;
            Tell<DragHandler>(finger->dragged, [&](auto& handler) { handler.OnDrag(pointer); });
        }
    }
    // Gesture events begin the frame after the press; dragging, above, does not wait.
    if (!(finger = current()) || std::exchange(finger->isNew, false)) return;
    Touches::TouchDown.Guarded(MakeGesture(*finger));
    if (!(finger = current()) || fingers.size() > 1) return;
    // Once it is a long tap it no longer turns into a swipe.
    if (wandered && !finger->moved && !finger->isLong) {
        finger->moved = true;
        Touches::SwipeStart.Guarded(MakeGesture(*finger));
    }
    if (!(finger = current())) return;
    if (finger->moved && finger->pointer.delta != Vec2()) Touches::Swipe.Guarded(MakeGesture(*finger));
    if (!(finger = current())) return;
    if (!finger->moved && !finger->isLong && base::Clock::RealTime() - finger->began >= longTap) {
        finger->isLong = true;
        Touches::LongTapStart.Guarded(MakeGesture(*finger));
    }
}

void HoldTwo() {
    Gesture gesture;
    gesture.touchCount = int(fingers.size());
    gesture.deltaTime = base::Clock::RealDelta();
    if (fingers.size() < 2) {
        // The last centre is used, since the fingers that gave it are no longer both there.
        gesture.position = pinchCentre;
        gesture.startPosition = pinchStart;
        if (std::exchange(pinching, false)) Touches::PinchEnd.Guarded(gesture);
        return;
    }
    const Pointer &a = fingers[0].pointer, &b = fingers[1].pointer;
    float distance = (a.position - b.position).Length();
    gesture.position = (a.position + b.position) / 2;
    gesture.startedOverUi = uiCompatibility && (fingers[0].overUi || fingers[1].overUi);
    for (Finger& finger : fingers) finger.moved = true;  // two fingers never tap
    if (!std::exchange(pinching, true)) {
        pinchStart = gesture.startPosition = gesture.position;
        Touches::TwoFingerStart.Guarded(gesture);
    } else {
        gesture.startPosition = pinchStart;
        gesture.delta = gesture.position - pinchCentre;
        // From 100 points apart to 120 is 20. Fingers that move side by side give 0, and Pinch is
        // not told.
        gesture.pinch = distance - pinchDistance;
        if (gesture.pinch != 0) Touches::Pinch.Guarded(gesture);
    }
    pinchDistance = distance;
    pinchCentre = gesture.position;
}

void Step() {
    // Handlers may send new ones: those wait for the next frame.
    static std::vector<Message> now;
    stepping = true;
    // The other list is empty here, so the queue starts afresh and handlers can add to it while
    // this one is read.
    now.swap(messages);
    for (const Message& message : now) {
        switch (message.what) {
        case Message::Press:
            OnPress(message);
            break;
        case Message::Move:
            OnMove(message);
            break;
        case Message::Release:
            OnRelease(message);
            break;
        case Message::Cancel:
            OnCancel();
            break;
        case Message::Wheel:
            OnWheel(message);
            break;
        }
    }
    now.clear();
    for (size_t i = 0; i < fingers.size(); i++) Hold(fingers[i].pointer.finger);
    HoldTwo();
    MeantTaps::OfFingers().Look();
    stepping = false;
    if (std::exchange(resetting, false)) Touches::Reset();
}

// Who leaves the game with a finger on it may lift it anywhere, and the game never hears of that.
void CancelWhenLeft(bool left) {
    // Queued like the rest, so what came before it is still handled first.
    if (left) messages.push_back({Message::Cancel, 0, {}, {}});
}

// Made as the program starts: this is what joins Step to the frame, with no call from outside.
[[maybe_unused]] const bool listening = [] {
    base::Frame::Input.Add(&Step);
    Application::Paused.Add(&CancelWhenLeft);
    Application::Focused.Add([](bool focused) { CancelWhenLeft(!focused); });
    return true;
}();

}  // namespace

void Touches::Press(int finger, Vec2 position) { messages.push_back({Message::Press, finger, position, {}}); }
void Touches::Move(int finger, Vec2 position) { messages.push_back({Message::Move, finger, position, {}}); }
void Touches::Release(int finger, Vec2 position) { messages.push_back({Message::Release, finger, position, {}}); }
void Touches::Wheel(Vec2 position, Vec2 steps) { messages.push_back({Message::Wheel, 0, position, steps}); }

// Drops all touches without telling their handlers, unlike a cancel. During Step it is put off to
// the end, because the loops there still read these lists.
void Touches::Reset() {
    resetting = stepping;
    if (stepping) return;
    messages.clear();
    fingers.clear();
    idle.clear();
    uiEnabled = true;
    uiCompatibility = pinching = false;
    lastTap = -1;
    MeantTaps::OfFingers().Forget();
    MeantTaps::OfBackKey().Forget();
}

// Takes effect at once, also for fingers already down: lifted while it is off they give no click,
// but a drag that began still gets its end.
void Touches::SetUiEnabled(bool enabled) { uiEnabled = enabled; }
bool Touches::IsUiEnabled() { return uiEnabled; }
void Touches::SetUiCompatibility(bool on) { uiCompatibility = on; }
bool Touches::UiCompatibility() { return uiCompatibility; }
int Touches::Count() { return int(fingers.size()); }
bool Touches::IsOverUi(Vec2 position) { return FindTarget(position) != nullptr; }
bool Touches::WouldReach(Vec2 position) { return MeantTaps::OfFingers().WouldReach(FindTapped(position), position); }

}  // namespace engine
