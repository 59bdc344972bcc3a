/*
 * Queues a fetch of the inbox messages each time a timer, fed by frame updates, reaches waitTime.
 * The timer starts to run only when the queued InitialSequence command calls Begin, which hooks
 * OnUpdate to the frame. A long enough absence or a reset event does not fetch by itself but moves
 * the timer close to its end.
 */
#include "app/commands/AsyncCommandGenerator.h"

#include "app/commands/GetAllMessagesCommand.h"
#include "base/Frame.h"
#include "core/commands/CustomActionCommand.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/app/Application.h"

namespace Zelk {

SERVICE(AsyncCommandGenerator);

static void InitGenerator(IContext& context) { context.Resolve<AsyncCommandGenerator>()->Init(context); }
GAME_HOOK(PlayerReady, Features, InitGenerator);

namespace {

constexpr float waitTime = 120;
constexpr std::chrono::seconds backgroundDurationToResetTime{5};

}  // namespace

void AsyncCommandGenerator::Init(IContext& context) {
    _inbox = context.Find<IInbox>();
    if (!_inbox) return;
    _asyncCommandManager = context.Resolve<IAsyncCommandManager>();
    // Behind whatever waits already, such as the link that has started the game.
    auto begin = [self = base::Ref(this)] { return self->Begin(); };
    // The true lets the command in even while the manager is paused; if it were dropped, OnUpdate
    // would not be hooked up.
    _asyncCommandManager->PushCmd(std::make_shared<CustomActionCommand>("InitialSequence", begin), true);
    context.Resolve<MessageDispatcher>()->AddListener(this, &AsyncCommandGenerator::OnResetEventReceived);
    engine::Application::Focused.Add(this, &AsyncCommandGenerator::OnFocus);
}

base::Async<> AsyncCommandGenerator::Begin() {
    base::Frame::Update.Add(this, &AsyncCommandGenerator::OnUpdate);
    co_return;
}

void AsyncCommandGenerator::OnUpdate() {
    if (!Connectivity::Reachable) return;
    _timer += base::Clock::RealDelta();
    // Once due, the timer is not reset while the inbox refuses updates, so the fetch is queued on
    // the first connected frame that allows it.
    if (_timer < waitTime || !_inbox || !_inbox->IsAllowedUpdateInboxFromServer()) return;
    _timer = 0;
    _asyncCommandManager->PushCmd(std::make_shared<GetAllMessagesCommand>());
}

void AsyncCommandGenerator::OnFocus(bool focused) {
    if (!focused) {
        _focusTime = base::Clock::Now();
    } else if (base::Clock::Now() - _focusTime > backgroundDurationToResetTime) {
        OnResetEventReceived({});
    }
}

// With waitTime at 120 the timer becomes 119.5, so a fetch is due after half a second of connected
// time.
void AsyncCommandGenerator::OnResetEventReceived(const GetAllMessagesTimerResetEvent&) { _timer = waitTime - 0.5f; }

}  // namespace Zelk
