/*
 * Times the main thread's frame while a team's chat scrolls in the running game. A team is made
 * first, then its window is opened, and after a rest the message list is looked up in the scene
 * and filled. The measured loop adds no messages and only moves the scroll view.
 */
#include "support/RunningGame.h"

#include "core/time/TimeText.h"
#include "social/chat/messages/MessageList.h"
#include "social/teams/SocialManager.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace Zelk {

namespace {

// The mix follows from the number alone, so it is the same in each run. Number 8 is an attachment
// (8 % 6 = 2) with the long text and a reaction, from sender 4, who also sends number 9.
ChatMessage MixedMessage(int number) {
    constexpr const char* types[] = {"Regular", "Regular", "Attachment", "AskForLives", "Regular", "JoinedTeam"};
    constexpr const char* picture = "https://pictures.mossgate.example/chat/lake.png";
    ChatMessage message;
    message.Id = std::to_string(number);
    message.CreatedAt = ServerSeconds();
    message.Sender = {std::to_string(number / 2), "Traveller", "avatar_toad"};
    message.Type = types[number % std::ssize(types)];
    message.Text = number % 2 ? "Good morning" : "Stuck on the same level since yesterday. Does anybody have a tip?";
    if (message.Type == "Attachment") message.Attachments = {{picture, picture, "image"}};
    if (number % 4 == 0) message.Reactions["like"] = {"1", "2"};
    return message;
}

// A frame of the whole game while a chat of 50 messages scrolls.
void ScrollChat(benchmark::State& state) {
    RunningGame game(19);
    const auto social = game.Service<SocialManager>();
    social->CreateTeam({"Night Owls"});
    game.Rest();
    social->ShowSocialModal();
    game.Rest();
    const base::Ref list = engine::Scene::Current().FindComponent<MessageList>();
    if (!list) return state.SkipWithError("the chat did not open");
    for (int number = 0; number < 50; number++) list->Add(MixedMessage(number));
    game.Rest();

    engine::ScrollView& scroll = *list->GetComponentInChildren<engine::ScrollView>();
    float phase = 0;
    double longest = 0;
    for (auto _ : state) {
        // The position swings between 0 and 1; 600 steps of 0.01 bring the phase to 6, just short
        // of the full turn at 6.28. The move itself counts as part of the frame.
        const double seconds =
            game.Step([&] { scroll.SetVerticalPosition(0.5f - 0.5f * std::cos(phase += 0.01f)); }).main;
        longest = std::max(longest, seconds);
        state.SetIterationTime(seconds);
    }
    state.counters["longest_ms"] = longest * 1000;
    state.SetLabel("goals: 1 ms a frame, none above 8");
}
BENCHMARK(ScrollChat)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(600);

}  // namespace

}  // namespace Zelk
