#include "app/Launcher.h"
#include "base/Clock.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/core/GameEventManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "events/race/RaceEventManager.h"
#include "events/race/RaceFlows.h"
#include "events/royale/RoyaleFlows.h"
#include "level/LevelHand.h"
#include "player/Journey.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/ModalsController.h"
#include "ui/screens/IScreensManager.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

namespace Zelk {

namespace {

template <class Work>
double SecondsFor(Work work) {
    const auto begun = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
}

// At home with all kinds open: a frame of the jigsaw's window, and beside it the tick and the booking of a win.
void EventsAtHome(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / ("bench-events-" + std::to_string(getpid()));
    engine::Folders::SetWritable(folder);
    base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    base::SetLogToConsole(false);
    engine::Assets::Open(engine::Folders::Data());
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    engine::Window window({.width = 270, .height = 480});
    engine::Renderer renderer;
    engine::Scene scene;
    const auto step = [&] {
        const double seconds = SecondsFor([&] {
            scene.Step(1 / 60.0);
            engine::Drawing::Draw(renderer);
        });
        renderer.Render(window.PixelSize());
        return seconds;
    };
    {
        Journey::GoOnFrom(70);
        Launcher launcher;
        while (!launcher.Game().HasStarted()) step();
        IContext& services = LevelHand::Services();
        while (services.Resolve<IScreensManager>()->IsTransitionInProgress()) step();
        AudioProxy::SetInstances(nullptr, nullptr, nullptr);  // without speakers it decodes within the frame
        const auto events = services.Resolve<GameEventManager>();

        constexpr int rounds = 8;
        double ticking = 0, booking = 0;
        for (int round = 0; round < rounds; round++) {
            step();
            ticking += SecondsFor([&] { events->LookForDueEvents(); });
            booking += SecondsFor([&] {
                for (const auto& event : events->GetEvents(&GameEventBase::IsActive)) event->AddScore(20, false);
            });
        }
        state.counters["tick_us"] = ticking / rounds * 1e6;
        state.counters["booking_ms"] = booking / rounds * 1e3;

        // The leaderboard, while the own row climbs through it.
        CompetitionGameEvent& fair = *FindCompetition(services, "cookingfair");
        fair.TryQualify();
        fair.ClaimReward();
        services.Resolve<IModalsManager>()->HideAllModals();
        services.Resolve<GameEventFlows>()->ShowEvent(fair.Uid(), ShowMode::Immediate);
        constexpr int climbingFrames = 120;
        double climbing = 0;
        for (int frame = 0; frame < 60; frame++) step();
        for (int frame = 0; frame < climbingFrames; frame++) climbing += step();
        state.counters["leaderboard_ms"] = climbing / climbingFrames * 1e3;

        // The five lanes of a race, while the player's runs.
        RaceEvent& race = *FindRace(services, "foodcarnival");
        for (const auto joining = race.TryJoinRace(); !joining.IsDone();) step();
        race.AddScore(2, false);
        services.Resolve<IModalsManager>()->HideAllModals();
        services.Resolve<RaceFlows>()->TryToShowRace(race.Uid(), {ShowMode::Immediate});
        double racing = 0;
        for (int frame = 0; frame < 60; frame++) step();
        for (int frame = 0; frame < climbingFrames; frame++) racing += step();
        const ModalsController* window = services.Resolve<IModalsManager>()->CurrentActiveModal();
        if (!window || window->Type() != ModalsType::FoodEventCompetition) state.SkipWithError("the race is not open");
        state.counters["race_ms"] = racing / climbingFrames * 1e3;

        events->FindGameEventByUid("koalas")->MarkClean();
        services.Resolve<IModalsManager>()->HideAllModals();
        services.Resolve<GameEventFlows>()->ShowEvent("koalas", ShowMode::Immediate);
        for (int frame = 0; frame < 120; frame++) step();
        for (auto _ : state) state.SetIterationTime(step());

        // The royale's balloon some days later, while most of its passengers jump.
        services.Resolve<IModalsManager>()->HideAllModals();
        base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 6)));
        RoyaleEvent& royale = *FindRoyale(services, "balloonroyale");
        services.Resolve<RoyaleEventManager>()->ProcessEventStates();
        for (int frame = 0; frame < 60; frame++) step();
        royale.JoinRound();
        for (int level = 0; level < RoyaleEvent::LastStep; level++) royale.WinStep();
        services.Resolve<RoyaleFlows>()->ShowRoyaleEvent(royale.Uid(), ShowMode::Immediate);
        double flying = 0;
        for (int frame = 0; frame < 120; frame++) step();
        for (int frame = 0; frame < climbingFrames; frame++) flying += step();
        if (!services.Resolve<IModalsManager>()->IsShowingModal(ModalsType::RoyaleEventMainModal))
            state.SkipWithError("the royale is not open");
        state.counters["royale_ms"] = flying / climbingFrames * 1e3;
    }
    std::filesystem::remove_all(folder);
    state.SetLabel("goals: 2 ms a frame, 50 us a tick, 0.5 ms for a win");
}
BENCHMARK(EventsAtHome)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(300);

}  // namespace

}  // namespace Zelk
