#pragma once

#include "base/Event.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class Graphic;

// One finger, or the mouse while its button is down. Places are in points of the screen.
struct Pointer {
    int finger = 0;
    Vec2 position, start;
    Vec2 delta;  // since the last frame
    bool isDragging = false;
    base::Ref<SceneObject> target;  // what it first touched
};

// What a component implements to hear of touches. A touch goes to the front graphic that catches it, and from there up
// to the first object that has a handler of that kind.
struct PointerDownHandler {
    virtual ~PointerDownHandler() = default;
    virtual void OnPointerDown(const Pointer&) = 0;
};
struct PointerUpHandler {
    virtual ~PointerUpHandler() = default;
    virtual void OnPointerUp(const Pointer&) = 0;
};
// The finger came onto the object, or left it, also by being lifted.
struct PointerEnterHandler {
    virtual ~PointerEnterHandler() = default;
    virtual void OnPointerEnter(const Pointer&) = 0;
};
struct PointerExitHandler {
    virtual ~PointerExitHandler() = default;
    virtual void OnPointerExit(const Pointer&) = 0;
};
// Down and up on the same object, without dragging something in between.
struct ClickHandler {
    virtual ~ClickHandler() = default;
    virtual void OnPointerClick(const Pointer&) = 0;
};
struct DragHandler {
    virtual ~DragHandler() = default;
    // False hands the drag on to the next one above.
    virtual bool OnBeginDrag(const Pointer&) = 0;
    virtual void OnDrag(const Pointer&) = 0;
    virtual void OnEndDrag(const Pointer&) = 0;
};
struct WheelHandler {
    virtual ~WheelHandler() = default;
    virtual void OnWheel(Vec2 position, Vec2 steps) = 0;
};

// Something that a gesture tells. `startedOverUi` is only known while UI compatibility is on.
struct Gesture {
    int finger = 0, touchCount = 1;
    Vec2 position, startPosition, delta;  // of two fingers: of the point between them
    float deltaTime = 0;                  // since the last frame
    double time = 0;                      // since it began
    float pinch = 0;                      // how much further apart two fingers are than in the last frame
    bool startedOverUi = false;
};

// All touches: fed by the window or by tests, handed to the canvases and told as gestures, in the input part of the
// frame.
class Touches {
public:
    static void Press(int finger, Vec2 position);
    static void Move(int finger, Vec2 position);
    static void Release(int finger, Vec2 position);
    static void Wheel(Vec2 position, Vec2 steps);
    // Nothing is down any more, and nobody is told. Within a frame's input it waits for the end of that.
    static void Reset();

    // Off: canvases get no touches. Gestures go on.
    static void SetUiEnabled(bool enabled);
    static bool IsUiEnabled();
    // On: gestures know whether they began over something on a canvas that catches touches, and whoever plays below
    // leaves those alone. Off: nobody can tell. Screens and modals save it and put it back.
    static void SetUiCompatibility(bool on);
    static bool UiCompatibility();

    static int Count();  // fingers that are down
    static bool IsOverUi(Vec2 position);
    static bool WouldReach(Vec2 position);  // a tap there would count: see MeantTaps

    using GestureEvent = base::Event<const Gesture&>;
    static inline GestureEvent TouchStart;
    static inline GestureEvent TouchDown;  // every frame while a finger is down, after that in which it came
    static inline GestureEvent TouchUp;
    static inline GestureEvent SimpleTap, DoubleTap;  // a double tap follows the second simple one
    static inline GestureEvent LongTapStart, LongTapEnd;
    static inline GestureEvent SwipeStart, Swipe, SwipeEnd;  // one finger that has left its place
    static inline GestureEvent TwoFingerStart, Pinch, PinchEnd;
};

}  // namespace engine
