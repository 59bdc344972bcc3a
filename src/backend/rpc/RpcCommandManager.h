#pragma once

#include "backend/rpc/RpcComm.h"
#include "config/IConfig.h"
#include "core/messages/MessageDispatcher.h"

#include <deque>

namespace Zelk {

// The queue of commands for the game server. All that were sent within a quarter of a second travel as one batch.
//
//     RPC::GetLotteryParticipation question;
//     question.EventId = uid;
//     const auto answer = co_await _commands->Send(question);
//     if (answer.IsStatus(RPC::ResultType::Success) && !answer.HasParticipated) …
//
// Each command ends exactly once, and never with an error: as Success, Failure or NoInternet. None is sent again.
class RpcCommandManager : public base::Service, public IContextInitializable {
public:
    using Record = std::shared_ptr<RPC::CommandBase>;

    void InitializeByContext(IContext& context) override;

    template <std::derived_from<RPC::CommandBase> T>
    base::Async<T> Send(T command) {
        auto sending = Add(std::make_shared<T>(std::move(command)));
        const Record answer = co_await sending;
        co_return static_cast<T&>(*answer);
    }
    // The same for a record of any kind. Throws BadCall for one that no command carries.
    base::Async<Record> Add(Record command);

    // At once, for those who cannot wait. A test script may speak for another user.
    void SendAll(const base::Text& userId = {});

    base::Event<const RPC::CommandBase&> BeforeCommandSent, AfterCommandReceived;

private:
    struct Waiting {
        std::string name;
        Record record;
        base::Promise<Record> promise;
    };
    using Batch = std::vector<Waiting>;

    void Flush();
    void HandleStashedCommands();
    bool IsPending(const std::string& name) const;
    base::Async<> Exchange(Batch batch, RPC::Payload payload);
    void Deliver(Batch& batch, RPC::CommandBatch& reply);
    void Settle(Waiting& command, Record answer);
    void Abandon(Waiting& command, RPC::ResultType status);
    void HandleServerError(RPC::ServerError code);

    base::Ref<RpcComm> _comm;
    base::Ref<IConfig> _config;
    base::Ref<MessageDispatcher> _messages;
    Batch _pendingCommands;                // one of each name
    std::deque<Waiting> _stashedCommands;  // their names were taken
    uint64_t _lastFlush = 0;
};

}  // namespace Zelk
