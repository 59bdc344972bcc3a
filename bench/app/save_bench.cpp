#include "support/RunningGame.h"

#include "base/Record.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace Zelk {

namespace {

// The events of the past month, so that the save is as long as that of a player who has come to the end of the content.
void RememberEvents(PBGame::PBPlayer& player) {
    for (int event = 0; event < 20; event++) {
        auto state = std::make_shared<PBGame::PBGameEventState>();
        state->EventLaunchUnixUtcTime = 1.7e9;
        for (int rival = 0; rival < 15; rival++)
            state->LastShownScore["participant" + std::to_string(rival)] = rival * 100;
        player.GameEventStates["past_event" + std::to_string(event)] = state;
    }
}

// A save when all levels are won, all scenes stand and all cards are owned: all that the main thread does for it, the
// server's share included. What other threads and the next frames do is not counted.
void SaveAfterTheWholeJourney(benchmark::State& state) {
    RunningGame game(81);
    game.Play("cards 1 9; cards 2 9; cards 3 9; wait 2");
    const auto players = game.Service<IPlayerManager>();
    RememberEvents(players->Player()->PlayerDO());
    std::vector<double> times;
    for (auto _ : state) {
        const double begun = ThreadSeconds();
        players->ForceSave();
        times.push_back(ThreadSeconds() - begun);
        state.SetIterationTime(times.back());
        game.Step();
    }
    std::ranges::sort(times);
    state.counters["median_us"] = times[times.size() / 2] * 1e6;
    state.counters["longest_us"] = times.back() * 1e6;
    state.counters["bytes"] = double(base::Encode(players->Player()->PlayerDO()).size());
    state.SetLabel("goal: 500 us");
}
BENCHMARK(SaveAfterTheWholeJourney)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(200);

}  // namespace

}  // namespace Zelk
