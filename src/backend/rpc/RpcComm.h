#pragma once

#include "backend/transport/ITransport.h"
#include "base/Event.h"
#include "core/context/IContext.h"
#include "core/device/MultiDevice.h"
#include "protocol/rpc/CommandBase.h"

namespace Zelk {

// Takes the bytes of a batch to the game server, and knows what each request says about its sender.
class RpcComm : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // The reply's bytes; nothing where there was no connection, or the server has refused the request.
    base::Async<std::optional<std::string>> ExecuteRequest(std::string bytes, std::string commandNames);
    // The device as it was at the start, with the user and the time of now.
    RPC::Payload GetPayload() const;
    // Of each request. Somebody with a password is not known by the user id alone.
    base::OrderedMap<std::string, std::string> GetHeaders() const;

    const base::Text& GetSessionId() const { return _sessionId; }
    void SetSessionId(base::Text sessionId) { _sessionId = std::move(sessionId); }

    // Where the preferences have the backend's last session.
    static constexpr const char* BackendSessionKey = "BC/SessionId";

    // For watchdogs. A failed exchange is no reason to raise it: its commands end as NoInternet.
    base::Event<const std::string&> OnConnectionErrorDetails;

private:
    base::Ref<ITransport> _transport;
    base::Ref<MultiDevice> _device;
    base::Ref<Preferences> _preferences;
    RPC::Payload _payload;
    base::Text _sessionId;
};

}  // namespace Zelk
