/*
 * Measures what it costs to store a very large player record, in two ways. EncodeLargePlayer times
 * the encoding alone, on a bare record. SaveOnMainThread fills the record of an account that has
 * its wallet and manager, and times only the call of ForceSave, while the rest of each save is
 * finished outside the clock. Both fill the record through PlayForYears, so that their figures can
 * be compared.
 */
#include "base/Frame.h"
#include "base/Record.h"
#include "core/context/IncrementalContext.h"
#include "player/Player.h"
#include "player/PlayerManager.h"
#include "player/wallet/WalletManager.h"
#include "support/player/TestAccount.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>

namespace {

using namespace Zelk;
using namespace Zelk::PBGame;

// After some years of play: 2000 levels, all events, all cards.
void PlayForYears(PBPlayer& player) {
    for (int i = 1; i <= 2000; i++) {
        auto state = std::make_shared<LevelState>();
        state->SourceUid = "level" + std::to_string(i);
        state->Type = 3;
        state->Stage = 1;
        state->NumTimesPlayed = {i % 5 + 1, 0, 0};
        player.LevelStates.push_back(state);
    }
    // Makes 2000 scores, 50 for each of 40 events, and 360 cards, nine for each of 40 sets.
    for (int i = 0; i < 40; i++) {
        auto state = std::make_shared<PBGameEventState>();
        state->CurrentScore = i;
        state->EventLaunchUnixUtcTime = 1.7e9;
        for (int k = 0; k < 50; k++) state->LastShownScore["participant" + std::to_string(k)] = k * 100;
        player.GameEventStates["event" + std::to_string(i)] = state;
        auto& cards = player.CollectionCards["set" + std::to_string(i)];
        for (int k = 0; k < 9; k++) cards.push_back({"card" + std::to_string(k), "set", true, 1});
    }
    player.IAPHistory.resize(100);
}

void EncodeLargePlayer(benchmark::State& state) {
    PBPlayer player;
    PlayForYears(player);
    size_t size = 0;
    // The sizes are summed over all iterations for the throughput, and divided again below to give
    // the bytes of one record.
    for (auto _ : state) size += base::Encode(player).size();
    state.SetBytesProcessed(int64_t(size));
    state.counters["bytes"] = double(size) / double(state.iterations());
}
BENCHMARK(EncodeLargePlayer)->Unit(benchmark::kMicrosecond);

// What a save takes from the main thread, which must stay below half a millisecond. The rest happens elsewhere.
void SaveOnMainThread(benchmark::State& state) {
    std::string folder = std::filesystem::temp_directory_path() / "save-bench-XXXXXX";
    // mkdtemp replaces the six X in place, so folder holds the real name afterwards; null means
    // that no folder was made.
    if (!::mkdtemp(folder.data())) return state.SkipWithError("no folder to save in");
    auto preferences = std::make_shared<Preferences>(folder + "/preferences.json");
    auto save = std::make_shared<LocalGameSave>(SaveFolder(folder, "bench"), preferences);
    auto account = std::make_shared<TestAccount>(save, std::make_shared<MultiDevice>(preferences));
    auto manager = std::make_shared<PlayerManager>(save);
    auto wallet = std::make_shared<WalletManager>();
    IncrementalContext context;
    context.AddServiceToRegister<IPlayerKeeper>(account);
    context.AddServiceToRegister<IPlayerManager>(manager);
    context.AddServiceToRegister<IWalletManager>(wallet);
    context.RegisterContext();
    account->Load();
    // Filled after Load and before both Init calls, so that wallet and manager start with the
    // large record.
    PlayForYears(account->LocalPlayer()->PlayerDO());
    wallet->Init();
    manager->Init(*wallet);
    std::vector<double> times;
    for (auto _ : state) {
        auto start = std::chrono::steady_clock::now();
        manager->ForceSave();
        times.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        state.SetIterationTime(times.back());
        // The time is already taken here, so neither finishing the save nor the frame's step
        // counts.
        save->Finish();
        base::Frame::Step(0);
    }
    // On a busy machine the mean tells more about its other programs.
    std::sort(times.begin(), times.end());
    // Of 200 sorted times this is the one at index 100, turned from seconds into microseconds.
    state.counters["median_us"] = times[times.size() / 2] * 1e6;
    std::filesystem::remove_all(folder);
}
BENCHMARK(SaveOnMainThread)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(200);

}  // namespace
