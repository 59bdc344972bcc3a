/*
 * Measures how long a chat message takes from one client to another through a server program
 * reached over HTTP. Both clients sign in, one creates a team, and the other joins it, turns on
 * its pushes and connects to the team's channel. Only after that does the timed loop post a
 * message and wait for the push.
 */
#include "backend/transport/HttpTransport.h"
#include "base/Frame.h"
#include "protocol/backend/Chat.h"
#include "support/server/BackendClient.h"
#include "support/server/ServerProgram.h"

#include <benchmark/benchmark.h>

#include <thread>

namespace {

// Tests before it sleeps, so a condition that already holds costs no frame. Otherwise it looks
// once per 16 ms frame, which is also how finely a wait is measured, and it throws after 600
// frames, about 9.6 seconds.
void StepUntil(const std::function<bool()>& test) {
    constexpr std::chrono::milliseconds frame(16);
    for (int frames = 0; !test(); frames++) {
        if (frames == 600) throw base::Unavailable("nothing has come");
        std::this_thread::sleep_for(frame);
        base::Frame::Step(std::chrono::duration<double>(frame).count());
    }
}

template <class T>
base::Async<T> Answered(base::Async<T> call) {
    StepUntil([&] { return call.IsDone(); });
    return call;
}

// From one client's post to the other's event, over the program. It may take a second.
void MessageReachesTheOtherGame(benchmark::State& state) {
    using namespace Zelk;
    base::SetLogToConsole(false);
    const auto folder = std::filesystem::temp_directory_path() / fmt::format("chat-bench-{}", getpid());
    std::filesystem::create_directories(folder);
    {
        const support::ServerProgram program(folder / "shared.db");
        support::BackendClient anna(std::make_shared<HttpTransport>(program.Address()), folder, "anna");
        support::BackendClient bert(std::make_shared<HttpTransport>(program.Address()), folder, "bert");
        Answered(anna->RequestAuthentication("{}", 0)).Get();
        Answered(bert->RequestAuthentication("{}", 0)).Get();
        const std::string team = Answered(anna->CreateGroup("Night Owls", true, {})).Get().groupId;
        const std::string channel = anna->GetChannelIdForTeam(team);
        Answered(bert->Send(Backend::JoinGroup, team)).Get();
        Answered(bert->EnableRTT()).Get();
        Answered(bert->Send(Backend::ChannelConnect, channel)).Get();

        // The callback refers to this flag, which is destroyed before the clients are; hence the
        // pushes are turned off while it still exists.
        bool hasCome = false;
        bert->RTTChatCallbackReceived.Add([&](const BCRTTChatResponse& push) {
            hasCome |= push.operation == "INCOMING" && push.data.content.text == "Ping";
        });
        for (auto _ : state) {
            anna->Tell(Backend::PostChatMessage, channel, BCPostedContent{"Ping", {"Regular"}});
            // Reading the flag also clears it, so the next round waits for its own message.
            StepUntil([&] { return std::exchange(hasCome, false); });
        }
        bert->DisableRTT();
    }
    base::Frame::Reset();
    std::filesystem::remove_all(folder);
}
BENCHMARK(MessageReachesTheOtherGame)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);

}  // namespace
