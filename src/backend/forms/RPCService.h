#pragma once

#include "backend/rpc/RpcComm.h"
#include "base/Json.h"
#include "core/messages/MessageDispatcher.h"
#include "protocol/GameSettings.h"

namespace Zelk {

struct RPCResponse {
    // False where no answer has come. The server itself may say NoInternet, and then this is true.
    bool Success = false;
    RPC::ResultType Status = RPC::ResultType::NoInternet;
    std::shared_ptr<const base::Json> Result;  // there with the status Success; a refusal is an object with "error"
};

// RPCFactory makes them.
struct RPCRequest {
    std::string Name;
    std::shared_ptr<const base::Json> Params;  // may be null
    bool Override = false;                     // it replaces one of its name that still waits
};

// The older client of the game server: named requests with JSON parameters, posted as a form with a checksum.
//
//     const RPCResponse likes = co_await _forms->Send(RPCFactory::GetAllLikeInfo(uids));
//
// Each request is answered exactly once, and never with an error. None is sent again.
class RPCService : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    base::Async<RPCResponse> Send(RPCRequest request);
    // The same in two steps, for several that may travel together. Those of one name need a post each.
    base::Async<RPCResponse> AddRequest(RPCRequest request);
    base::Async<> ExecuteRequests();

    void SetSession(std::string sessionId) { _sessionId = std::move(sessionId); }

    // For watchdogs. A failed post is no reason to raise it.
    base::Event<const std::string&> OnConnectionErrorDetails;

private:
    struct Waiting {
        RPCRequest request;
        base::Promise<RPCResponse> promise;
    };
    using Batch = std::vector<Waiting>;

    std::string GenerateWwForm(const Batch& batch) const;
    base::Json GeneratePayload() const;
    std::optional<std::string> VerifiedData(const HttpReply& reply) const;
    void ProcessResponse(const std::optional<std::string>& data, Batch& batch);
    void HandleSessionEndedError();

    base::Ref<ITransport> _transport;
    base::Ref<RpcComm> _comm;
    base::Ref<MessageDispatcher> _messages;
    GameSettings _settings;
    std::vector<Batch> _requestBatches;
    std::string _sessionId;
    bool _hasSessionEnded = false;  // nothing is posted until the player has confirmed
};

}  // namespace Zelk
