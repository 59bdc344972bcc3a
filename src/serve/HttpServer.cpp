/*
 * Runs an HTTP server on the loopback address with libmicrohttpd and passes requests to the three
 * functions of the Handler. For each socket the library calls back in order: OpenOrClose makes a
 * Connection, Begin starts a request, Receive takes head and body and queues the reply, End clears
 * up, and OpenOrClose removes the Connection at last. When a connection opens or a piece of a body
 * arrives, MakeRoom adds up what is held and ends some if it is too much. The callbacks share the
 * list of connections without a lock, since one thread runs them.
 */
#include "serve/HttpServer.h"

#include "base/Error.h"
#include "protocol/backend/Files.h"

#include <arpa/inet.h>
#include <fmt/core.h>
#include <microhttpd.h>
#include <sys/socket.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <list>

namespace Zelk::server {

namespace {

constexpr size_t mostMemory = 256 << 20;
constexpr size_t costOfConnection = 512 << 10;  // so there are 512 of them at most
constexpr std::chrono::seconds longestRequest(60);
constexpr unsigned longestSilence = 15;  // seconds

// What is held for one open socket. It outlives a single request, since a client may send several
// over the same connection; Begin and End reset what belongs to one.
struct Connection {
    using Clock = std::chrono::steady_clock;

    int socket = -1;
    Clock::time_point since = Clock::now();  // it was opened, or its request began or ended
    HttpRequest request;
    std::optional<std::string> sender;  // of the request, once somebody has wanted to know
    bool isAsking = false, isHeadRead = false, isGivenUp = false;
    std::string reply;  // must live until it is sent

    // The flat share makes idle connections count too. One that was given up counts as 0 at once,
    // though the library closes it a little later; otherwise MakeRoom would go on counting it.
    size_t Cost() const { return isGivenUp ? 0 : costOfConnection + request.body.size() + reply.size(); }

