#pragma once

#include "base/Hold.h"
#include "engine/ui/Touches.h"

namespace Zelk {

// Whoever plays with fingers on the world itself: a map, a globe. It takes what it needs.
class IInputProcessor {
public:
    using Gesture = engine::Gesture;
    virtual ~IInputProcessor() = default;

    virtual void OnDrag(const Gesture&) {}
    virtual void OnDragStart(const Gesture&) {}
    virtual void OnDragEnd(const Gesture&) {}
    virtual void OnTouchDown(const Gesture&) {}  // every frame while a finger is down
    virtual void OnTouchUp(const Gesture&) {}
    virtual void OnTouchStart(const Gesture&) {}
    virtual void OnSimpleTap(const Gesture&) {}
    virtual void OnLongTapStart(const Gesture&) {}
    virtual void OnLongTapEnd(const Gesture&) {}
    virtual void OnPinch(const Gesture&) {}
    virtual void OnPinchEnd(const Gesture&) {}
    virtual void LockInput() {}
    virtual void UnlockInput() {}
};

// Hands gestures to one processor at a time, and keeps fingers off all buttons while somebody holds a lock:
//
//     const base::Hold fingersOff = _input->Block();
class IInputManager {
public:
    virtual ~IInputManager() = default;

    virtual IInputProcessor* Processor() const = 0;
    virtual void SetProcessor(IInputProcessor* processor) = 0;
    virtual void RemoveProcessor(IInputProcessor* processor) = 0;  // unless another one has taken its place
    virtual void Lock() = 0;                                       // the processor's own
    virtual void Unlock() = 0;

    virtual base::Hold Block() = 0;
    // For what lies over the whole game and must be answered: all locks rest meanwhile.
    virtual base::Hold SuspendBlocks() = 0;
    // A lock goes with the object that holds it.
    virtual void AddGlobalLock(const base::Object* source) = 0;
    virtual void ReleaseGlobalLock(const base::Object* source) = 0;
    // For so many seconds, ten at most. Its end opens the buttons whoever else holds a lock.
    virtual void AddAutoReleaseLock(const base::Object* source, float lockDuration) = 0;
};

}  // namespace Zelk
