#include "backend/transport/HttpTransport.h"

#include "base/Clock.h"
#include "core/states/Finally.h"
#include "engine/web/Web.h"
#include "protocol/backend/Files.h"

#include <thread>

namespace Zelk {

namespace {

// Simulated frames follow each other without a pause, and would use up a time-out before any server could answer.
constexpr std::chrono::milliseconds simulatedFrame(10);

// Servers of earlier builds answer the probe with 200, and so does the page of a network that wants one to sign in
// first. Only they call the nothing that follows as they call all their replies.
int StatusOf(const engine::WebReply& reply, bool isProbe) {
    const bool isFromEarlierServer = isProbe && reply.status == 200 && reply.contentType == "application/octet-stream";
    return isFromEarlierServer ? ServerPaths::ProbeStatus : reply.status;
}

base::Async<HttpReply> ReplyOf(base::Object&, base::Async<engine::WebReply> sent, bool isProbe) {
    const Finally giveUp([&] { sent.Stop(); });
    while (!sent.IsDone()) {
        if (base::Clock::IsSimulated()) std::this_thread::sleep_for(simulatedFrame);
        co_await base::Progress(sent.GetProgress());
        co_await base::NextFrame();
    }
    engine::WebReply reply = sent.Take();
    if (reply.result == engine::WebReply::Result::ConnectionError) co_return HttpReply();
    HttpReply answered{StatusOf(reply, isProbe), std::move(reply.body)};
    co_return answered;
}

}  // namespace

HttpTransport::HttpTransport(std::string address) : _address(std::move(address)) {
    if (_address.find("://") == std::string::npos) _address.insert(0, "http://");
    if (_address.ends_with('/')) _address.pop_back();
    const std::string fault = engine::Web::FaultIn(_address);
    if (!fault.empty()) throw base::BadData(fmt::format("no server can be at {}: {}", _address, fault));
}

base::Async<HttpReply> HttpTransport::Exchange(HttpRequest request) {
    engine::WebRequest web{
        .address = _address + request.path, .method = request.method, .body = std::move(request.body)};
    if (!request.headers.contains("content-type")) web.headers.push_back("content-type: application/octet-stream");
    for (const auto& [name, value] : request.headers) web.headers.push_back(name + ": " + value);
    return ReplyOf(*this, engine::Web::Send(std::move(web)), request.path == ServerPaths::Probe);
}

}  // namespace Zelk
