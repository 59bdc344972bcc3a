/*
 * Serves HTTP on the loopback address for tests, with a thread of its own that accepts a
 * connection, reads one request, passes it to the handler and sends back what it returns. The
 * handler runs on that thread, so whatever it shares with the test needs care. Connections left
 * without an answer are held open until the server is destroyed.
 */
#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <string>
#include <thread>
#include <vector>

namespace engine {

// Answers on this machine, one connection after the other: the handler gets the whole request and gives the whole
// answer, right or wrong. An empty one means silence.
class WebServer {
public:
    explicit WebServer(std::function<std::string(const std::string& request)> handler) : _handler(std::move(handler)) {
        _socket = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(_socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
        listen(_socket, 16);
        socklen_t size = sizeof address;
        // No port was given to bind, so the system has picked a free one, which is read back here.
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        _port = ntohs(address.sin_port);
        // Started last, when the socket is listening and the port is known.
        _thread = std::thread([this] { Serve(); });
    }
    ~WebServer() {
        // Wakes the thread from accept, which then fails and ends the loop. The descriptors are
        // closed only after the join, when the thread no longer uses them or the list.
        shutdown(_socket, SHUT_RDWR);
        _thread.join();
        for (int held : _silent) close(held);
        close(_socket);
    }

    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(_port) + path; }

    static std::string Answer(const std::string& body, const std::string& status = "200 OK") {
        return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
               "\r\n\r\n" + body;
    }

    std::atomic<int> requests = 0;

private:
    void Serve() {
        for (int peer; (peer = accept(_socket, nullptr, nullptr)) >= 0;) {
            std::string request;
            char bytes[4096];
            while (!IsWhole(request)) {
                ssize_t got = read(peer, bytes, sizeof bytes);
                if (got <= 0) break;
                request.append(bytes, size_t(got));
            }
            // Counted before the handler runs, so the handler sees its own request in the number.
            requests++;
            const std::string answer = _handler(request);
            for (size_t sent = 0; sent < answer.size();) {
                // A client that has hung up gives an error here and not a signal that would end
                // the process.
                ssize_t now = send(peer, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
                if (now <= 0) break;
                sent += size_t(now);
            }
            if (answer.empty()) {
                // Closing would tell the client that nothing more comes; held open, it has to
                // wait.
                _silent.push_back(peer);
            } else {
                close(peer);
            }
        }
    }
    static bool IsWhole(const std::string& request) {
        size_t end = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
        if (end == request.npos) return false;
        // The 4 is the blank line after the headers, the 16 the length of "Content-Length: ". The
        // header counts only if it stands before that line; without it the body is taken as empty.
        return request.size() >= end + 4 + (length < end ? std::stoul(request.substr(length + 16)) : 0);
    }

    std::function<std::string(const std::string&)> _handler;
    int _socket, _port;
    std::vector<int> _silent;
    std::thread _thread;
};

}  // namespace engine
