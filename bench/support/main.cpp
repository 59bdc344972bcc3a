// The start of every program that measures.
#include "base/Workers.h"

#include <benchmark/benchmark.h>

int main(int count, char** words) {
    benchmark::Initialize(&count, words);
    if (benchmark::ReportUnrecognizedArguments(count, words)) return 1;
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
    base::EndWorkers();
}
