/*
 * Passes gestures to the current processor and switches the buttons off while locks are held. The
 * constructor ties each touch event to a processor method through Pass. Locks are kept as a list
 * of their sources; most changes to it end in SetBlocked, which also heeds suspensions. Once a
 * frame, locks whose source no longer exists are dropped.
 */
#include "ui/input/InputManager.h"

#include "base/Frame.h"
#include "core/log/BDebug.h"
#include "core/time/Rx.h"

#include <algorithm>

namespace Zelk {

using engine::Touches;

InputManager::InputManager() {
    Pass(Touches::Swipe, &IInputProcessor::OnDrag);
    Pass(Touches::SwipeStart, &IInputProcessor::OnDragStart);
    Pass(Touches::SwipeEnd, &IInputProcessor::OnDragEnd);
    Pass(Touches::Pinch, &IInputProcessor::OnPinch);
    Pass(Touches::PinchEnd, &IInputProcessor::OnPinchEnd);
    Pass(Touches::LongTapStart, &IInputProcessor::OnLongTapStart);
    Pass(Touches::LongTapEnd, &IInputProcessor::OnLongTapEnd);
    Pass(Touches::SimpleTap, &IInputProcessor::OnSimpleTap);
    Pass(Touches::TouchStart, &IInputProcessor::OnTouchStart);
    Pass(Touches::TouchDown, &IInputProcessor::OnTouchDown);
    Pass(Touches::TouchUp, &IInputProcessor::OnTouchUp);
    base::Frame::Update.Add(this, &InputManager::DropLocksOfTheGone);
    // Locks may come and go during a suspension, so the buttons are set anew from the list as it
    // stands when suspensions change.
    _suspensions.Changed.Add(this, [this](bool) { SetBlocked(!_currentLocks.empty()); });
}

// The switch for the buttons is shared by the whole program and would otherwise stay off after
// this object is gone.
InputManager::~InputManager() {
    if (!_currentLocks.empty()) Touches::SetUiEnabled(true);
}

// The processor is looked up at each gesture, not here, so SetProcessor takes effect without tying
// the events again. Without a processor the gesture is dropped.
void InputManager::Pass(Touches::GestureEvent& event, void (IInputProcessor::*method)(const engine::Gesture&)) {
    event.Add(this, [this, method](const engine::Gesture& gesture) {
        if (_processor) (_processor.Get()->*method)(gesture);
    });
    _heard.push_back(&event);
}

void InputManager::ReleaseByContext(IContext&) {
    for (auto* event : _heard) event->RemoveAll(this);
}

void InputManager::RemoveProcessor(IInputProcessor* processor) {
    if (_processor == processor) _processor = nullptr;
}

void InputManager::Lock() {
    if (_processor) _processor->LockInput();
}

void InputManager::Unlock() {
    if (_processor) _processor->UnlockInput();
}

// The Hold's function owns the lock object, since the list does not keep it alive. A Hold that
// outlives the manager does nothing when it ends.
base::Hold InputManager::Block() {
    const auto lock = std::make_shared<base::Object>();
    AddGlobalLock(lock.get());
    return base::Hold([input = base::Ref(this), lock] {
        if (input) input->ReleaseGlobalLock(lock.get());
    });
}

void InputManager::AddGlobalLock(const base::Object* source) {
    if (std::find(_currentLocks.begin(), _currentLocks.end(), source) != _currentLocks.end()) {
        return BDebug::LogWarning(LogCat::Input, "already contains this lock. ignoring");
    }
    _currentLocks.emplace_back(source);
    SetBlocked(true);
}

void InputManager::ReleaseGlobalLock(const base::Object* source) {
    Forget(source);
    SetBlocked(!_currentLocks.empty());
}

// Forgetting the source first keeps it in the list once when it locks again. A duration of 25 is
// cut to 10; zero or less adds no lock.
void InputManager::AddAutoReleaseLock(const base::Object* source, float lockDuration) {
    if (lockDuration <= 0) return;
    Forget(source);
    _currentLocks.emplace_back(source);
    SetBlocked(true);
    Rx::Invoke(std::min(lockDuration, 10.0f), {this, [this, held = base::Ref<const base::Object>(source)] {
                                                   if (held) Forget(held.Get());
                                                   Touches::SetUiEnabled(true);
                                               }});
}

// With a lock and a suspension together the buttons stay on.
void InputManager::SetBlocked(bool isBlocked) { Touches::SetUiEnabled(!isBlocked || _suspensions.Any()); }

// Leaves the buttons as they are; the callers set them.
void InputManager::Forget(const base::Object* source) {
    std::erase_if(_currentLocks, [&](auto& lock) { return lock == source; });
}

// Nobody is left who could release them.
void InputManager::DropLocksOfTheGone() {
    // Acts just when this very pass has emptied the list; an empty list alone must not switch the
    // buttons on every frame.
    if (std::erase_if(_currentLocks, [](auto& lock) { return !lock; }) && _currentLocks.empty()) {
        Touches::SetUiEnabled(true);
    }
}

}  // namespace Zelk
