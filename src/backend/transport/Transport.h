#pragma once

#include "backend/transport/ITransport.h"
#include "core/analytics/metrics/NetworkMetricsManager.h"
#include "core/context/IContext.h"
#include "core/device/GameFacts.h"
#include "core/device/Preferences.h"

namespace Zelk {

// All that the transports have in common: being offline, latency, time-outs and faults. Requests that are under way
// are cancelled when it goes.
class Transport : public base::Service, public ITransport, public IContextInitializable {
public:
    // Where `--server` says that the server is: "http://127.0.0.1:8420". Empty: where the preference "Server/URL" says,
    // else the build's environment, else in this process.
    static inline std::string ServerAddress;
    static std::shared_ptr<Transport> OfGame(const GameFacts& facts, Preferences& preferences);

    void InitializeByContext(IContext& context) override { _metrics = context.Find<NetworkMetricsManager>(); }
    base::Async<HttpReply> Send(HttpRequest request, double timeout = usualTimeout) override;

protected:
    // There and back, for as long as it takes.
    virtual base::Async<HttpReply> Exchange(HttpRequest request) = 0;

private:
    // These belong to the Object rather than to the Service, so that no request keeps the game's transport alive.
    static base::Async<HttpReply> WithinTime(base::Object& owner, Transport* transport, HttpRequest request,
                                             double timeout);
    static base::Async<HttpReply> Travel(base::Object& owner, Transport* transport, HttpRequest request);

    base::Ref<NetworkMetricsManager> _metrics;
};

}  // namespace Zelk
