/*
 * Holds three measurements of the server: a save through a transport inside this process, the
 * world ranking computed within a server call, and a hundred HTTP clients against a server
 * program. The first and the last keep their databases in one folder, named after the process, and
 * each deletes it when it has finished.
 */
#include "backend/transport/LocalTransport.h"
#include "base/Frame.h"
#include "server/population/Population.h"
#include "support/server/BackendClient.h"
#include "support/server/Requests.h"
#include "support/server/ServerProgram.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <thread>

using namespace Zelk;
using namespace Zelk::server;

static const auto folder = std::filesystem::temp_directory_path() / fmt::format("server-bench-{}", getpid());
static const std::string usualSave(4000, 'a');

// A save to the server in this process. "CPU" is what it costs the main thread, which may be 300 us.
static void CallInProcess(benchmark::State& state) {
    base::SetLogToConsole(false);
    base::Clock::Simulate(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1));
    {
        support::BackendClient client(
            std::make_shared<LocalTransport>(ServerOptions{folder / "local.db", "build/data"}), folder, "anna");
        // Steps frames back to back, without sleeping, until the call is done; Get then takes its
        // result.
        const auto finish = [](auto call) {
            while (!call.IsDone()) base::Frame::Step(1 / 60.0);
            call.Get();
        };
        finish(client->RequestAuthentication("{}", 0));
        for (auto _ : state) finish(client->Send(Backend::SaveGame, 1, usualSave));
    }
    // Comes after the block, so that the client and its transport are gone before the frames and
    // the clock are reset and the folder is deleted.
    base::Frame::Reset();
    base::Clock::Reset();
    std::filesystem::remove_all(folder);
}
BENCHMARK(CallInProcess)->Unit(benchmark::kMicrosecond)->Iterations(2000);

static void WorldLeaderboard(benchmark::State& state) {
    Server server({.dataFolder = "build/data"});
    for (auto _ : state) {
        server.Do(base::Clock::Now(), [](Call& call) { benchmark::DoNotOptimize(Population(call).Best(100)); });
    }
}
BENCHMARK(WorldLeaderboard)->Unit(benchmark::kMicrosecond);

// Milliseconds that each request took.
static std::vector<double> PlayAgainst(const std::string& address, int number) {
    constexpr int requests = 100;
    // One request per 80 ms from each of 100 players makes 100 / 0.08 = 1,250 a second, and 100
    // requests keep a player busy for about 8 seconds.
    constexpr std::chrono::microseconds pause(80'000);
    support::HttpClient client(address);
    const auto signIn = RequestFor("", Backend::Authenticate, CredentialsOf(fmt::format("player{}", number)));
    const std::string session = ResultOf(Backend::Authenticate, client.Post(signIn).body).sessionId;
    std::vector<double> times;
    // Spreads the players evenly over the first pause, so that they do not all send at once:
    // number 25 begins 20 ms after its sign-in.
    auto due = std::chrono::steady_clock::now() + pause * number / 100;
    // The due time moves on by a fixed pause, however long a request took. A player who has fallen
    // behind does not sleep and sends at once, which keeps up the offered load.
    for (int level = 0; level < requests; level++, due += pause) {
        std::this_thread::sleep_until(due);
        const auto request = level % 2 ? RequestFor(session, Backend::SaveGame, level, usualSave)
                                       : RequestFor(session, Backend::UpdatePublicProfile, R"({"new_trophies":3})");
        const double start = base::Clock::Stopwatch();
        if (!client.Post(request).Succeeded()) throw base::Unavailable("a request has failed");
        times.push_back((base::Clock::Stopwatch() - start) * 1000);
    }
    return times;
}

// A hundred players offer 1,250 writes a second. At least 1,000 must be served, 99 % of them within 50 ms.
static void HundredPlayersOverHttp(benchmark::State& state) {
    // Done before any thread starts, because curl's global set-up is not thread-safe in every
    // build.
    curl_global_init(CURL_GLOBAL_DEFAULT);
    std::vector<double> times;
    {
        const support::ServerProgram program(folder / "shared.db");
        for (auto _ : state) {
            std::vector<std::future<std::vector<double>>> players;
            for (int number = 0; number < 100; number++) {
                // The explicit policy gives each player a thread; deferred ones would play one
                // after another when their results are fetched.
                players.push_back(std::async(std::launch::async, PlayAgainst, program.Address(), number));
            }
            // Fetching the result also rethrows what a player has thrown, so a failed request does
            // not pass unnoticed.
            for (auto& player : players) std::ranges::copy(player.get(), std::back_inserter(times));
        }
    }
    std::ranges::sort(times);
    state.counters["requests"] = benchmark::Counter(double(times.size()), benchmark::Counter::kIsRate);
    // Needs the sorted order. Of 10,000 times it takes index 9,900, which leaves 99 places above
    // it.
    state.counters["p99_ms"] = times[times.size() * 99 / 100];
    std::filesystem::remove_all(folder);
}
BENCHMARK(HundredPlayersOverHttp)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);
