#pragma once

#include "base/Async.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct WebRequest {
    std::string address;         // http:// or https://
    std::string method = "GET";  // or HEAD, PUT, POST
    std::string body;
    std::vector<std::string> headers;  // "Content-Type: application/json"
    double timeout = 0;                // seconds for all of it; 0: as long as it takes
    // Takes the answer piece by piece. Without one it stands in the reply.
    std::function<void(std::string_view bytes)> sink;
    size_t longest = 256 << 20;  // bytes; a longer answer is refused
    // Hears how long the answer is before the sink gets its first piece, if the server tells.
    std::function<void(size_t bytes)> onLength;

    // A POST of these fields, as a browser sends a form.
    static WebRequest Form(std::string address, const std::vector<std::pair<std::string, std::string>>& fields);
};

struct WebReply {
    enum class Result { Success, ConnectionError, ProtocolError };
    Result result = Result::Success;
    int status = 0;     // 200, 404 …; 0 without a connection
    std::string error;  // in words; empty for a success
    std::string body;
    std::string contentType;  // as the server calls it

    bool Succeeded() const { return result == Result::Success; }
};

// Asks the world outside:
//
//     auto asking = Web::Send({.address = "https://…"});
//     auto reply = co_await asking;
//
// The reply also tells of failures; nothing is thrown for them. Its progress is that of the answer. Stop() ends a
// request at once. Main thread only, and there is no waiting for anything but frames.
class Web {
public:
    static base::Async<WebReply> Send(WebRequest request);
    // Why nobody can be asked there, in words: it names no host, another protocol or an impossible port. Empty if one
    // can.
    static std::string FaultIn(const std::string& address);
};

}  // namespace engine
