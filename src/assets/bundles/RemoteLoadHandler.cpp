/*
 * Downloads one bundle from the server and installs it, trying again after failures. Run repeats
 * Attempt until the engine has the bundle or the retries are used up. Attempt waits for the
 * network and for a place in the PriorityLoader, sends the request and installs the reply.
 * Progress climbs the same way back, from the transfer through Attempt to the handle that callers
 * watch.
 */
#include "assets/bundles/RemoteLoadHandler.h"

#include "backend/transport/ITransport.h"
#include "base/Clock.h"
#include "core/analytics/metrics/NetworkMetricsManager.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "core/states/Finally.h"
#include "engine/assets/Bundles.h"
#include "protocol/backend/Files.h"

namespace Zelk {

namespace {

constexpr const char* platformFolder = "Linux";
// A transfer that is half done shows as 0.49.
constexpr float shareOfTransfer = 0.98f;  // the rest is checking and unpacking

// Being offline is no fault of the game or of its server.
struct NoAnswer : base::Unavailable {
    using Unavailable::Unavailable;
};

}  // namespace

RemoteLoadHandler::RemoteLoadHandler(IContext& game, PriorityLoader& loader, std::string name, LoadPriority priority,
                                     int retries)
    : _transport(game.Resolve<ITransport>()),
      _metrics(game.Resolve<NetworkMetricsManager>()),
      _loader(loader),
      _name(std::move(name)),
      _priority(priority) {
    // Started in the body, when the members that Run reads are set.
    _handle = Run(retries);
}

std::string RemoteLoadHandler::GetRemoteUrl(const engine::BundleInfo& bundle) {
    return fmt::format("{}v{}/{}/{}", ServerPaths::Bundles, bundle.version, platformFolder, bundle.FileName());
}

// The tables may name another version at any moment, so each attempt asks anew which one is wanted.
base::Async<> RemoteLoadHandler::Run(int retries) {
    while (!engine::Bundles::IsPresent(_name)) {
        const engine::BundleInfo bundle = *engine::Bundles::Find(_name);
        const auto attempt = Attempt(bundle);
        while (!attempt.IsDone()) {
            co_await base::Progress(attempt.GetProgress());
            co_await base::NextFrame();
        }
        std::string failure =
            fmt::format("[RemoteLoadHandler] Error downloading {} from: {}, ", _name, GetRemoteUrl(bundle));
        try {
            // Get throws the failure of the attempt. After a success the loop tests IsPresent
            // again, so an attempt that ended without installing leads to another one and costs no
            // retry.
            attempt.Get();
            continue;
        } catch (const NoAnswer& reason) {
            BDebug::LogWarning(LogCat::AssetBundle, "{}", failure += reason.what());
        } catch (const std::exception& reason) {
            BDebug::LogError(LogCat::AssetBundle, "{}", failure += reason.what());
        }
        // With 2 retries the first two failures are let pass and the third is thrown, which makes
        // three attempts.
        if (retries-- <= 0) throw base::Unavailable(failure);
    }
}

base::Async<> RemoteLoadHandler::Attempt(engine::BundleInfo bundle) {
    // Held until this coroutine ends, so the place stays taken during installation and is given
    // back on failure too.
    base::Hold place;
    while (!place) {
        // Asked again in each round, because the network can go away while the download waits for
        // a place.
        co_await WaitForConnectivity();
        place = _loader.TryTakePlace(_priority);
        if (!place) co_await base::NextFrame();
    }
    const base::Moment start = _metrics->Now();
    const HttpRequest request{.method = "GET", .path = GetRemoteUrl(bundle)};
    auto transfer = _transport->Send(request, RequestTimeout);
    // Stops the request however this coroutine ends, also when it is dropped in the middle of a
    // transfer.
    const Finally giveUp([&] { transfer.Stop(); });
    while (!transfer.IsDone()) {
        co_await base::Progress(transfer.GetProgress() * shareOfTransfer);
        co_await base::NextFrame();
    }
    HttpReply reply = transfer.Take();
    // Reported ahead of the checks, so that failed requests are measured as well.
    _metrics->ReportAssetBundleDownloadRequest(request.path, start, reply.status, reply.body.size());
    // Status 0 stands for no answer at all and is logged by Run as a warning, while a bad status
    // is logged as an error.
    if (reply.status == 0) throw NoAnswer(reply.timedOut ? "the request timed out" : "no connection");
    if (!reply.Succeeded()) throw base::Unavailable(fmt::format("status {}", reply.status));

    const auto wanted = engine::Bundles::Find(_name);
    // The tables may have changed during the transfer. Bytes of a version no longer wanted are
    // dropped without a failure, and Run goes on with the description that now holds.
    if (!wanted || wanted->hash != bundle.hash) co_return;
    const auto installing = engine::Bundles::Install(_name, std::move(reply.body));
    co_await installing;
}

base::Async<> RemoteLoadHandler::WaitForConnectivity() {
    // The limit is set once per call, so each round in Attempt has the full 60 seconds.
    const double end = base::Clock::RealTime() + RequestTimeout;
    while (!Connectivity::Reachable) {
        if (base::Clock::RealTime() >= end)
            throw NoAnswer(fmt::format("Network wasn't reachable for {}s", RequestTimeout));
        co_await base::NextFrame();
    }
}

}  // namespace Zelk
