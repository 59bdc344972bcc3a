#include "app/Launcher.h"
#include "base/Clock.h"
#include "core/time/TimeText.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "level/LevelHand.h"
#include "player/Journey.h"
#include "social/chat/messages/MessageList.h"
#include "social/teams/SocialManager.h"
#include "ui/audio/AudioProxy.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cmath>

namespace Zelk {

namespace {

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

// A frame of the whole game while a chat of 50 messages scrolls, but for the graphics card's share.
void ScrollChat(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / ("bench-chat-" + std::to_string(getpid()));
    engine::Folders::SetWritable(folder);
    base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    base::SetLogToConsole(false);
    engine::Assets::Open(engine::Folders::Data());
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    {
        engine::Window window({.width = 108, .height = 192});
        engine::Renderer renderer;
        engine::Scene scene;
        const auto step = [&] {
            const auto begun = std::chrono::steady_clock::now();
            scene.Step(1 / 60.0);
            engine::Drawing::Draw(renderer);
            const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
            renderer.Render(window.PixelSize());
            return seconds;
        };
        const auto rest = [&] {
            for (int frame = 0; frame < 120; frame++) step();
        };
        Journey::GoOnFrom(19);
        Launcher launcher;
        while (!launcher.Game().HasStarted()) step();
        IContext& game = LevelHand::Services();
        rest();
        AudioProxy::SetInstances(nullptr, nullptr, nullptr);  // without speakers it decodes within the frame
        game.Resolve<SocialManager>()->CreateTeam({"Night Owls"});
        rest();
        while (!scene.FindComponent<MessageList>()) {
            game.Resolve<IModalsManager>()->HideAllModals();
            game.Resolve<SocialManager>()->ShowSocialModal();
            rest();
        }
        MessageList& list = *scene.FindComponent<MessageList>();
        for (int number = 0; number < 50; number++) list.Add(MixedMessage(number));
        rest();

        engine::ScrollView& scroll = *list.GetComponentInChildren<engine::ScrollView>();
        float phase = 0;
        for (auto _ : state) {
            scroll.SetVerticalPosition(0.5f - 0.5f * std::cos(phase += 0.01f));
            state.SetIterationTime(step());
        }
    }
    engine::Assets::Close();
    base::Clock::Reset();
    std::filesystem::remove_all(folder);
    state.SetLabel("goal: 1 ms a frame");
}
BENCHMARK(ScrollChat)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(600);

}  // namespace

}  // namespace Zelk
