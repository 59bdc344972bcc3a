#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/Event.h"
#include "core/context/IContext.h"

namespace Zelk {

ENUM(CommandStatus, Pending, Running, Success, Failure);

// A tag that some commands carry into their events.
ENUM(CommandCode, None, GameUpdateCommand, LoginQuillonCommand, CreateScreenCommand, FacebookLogin,
     LoadFacebookProfileInfo, ShowFacbookConnectSuccessModal, RestartCommand, SyncRemoteCommand);

// Work that takes several frames. Its owner calls Execute once a frame until it is finished.
//
// A command overrides CommandExecutionStart and sets its status there or later, mostly with
// FinishWith(SomeCoroutine()); or it overrides Execute, decides at each step, and calls the base's where it wants the
// start, the limit and the end told. Only a further Execute after the end, or running out of time, raises
// CommandDoneEvent.
class CommandBase : public base::Service {
public:
    base::Event<CommandCode> CommandStartedEvent;
    base::Event<CommandStatus, CommandCode> CommandDoneEvent;  // each handler hears it once

    CommandStatus CurrentStatus() const { return _status; }
    const std::string& StatusMessage() const { return _statusMessage; }  // why it failed
    bool IsFinished() const { return _status == CommandStatus::Success || _status == CommandStatus::Failure; }
    float MaxExecutionTime() const { return MaxExecutionTimeInternal; }

    virtual float Progress() const { return IsFinished() ? 1 : 0; }
    virtual int LeafCommandsCount() const { return 1; }
    virtual std::string GetTrackingName() const;
    virtual void Execute(IContext& context);
    virtual void Reset();  // back to Pending, without handlers and with the usual limit

protected:
    virtual void CommandExecutionStart(IContext&) {}
    virtual void OnCommandExpired() {}
    void SetStatus(CommandStatus status, std::string message = {});
    // Succeeds or fails as this does, unless time runs out first.
    void FinishWith(const base::Async<>& work);

    static constexpr float DefaultExecutionTime = 20;
    float MaxExecutionTimeInternal = DefaultExecutionTime;  // seconds of game time
    bool IsTimeConstraint = true;
    CommandCode Code = CommandCode::None;

private:
    void AdvanceExecutionTime();
    void RaiseDone();

    CommandStatus _status = CommandStatus::Pending;
    std::string _statusMessage;
    float _executionTime = 0;
    int _run = 0;  // counts the resets
};

}  // namespace Zelk
