/*
 * Queues commands for the game server, sends them in batches and gives each sender its answer. Add
 * stamps a record and queues it under its command name; Flush, run on late updates, or a direct
 * SendAll moves the queue into Exchange, which encodes it and waits for the reply. Deliver then
 * matches answers to commands by name, and each command ends in Settle, either directly or through
 * Abandon. A batch holds one command per name, so further ones wait in the stash until a flush
 * brings them forward.
 */
#include "backend/rpc/RpcCommandManager.h"

#include "backend/rpc/ServerDemands.h"
#include "base/Frame.h"
#include "base/Record.h"
#include "core/log/BDebug.h"
#include "core/time/TimeText.h"
#include "protocol/rpc/Commands.h"

#include <climits>

namespace Zelk {

namespace {

// At 60 frames a second, 16 frames are about 0.27 seconds.
constexpr uint64_t framesBetweenFlushes = 16;

// Until a reply says otherwise, it has failed.
void Stamp(RPC::CommandBase& record) {
    // Counting in unsigned lets the number wrap without signed overflow. The ids run -2147483648,
    // -2147483647 and so on, and batches draw from the same counter as commands.
    static unsigned nextId = unsigned(INT_MIN);
    record.Id = int(nextId++);
    record.TimeCreated = std::chrono::round<std::chrono::seconds>(base::Clock::ServerNow()).time_since_epoch().count();
    record.ResponseStatus = RPC::Response{.Status = RPC::ResultType::RpcException, .Message = ""};
}

bool HasStatus(const RPC::CommandBase& record) {
    // A status value for which the enum has no name counts as no status.
    return record.ResponseStatus && !base::NameOf(record.ResponseStatus->Status).empty();
}

}  // namespace

void RpcCommandManager::InitializeByContext(IContext& context) {
    _comm = context.Resolve<RpcComm>();
    _config = context.Resolve<IConfig>();
    _messages = context.Resolve<MessageDispatcher>();
    base::Frame::LateUpdate.Add(this, &RpcCommandManager::Flush);
}

base::Async<RpcCommandManager::Record> RpcCommandManager::Add(Record command) {
    const RPC::CommandInfo* known = RPC::FindCommand(*command);
    // Thrown before anything is stamped or queued, so a rejected record leaves no trace.
    if (!known) throw base::BadCall("no command carries a " + base::TypeName(typeid(*command)));
    Stamp(*command);
    const Waiting waiting{std::string(known->name), command};
    // Exchange stores the commands in a map by name, where a second one of the same name would
    // replace the first and leave its sender with the wrong answer.
    if (IsPending(waiting.name)) {
        _stashedCommands.push_back(waiting);
    } else {
        _pendingCommands.push_back(waiting);
    }
    // Listeners hear of a command when it is queued, which for a stashed one can be several
    // flushes before it leaves.
    BeforeCommandSent.Guarded(*command);
    return waiting.promise.Future();
}

bool RpcCommandManager::IsPending(const std::string& name) const {
    return std::ranges::count(_pendingCommands, name, &Waiting::name) > 0;
}

void RpcCommandManager::Flush() {
    // Until the config is loaded, commands pile up, and only a direct SendAll gets them out.
    if (!_config->Loaded() || base::Clock::Frame() < _lastFlush + framesBetweenFlushes) return;
    _lastFlush = base::Clock::Frame();
    SendAll();
    // This follows SendAll because the queue is empty then and the oldest stashed command can move
    // up. Three commands of one name, added together, therefore leave with three successive
    // flushes.
    HandleStashedCommands();
}

void RpcCommandManager::HandleStashedCommands() {
    if (_stashedCommands.empty() || IsPending(_stashedCommands.front().name)) return;
    _pendingCommands.push_back(std::move(_stashedCommands.front()));
    _stashedCommands.pop_front();
}

void RpcCommandManager::SendAll(const base::Text& userId) {
    if (_pendingCommands.empty()) return;
    RPC::Payload payload = _comm->GetPayload();
    if (userId) payload.Uid = userId;
    // The queue is emptied before the exchange begins, so commands added while it waits go into
    // the next batch.
    Exchange(std::exchange(_pendingCommands, {}), std::move(payload));
}

base::Async<> RpcCommandManager::Exchange(Batch batch, RPC::Payload payload) {
    RPC::CommandBatch request, reply;
    std::string names;
    for (const Waiting& command : batch) {
        request.Commands[command.name] = command.record;
        names += (names.empty() ? "" : ", ") + command.name;
    }
    request.Payload = std::move(payload);
    Stamp(request);
    try {
        auto sending = _comm->ExecuteRequest(base::Encode(request), names);
        const auto bytes = co_await sending;
        if (bytes) reply = RPC::ReadBatch(*bytes);
        if (bytes && !HasStatus(reply)) throw base::BadData("it has no status");
    } catch (const base::BadCall& error) {
        BDebug::LogError(LogCat::General, "Failed to Serialize commands with exception {}", error.what());
    } catch (const base::BadData& error) {
        base::LogWarning("The game server's reply cannot be read: {}", error.what());
    }
    // Both catches lead here too, because the promises in the batch must be resolved even when it
    // could not be encoded or its reply could not be read.
    Deliver(batch, reply);
}

void RpcCommandManager::Deliver(Batch& batch, RPC::CommandBatch& reply) {
    if (reply.IsStatus(RPC::ResultType::RpcException)) HandleServerError(reply.ResponseStatus->ErrorCode);
    for (Waiting& command : batch) {
        const Record* found = reply.IsStatus(RPC::ResultType::Success) ? reply.Commands.Find(command.name) : nullptr;
        const RPC::CommandBase* answer = found ? found->get() : nullptr;
        // The type check matters because Send casts the answer to the sender's type without
        // looking; a record of another kind must not get that far.
        if (answer && HasStatus(*answer) && RPC::FindCommand(*answer) == RPC::FindCommand(command.name)) {
            Settle(command, *found);
        } else {
            Abandon(command, reply.IsFailure() ? RPC::ResultType::Failure : RPC::ResultType::NoInternet);
        }
    }
}

// The sender gets its own record back.
void RpcCommandManager::Abandon(Waiting& command, RPC::ResultType status) {
    command.record->ResponseStatus =
        RPC::Response{.Status = status, .Message = "fake message", .ServerTime = ToUnixTimeSeconds(base::Clock::Now())};
    Settle(command, command.record);
}

void RpcCommandManager::Settle(Waiting& command, Record answer) {
    // The status is dereferenced unchecked: Deliver has tested it with HasStatus, and Abandon has
    // just set it.
    RPC::Response& response = *answer->ResponseStatus;
    if (response.Status == RPC::ResultType::RpcException) {
        HandleServerError(response.ErrorCode);
        // Senders are not shown RpcException. The error code is acted on first, then the status
        // becomes NoInternet, before the promise is resolved.
        response.Status = RPC::ResultType::NoInternet;
        BDebug::LogError(LogCat::AsyncCommand,
                         "Command [{0}] exception. ErrorCode : [{1}, Message : '{2}' status:NoInternet].\n ClassName : "
                         "{0}\nId : {3}\nTimeCreated : {4}\n",
                         command.name, base::ToText(response.ErrorCode), response.Message.View(), answer->Id,
                         answer->TimeCreated);
    }
    command.promise.Resolve(answer);
    AfterCommandReceived.Guarded(*answer);
}

void RpcCommandManager::HandleServerError(RPC::ServerError code) {
    // This runs inside Deliver, where an exception that got out would leave the rest of the batch
    // unsettled.
    if (code == RPC::ServerError::ServerErrorForceSync) base::Guard([&] { _messages->TriggerEvent(ForceSyncEvent{}); });
}

}  // namespace Zelk
