/*
 * Runs a whole game and measures what its event windows cost the main thread. One long function
 * passes through the stages in turn: tick and booking, leaderboard, race, then the frames that the
 * benchmark itself reports, then the royale. The stages share one game, and each starts from the
 * state that the earlier ones left. A window gets uncounted frames to settle before its own are
 * added up, and apart from the loop's time the results are reported as counters.
 */
#include "support/RunningGame.h"

#include "events/competition/CompetitionGameEvent.h"
#include "events/core/GameEventManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "events/race/RaceEventManager.h"
#include "events/race/RaceFlows.h"
#include "events/royale/RoyaleFlows.h"
#include "player/IPlayerManager.h"
#include "ui/modals/ModalsController.h"

#include <benchmark/benchmark.h>

namespace Zelk {

namespace {

// Neither waits nor other programs count.
template <class Work>
double SecondsFor(Work work) {
    const double begun = ThreadSeconds();
    work();
    return ThreadSeconds() - begun;
}

// At home with all kinds open: a frame of the jigsaw's window, and beside it the tick and the booking of a win.
void EventsAtHome(benchmark::State& state) {
    RunningGame game(70);
    const auto step = [&] { return game.Step().main; };
    IContext& services = game.Services();
    const auto events = services.Resolve<GameEventManager>();

    constexpr int rounds = 8;
    double ticking = 0, booking = 0;
    for (int round = 0; round < rounds; round++) {
        step();
        ticking += SecondsFor([&] { events->LookForDueEvents(); });
        // Like the level, which holds the save back until all is booked, and gives about so many points.
        booking += SecondsFor([&] {
            const auto players = services.Resolve<IPlayerManager>();
            base::Hold oneSave = players->HoldSaves();
            for (const auto& event : events->GetEvents(&GameEventBase::IsActive)) event->AddScore(11, false);
            oneSave.LetGo();
            players->ForceSave();
        });
    }
    // The total over eight rounds becomes a mean, in microseconds here and in milliseconds below:
    // 0.0004 s in all gives 0.0004 / 8 * 1e6 = 50.
    state.counters["tick_us"] = ticking / rounds * 1e6;
    state.counters["booking_ms"] = booking / rounds * 1e3;

    // The leaderboard, while the own row climbs through it.
    CompetitionGameEvent& fair = *FindCompetition(services, "cookingfair");
    events->ProcessEventStates();
    fair.ClaimReward();
    services.Resolve<IModalsManager>()->HideAllModals();
    services.Resolve<GameEventFlows>()->ShowEvent(fair.Uid(), ShowMode::Immediate);
    constexpr int climbingFrames = 120;
    double climbing = 0;
    // 60 frames pass uncounted, so opening the window does not weigh on the mean of the 120 that
    // follow.
    for (int frame = 0; frame < 60; frame++) step();
    for (int frame = 0; frame < climbingFrames; frame++) climbing += step();
    state.counters["leaderboard_ms"] = climbing / climbingFrames * 1e3;

    // The five lanes of a race, while the player's runs.
    RaceEvent& race = *FindRace(services, "foodcarnival");
    // Joining may take several frames, so the game is stepped until it is done; the score is added
    // only after that.
    for (const auto joining = race.TryJoinRace(); !joining.IsDone();) step();
    race.AddScore(2, false);
    services.Resolve<IModalsManager>()->HideAllModals();
    services.Resolve<RaceFlows>()->TryToShowRace(race.Uid(), {ShowMode::Immediate});
    double racing = 0;
    for (int frame = 0; frame < 60; frame++) step();
    for (int frame = 0; frame < climbingFrames; frame++) racing += step();
    // Another window would give a plausible number for the wrong thing, so the benchmark reports
    // an error unless the race is the active one at the end.
    const ModalsController* window = services.Resolve<IModalsManager>()->CurrentActiveModal();
    if (!window || window->Type() != ModalsType::FoodEventCompetition) state.SkipWithError("the race is not open");
    state.counters["race_ms"] = racing / climbingFrames * 1e3;

    events->FindGameEventByUid("koalas")->MarkClean();
    services.Resolve<IModalsManager>()->HideAllModals();
    services.Resolve<GameEventFlows>()->ShowEvent("koalas", ShowMode::Immediate);
    for (int frame = 0; frame < 120; frame++) step();
    // Only these frames make up the benchmark's own time; the rest of the function runs once
    // around them.
    for (auto _ : state) state.SetIterationTime(step());

    // The royale's balloon some days later, while most of its passengers jump.
    services.Resolve<IModalsManager>()->HideAllModals();
    // The clock is moved first and the events are processed after it, so that their states follow
    // the new date before the round is joined.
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
    state.SetLabel("goals: 2 ms a frame, 50 us a tick, 0.5 ms for a win");
}
// With a fixed count the library needs no trial runs to find one, which would repeat the long
// setup.
BENCHMARK(EventsAtHome)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(300);

}  // namespace

}  // namespace Zelk
