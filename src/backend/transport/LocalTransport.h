#pragma once

#include "backend/transport/Transport.h"
#include "server/Server.h"

#include <future>

namespace Zelk {

// Leads to a server in this process. That opens its file and answers on worker threads, in the order of the requests,
// so no frame waits for it. Only in simulated time the next frame does, so that every run is the same.
class LocalTransport : public Transport {
public:
    explicit LocalTransport(server::ServerOptions options);
    // Waits until the server has had all that was sent, such as the last save before the game ends.
    ~LocalTransport() override;

    // For the operator's commands and for tests. It blocks, and throws if the server cannot start.
    server::Server& Server();
    // A line of the operator, such as "gift last regular 500", for the server of the game that is running. Throws
    // BadData if that plays against another process.
    static std::string Operate(const std::string& line);

protected:
    base::Async<HttpReply> Exchange(HttpRequest request) override;

private:
    class Host;
    static base::Async<HttpReply> Receive(base::Object& owner, std::future<HttpReply> answer, bool isDownload);

    static inline base::Ref<LocalTransport> _latest;
    std::shared_ptr<Host> _host;
};

}  // namespace Zelk
