/*
 * Answers requests from a server in the same process. Exchange queues a request on the calling
 * thread and has a worker empty the queue, while Receive looks once a frame whether the answer has
 * come. Two locks keep this apart: a short one for the queue, so that sending does not wait for
 * the server, and a long one for the server itself.
 */
#include "backend/transport/LocalTransport.h"

#include "protocol/backend/Files.h"

#include <algorithm>
#include <deque>
#include <iterator>
#include <sstream>

namespace Zelk {

namespace {

// A bundle that came at once would never let anybody see a loading view.
constexpr double shortestDownload = 1, longestDownload = 2.5, bytesPerSecond = 4e6;

}  // namespace

// The server and the requests that wait for it, shared with the worker threads.
class LocalTransport::Host {
public:
    explicit Host(server::ServerOptions options) : _options(std::move(options)) {}

    std::future<HttpReply> Queue(HttpRequest request, base::Moment now) {
        const std::lock_guard lock(_queueMutex);
        // The future is taken under the lock, since a worker could otherwise remove the job first
        // and leave the reference dangling.
        return _queue.emplace_back(Job{std::move(request), now}).answer.get_future();
    }

    void AnswerAll() {
        // Held until the queue is empty, so that two workers cannot take jobs in order and answer
        // them out of order. A worker that comes late finds nothing to do.
        const std::lock_guard lock(_serverMutex);
        while (auto job = TakeOldest()) job->answer.set_value(Answer(*job));
    }

    server::Server& OpenServer() {
        const std::lock_guard lock(_serverMutex);
        // If the server throws while it is made, this stays empty and the next call tries again.
        if (!_server) _server.emplace(_options);
        return *_server;
    }

    void Close() {
        const std::lock_guard lock(_serverMutex);
        // What is still queued is answered before the server goes. A worker that comes later finds
        // an empty queue, and so does not open the server again.
        AnswerAll();
        _server.reset();
    }

private:
    struct Job {
        HttpRequest request;
        base::Moment now;
        std::promise<HttpReply> answer;
    };

    std::optional<Job> TakeOldest() {
        const std::lock_guard lock(_queueMutex);
        if (_queue.empty()) return std::nullopt;
        Job job = std::move(_queue.front());
        _queue.pop_front();
        return job;
    }

    // A server that cannot start is one that does not answer; the game can be played without.
    HttpReply Answer(const Job& job) {
        try {
            return OpenServer().Handle(job.request, job.now);
        } catch (const std::exception& error) {
            if (!std::exchange(_hasComplained, true)) base::LogError("The server cannot start: {}", error.what());
            return {};
        }
    }

    const server::ServerOptions _options;
    std::mutex _queueMutex;
    std::deque<Job> _queue;
    // Recursive because Close calls AnswerAll, which reaches OpenServer through Answer, and all
    // three lock it.
    std::recursive_mutex _serverMutex;
    std::optional<server::Server> _server;
    bool _hasComplained = false;
};

LocalTransport::LocalTransport(server::ServerOptions options) : _host(std::make_shared<Host>(std::move(options))) {
    _latest = this;
}

LocalTransport::~LocalTransport() { _host->Close(); }

server::Server& LocalTransport::Server() {
    // The caller thus finds a server that has already handled all requests sent before.
    _host->AnswerAll();
    return _host->OpenServer();
}

std::string LocalTransport::Operate(const std::string& line) {
    if (!_latest) throw base::BadData("no server runs in this process; give the command to tools/server");
    std::istringstream words(line);
    return _latest->Server().Operate({std::istream_iterator<std::string>(words), {}}, base::Clock::Now());
}

base::Async<HttpReply> LocalTransport::Exchange(HttpRequest request) {
    const bool isDownload = request.method == "GET" && request.path.starts_with(ServerPaths::Bundles);
    auto answer = _host->Queue(std::move(request), base::Clock::Now());
    // The worker shares the host rather than pointing to the transport, which may be gone by the
    // time it runs.
    base::RunOnWorker([host = _host] { host->AnswerAll(); });
    return Receive(*this, std::move(answer), isDownload);
}

base::Async<HttpReply> LocalTransport::Receive(base::Object&, std::future<HttpReply> answer, bool isDownload) {
    const double start = base::Clock::RealTime();
    do {
        co_await base::NextFrame();
    } while (!base::Clock::IsSimulated() && answer.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
    HttpReply reply = answer.get();
    if (!isDownload || !reply.Succeeded()) co_return reply;

    // 6 MB take 1.5 seconds; 1 MB would take 0.25 and is raised to 1, and 20 MB would take 5 and
    // are lowered to 2.5. The time that the server needed counts towards this.
    const double seconds = std::clamp(double(reply.body.size()) / bytesPerSecond, shortestDownload, longestDownload);
    while (base::Clock::RealTime() < start + seconds) {
        co_await base::Progress(float((base::Clock::RealTime() - start) / seconds));
        co_await base::NextFrame();
    }
    co_return reply;
}

}  // namespace Zelk
