#pragma once

#include "protocol/http/Http.h"

#include <functional>
#include <memory>
#include <optional>

namespace Zelk::server {

// Serves the programs of this machine, but no page that a browser shows; nothing is encrypted, so no other machine may
// reach it. One thread does it for all connections, so whoever is slow keeps nobody waiting. Together they may hold
// only so much memory: beyond that, the player who holds the most loses the request that takes longest. All who have no
// session count as one.
class HttpServer {
public:
    struct Handler {
        // Whose session the head of a request names; empty if that is nobody's.
        std::function<std::string(const HttpRequest& head)> sender;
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
