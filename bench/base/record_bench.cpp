/*
 * Measures how fast a large save of described structs is encoded and decoded. MakeSave builds the
 * same data for both benchmarks outside their timed loops, and each reports bytes per second
 * beside its time.
 */
#include "base/Record.h"

#include <benchmark/benchmark.h>

namespace {

struct Item {
    DESCRIBED;
    std::string Uid;
    int Count = 0, Level = 0;
    int64_t Time = 0;
    float Scale = 0;
    bool IsNew = false;
    std::vector<int> Steps;
};
DESCRIBE(Item, FIELD(1, Uid), FIELD(2, Count), FIELD(3, Level), FIELD(4, Time), FIELD(5, Scale), FIELD(6, IsNew),
         FIELD(7, Steps));

struct Save {
    DESCRIBED;
    std::vector<Item> Items;
    base::OrderedMap<std::string, Item> ByUid;
    base::OrderedMap<std::string, int> Counts;
};
DESCRIBE(Save, FIELD(1, Items), FIELD(2, ByUid).Pairs(), FIELD(3, Counts));

// About what a long-time player's save holds.
Save MakeSave() {
    // Each item goes in twice, into the list and under its Uid, so the save holds 10,000 items and
    // 5,000 counts.
    Save save;
    for (int i = 0; i < 5000; i++) {
        // The values vary with i: item 9 has count 2 and level 9, is not new, and has the steps 1,
        // 0, 9.
        Item item{"item_" + std::to_string(i), i % 7, i, 1700000000000 + i, 1.5f, i % 2 == 0, {1, 0, i}};
        save.Items.push_back(item);
        save.ByUid[item.Uid] = item;
        save.Counts[item.Uid] = i;
    }
    return save;
}

void EncodeSave(benchmark::State& state) {
    Save save = MakeSave();
    size_t size = 0;
    // The sizes add up over all iterations, since the library expects the total and not the bytes
    // of one round.
    for (auto _ : state) size += base::Encode(save).size();
    state.SetBytesProcessed(int64_t(size));
}
BENCHMARK(EncodeSave)->Unit(benchmark::kMillisecond);

void DecodeSave(benchmark::State& state) {
    std::string bytes = base::Encode(MakeSave());
    for (auto _ : state) benchmark::DoNotOptimize(base::Decode<Save>(bytes));
    state.SetBytesProcessed(int64_t(state.iterations() * bytes.size()));
}
BENCHMARK(DecodeSave)->Unit(benchmark::kMillisecond);

}  // namespace
