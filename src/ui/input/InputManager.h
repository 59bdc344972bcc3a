/*
 * Declares the manager that stands between touch events and the one processor that wants them, and
 * that counts who keeps the buttons locked. Lock and Unlock speak to the processor, while the
 * global locks and Block act on the buttons.
 */
#pragma once

#include "core/context/IContext.h"
#include "ui/input/IInputManager.h"

#include <vector>

namespace Zelk {

class InputManager : public base::Service, public IInputManager, public IContextReleasable {
public:
    InputManager();
    ~InputManager() override;
    void ReleaseByContext(IContext&) override;

    IInputProcessor* Processor() const override { return _processor.Get(); }
    void SetProcessor(IInputProcessor* processor) override { _processor = processor; }
    void RemoveProcessor(IInputProcessor* processor) override;
    void Lock() override;
    void Unlock() override;

    base::Hold Block() override;
    base::Hold SuspendBlocks() override { return _suspensions.Take("over the game"); }
    void AddGlobalLock(const base::Object* source) override;
    void ReleaseGlobalLock(const base::Object* source) override;
    void AddAutoReleaseLock(const base::Object* source, float lockDuration) override;

private:
    void Pass(engine::Touches::GestureEvent& event, void (IInputProcessor::*method)(const engine::Gesture&));
    void Forget(const base::Object* source);
    void DropLocksOfTheGone();
    void SetBlocked(bool isBlocked);

    base::Ref<IInputProcessor> _processor;
    // Each source stands here once. A reference turns empty when its object goes, which
    // DropLocksOfTheGone looks for.
    std::vector<base::Ref<const base::Object>> _currentLocks;
    base::Holds _suspensions;
    // The events that Pass has tied to this object, so that ReleaseByContext can untie them.
    std::vector<engine::Touches::GestureEvent*> _heard;
};

}  // namespace Zelk
