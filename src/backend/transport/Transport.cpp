/*
 * Chooses the transport for the game and carries each request through time-out, metrics and
 * simulated faults. Send hands it to WithinTime, which watches the clock while Travel plays the
 * network and calls the Exchange of the derived class. Travel may wait practically without end, as
 * WithinTime stops it when the time is out. Both run as coroutines of the transport and end with
 * it.
 */
#include "backend/transport/Transport.h"

#include "backend/transport/HttpTransport.h"
#include "backend/transport/LocalTransport.h"
#include "base/Clock.h"
#include "core/device/Guid.h"
#include "core/device/Setting.h"
#include "core/states/Finally.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "protocol/backend/Endpoint.h"

namespace Zelk {

namespace {

constexpr float longestDelay = 3;
// Some 30 years in seconds: a lost request just waits here until its time-out ends it.
constexpr double forEver = 1e9;

bool IsLeftUnanswered(const HttpRequest& request) {
    const std::string& part = Network::Unanswered;
    // Empty text is found in every string, so without the first test all requests would go
    // unanswered.
    return !part.empty() && (request.path.find(part) != request.path.npos || request.body.find(part) != part.npos);
}

// A share of 0 draws no number, so faults that are switched off do not shift the draws of the
// others.
bool Meets(float share) { return share > 0 && Network::Dice.Chance(share); }

}  // namespace

void Network::Reset() {
    IsOnline = true;
    AsksToSignIn = false;
    Unanswered.clear();
    Latency = 0;
    Faulty = {};
    // The same seed again, so that the same requests in the same order meet the same faults after
    // each reset.
    Dice = base::Random(1);
}

std::shared_ptr<Transport> Transport::OfGame(const GameFacts& facts, Preferences& preferences) {
    const engine::Asset<GameSettings> settings("Game");
    const std::string* usual = settings->serverAddresses.Find(base::ToText(facts.environment));
    const std::string address =
        ServerAddress.empty() ? ServerSettings::RPCUrl(preferences, usual ? *usual : "").Value() : ServerAddress;
    // An address that no server can have throws BadData here; it does not fall back to the local
    // server.
    if (!address.empty()) return std::make_shared<HttpTransport>(address);
    const auto file = server::ServerOptions::FileIn(facts.writableFolder, facts.environment);
    return std::make_shared<LocalTransport>(server::ServerOptions{file, engine::Folders::Data(), facts.environment});
}

base::Async<HttpReply> Transport::Send(HttpRequest request, double timeout) {
    const bool mayChangeSomething = request.method != "GET" && request.method != "HEAD";
    // The id is set before Travel may repeat the request, so both copies carry the same one. An id
    // that the caller has set is kept.
    if (mayChangeSomething && !request.headers.contains(RequestIdHeader)) request.headers[RequestIdHeader] = NewGuid();
    return WithinTime(*this, this, std::move(request), timeout);
}

base::Async<HttpReply> Transport::WithinTime(base::Object& owner, Transport* transport, HttpRequest request,
                                             double timeout) {
    const auto metrics = transport->_metrics;
    // A span leaves out the query, which may name the player.
    NetworkMetricsManager::Request measured{.url = request.path.substr(0, request.path.find('?')) + request.subject,
                                            .method = request.method,
                                            .start = metrics ? metrics->Now() : base::Moment(),
                                            .requestSize = request.body.size()};
    auto journey = Travel(owner, transport, std::move(request));
    const Finally giveUp([&] { journey.Stop(); });
    double end = base::Clock::RealTime() + timeout;
    float arrived = 0;
    // The body runs at least once, so even a request that fails at once takes a frame. With a
    // time-out of 10, progress at second 8 moves the end to second 18.
    do {
        // What still arrives is not given up, however slow the line is.
        if (journey.GetProgress() > arrived) end = base::Clock::RealTime() + timeout;
        arrived = journey.GetProgress();
        co_await base::Progress(arrived);
        co_await base::NextFrame();
    } while (!journey.IsDone() && base::Clock::RealTime() < end);
    // A reply that came in the very frame in which the time ran out still counts.
    HttpReply reply = journey.IsDone() ? journey.Take() : HttpReply{.timedOut = true};
    measured.statusCode = reply.status;
    measured.responseSize = reply.body.size();
    // A script is reported by its client, which knows its name and whether it has failed.
    if (metrics && !measured.url.ends_with(BrainCloudConstants::RunScript)) metrics->ReportHttpRequest(measured);
    co_return reply;
}

base::Async<HttpReply> Transport::Travel(base::Object&, Transport* transport, HttpRequest request) {
    if (!Network::IsOnline) co_return HttpReply();
    // This wait brings no progress and so uses up the time-out: a latency of 12 seconds exceeds
    // the usual 10.
    const double wait =
        Network::Latency + (Meets(Network::Faulty.delays) ? Network::Dice.Range(0.0f, longestDelay) : 0);
    if (wait > 0) co_await base::RealSeconds(wait);
    // Lost before Exchange, so the server knows nothing of it. A dropped reply waits after
    // Exchange instead, when the server has already done the work.
    if (Meets(Network::Faulty.dropsRequest)) co_await base::RealSeconds(forEver);
    if (!Network::IsOnline) co_return HttpReply();
    if (Network::AsksToSignIn) co_return HttpReply{200, "<html>Welcome to our hotel! Please sign in.</html>"};

    // The reply to this copy is let go, which does not stop its exchange.
    if (Meets(Network::Faulty.repeats)) transport->Exchange(request);
    // Asked before the request is moved away in the next line.
    const bool isLost = IsLeftUnanswered(request);
    auto exchange = transport->Exchange(std::move(request));
    const Finally giveUp([&] { exchange.Stop(); });
    while (!exchange.IsDone()) {
        co_await base::Progress(exchange.GetProgress());
        co_await base::NextFrame();
        // Leaving here also stops the exchange, through giveUp.
        if (!Network::IsOnline) co_return HttpReply();
    }
    HttpReply reply = exchange.Take();
    if (isLost) co_return HttpReply();
    if (Meets(Network::Faulty.dropsReply)) co_await base::RealSeconds(forEver);
    // The status stays as it was, so a cut reply can still look like a success.
    if (Meets(Network::Faulty.cuts)) reply.body.resize(size_t(Network::Dice.Range(0, int(reply.body.size()))));
    co_return reply;
}

}  // namespace Zelk
