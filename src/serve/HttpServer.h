#pragma once

#include "protocol/http/Http.h"

#include <functional>
#include <memory>
#include <optional>

namespace Zelk::server {

// Serves the programs of this machine, but no page that a browser shows; nothing is encrypted, so no other machine may
// reach it. One thread does it for all connections, so whoever is slow keeps nobody waiting. Together they may hold
// only so much memory: beyond that, the sender who holds the most loses the request that takes longest.
class HttpServer {
public:
    struct Handler {
        // Asked when only the head of a request has come, with the length of what will follow. An answer ends it there.
        std::function<std::optional<HttpReply>(const HttpRequest& head, size_t length)> refuse;
        std::function<HttpReply(const HttpRequest& request)> answer;
    };

    // Port 0 takes a free one. Throws Unavailable if the port is taken.
    HttpServer(int port, Handler handler);
    ~HttpServer();

    int Port() const;

private:
    class Connections;
    std::unique_ptr<Connections> _connections;
};

}  // namespace Zelk::server