    // The library notices, and ends it.
    void GiveUp() {
        isGivenUp = true;
        shutdown(socket, SHUT_RDWR);
    }
};

// A web page can write to this machine too: in a form, or under a name of its own that leads here. A browser tells of
// both; no game sends an origin.
bool IsFromWebPage(const HttpRequest& head) {
    const std::string host = head.Header("host"), name = host.substr(0, host.rfind(':'));
    return head.headers.contains("origin") || (name != "127.0.0.1" && name != "localhost");
}

}  // namespace

// All but its start and end happens on the library's thread.
class HttpServer::Connections {
public:
    Connections(int port, Handler handler) : _handler(std::move(handler)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(uint16_t(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        // A few more than may stay, or no new one could push out another.
        constexpr unsigned mostConnections = mostMemory / costOfConnection + 64;
        _daemon = MHD_start_daemon(MHD_USE_EPOLL_INTERNAL_THREAD, 0, nullptr, nullptr, Receive, this,  //
                                   MHD_OPTION_SOCK_ADDR, &address,                                     //
                                   MHD_OPTION_CONNECTION_LIMIT, mostConnections,                       //
                                   MHD_OPTION_CONNECTION_TIMEOUT, longestSilence,                      //
                                   MHD_OPTION_NOTIFY_CONNECTION, OpenOrClose, this,                    //
                                   MHD_OPTION_URI_LOG_CALLBACK, Begin, this,                           //
                                   MHD_OPTION_NOTIFY_COMPLETED, End, this, MHD_OPTION_END);
        if (!_daemon) {
            throw base::Unavailable(fmt::format("port {} is {}", port, errno == EACCES ? "forbidden to you" : "taken"));
        }
    }
    // Ends the library's thread while the list and the handler that its callbacks use still exist.
    ~Connections() { MHD_stop_daemon(_daemon); }

    int Port() const { return MHD_get_daemon_info(_daemon, MHD_DAEMON_INFO_BIND_PORT)->port; }

private:
    static Connection& Of(MHD_Connection* connection) {
        return *static_cast<Connection*>(
            MHD_get_connection_info(connection, MHD_CONNECTION_INFO_SOCKET_CONTEXT)->socket_context);
    }

    static void OpenOrClose(void* self, MHD_Connection* connection, void** context,
                            MHD_ConnectionNotificationCode what) {
        auto& all = *static_cast<Connections*>(self);
        if (what == MHD_CONNECTION_NOTIFY_CLOSED) {
            all._open.remove_if([&](const Connection& one) { return &one == *context; });
        } else {
            Connection& one = all._open.emplace_back();
            one.socket = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
            *context = &one;
            all.MakeRoom();
        }
    }

    // The only place that is told the address as it was sent.
    static void* Begin(void*, const char* address, MHD_Connection* connection) {
        Connection& one = Of(connection);
        one.since = Connection::Clock::now();
        one.request = {.path = address};
        one.isAsking = true;
        one.isHeadRead = false;
        return &one;
    }

    static void End(void*, MHD_Connection* connection, void**, MHD_RequestTerminationCode) {
        Connection& one = Of(connection);
        one.since = Connection::Clock::now();
        // The library has finished with the reply by now, so its buffer may go. The headers stay,
        // and with them the means to tell whose idle connection this is.
        one.request.body = one.reply = {};
        one.isAsking = false;
    }

    // Called for the head, then for each piece of the body, then once more.
    static MHD_Result Receive(void* self, MHD_Connection* connection, const char*, const char* method, const char*,
                              const char* bytes, size_t* count, void**) {
        auto& all = *static_cast<Connections*>(self);
        Connection& one = Of(connection);
        HttpRequest& request = one.request;
        if (!std::exchange(one.isHeadRead, true)) {
            request.method = method;
            // A sender may have been noted for the previous request, or before these headers had
            // come; this request may be somebody else's.
            one.sender.reset();
            MHD_get_connection_values(connection, MHD_HEADER_KIND, AddHeader, &request);
            if (IsFromWebPage(request)) return Send(connection, {403, "only the games of this machine may ask"});
            const auto refusal =
                all._handler.refuse(request, std::strtoull(request.Header("content-length").c_str(), nullptr, 10));
            return refusal ? Send(connection, *refusal) : MHD_YES;
        }
        if (*count == 0) return Send(connection, all._handler.answer(request));
        if (request.body.size() + *count > LongestBodyOf(request.method, request.path)) return MHD_NO;
        // A count of 0 tells the library that the whole piece was taken; bytes left in it would be
        // offered again.
        request.body.append(bytes, std::exchange(*count, 0));
        all.MakeRoom();
        return MHD_YES;
    }

    static MHD_Result AddHeader(void* request, MHD_ValueKind, const char* name, const char* value) {
        std::string lower = name;
        for (char& letter : lower) letter = char(tolower(static_cast<unsigned char>(letter)));
        static_cast<HttpRequest*>(request)->headers[lower] = value ? value : "";
        return MHD_YES;
    }

    static MHD_Result Send(MHD_Connection* connection, HttpReply reply) {
        std::string& body = Of(connection).reply = std::move(reply.body);
        // Persistent means that the library reads from this buffer and makes no copy, which is why
        // the body was moved into the Connection first.
        MHD_Response* response = MHD_create_response_from_buffer(body.size(), body.data(), MHD_RESPMEM_PERSISTENT);
        MHD_add_response_header(response, MHD_HTTP_HEADER_CONTENT_TYPE, "application/octet-stream");
        const MHD_Result result = MHD_queue_response(connection, unsigned(reply.status), response);
        MHD_destroy_response(response);
        return result;
    }

    // Gives up requests that have run for over a minute, then ends one connection after another
    // until the sum fits. Without bodies or replies, 512 connections cost exactly 256 MiB and
    // stay; the 513th makes one go.
    void MakeRoom() {
        const auto now = Connection::Clock::now();
        size_t held = 0;
        for (Connection& one : _open) {
            if (one.isAsking && !one.isGivenUp && now - one.since > longestRequest) one.GiveUp();
            held += one.Cost();
        }
        while (held > mostMemory) {
            Connection& one = WhoGivesWay();
            // The cost must be taken off before GiveUp, which turns it into 0. As each round does
            // that to one connection, the loop comes to an end.
            held -= one.Cost();
            one.GiveUp();
        }
    }

    // Adds up the cost by sender and picks the oldest connection of whoever holds the most. Three
    // empty connections of one player cost 1.5 MiB; a single one of another with a body of 2 MiB
    // costs 2.5 MiB, so that one goes.
    Connection& WhoGivesWay() {
        base::OrderedMap<std::string, size_t> heldBy;
        for (Connection& one : _open) {
            if (!one.sender) one.sender = _handler.sender(one.request);
            heldBy[*one.sender] += one.Cost();
        }
        const auto most = std::ranges::max_element(heldBy, {}, [](const auto& sender) { return sender.second; });
        Connection* oldest = nullptr;
        for (Connection& one : _open) {
            if (one.isGivenUp || one.sender != most->first) continue;
            if (!oldest || one.since < oldest->since) oldest = &one;
        }
        // Not null here: MakeRoom asks while the sum is above 0, so the largest share includes a
        // connection not yet given up.
        return *oldest;
    }

    const Handler _handler;
    // A list, because the library keeps the address of each element as its socket context, and
    // adding or removing others must not move it.
    std::list<Connection> _open;
    MHD_Daemon* _daemon = nullptr;
};

HttpServer::HttpServer(int port, Handler handler)
    : _connections(std::make_unique<Connections>(port, std::move(handler))) {}
HttpServer::~HttpServer() = default;

int HttpServer::Port() const { return _connections->Port(); }

}  // namespace Zelk::server
