#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

// Lets the game draw a view once. The most megabytes that it had resident, or 0 if it has failed.
static double Draw(const char* view) {
    namespace fs = std::filesystem;
    const std::string game = fs::read_symlink("/proc/self/exe").replace_filename("mossgate");
    const std::string saved = fs::temp_directory_path() / ("mossgate-first-frame-" + std::to_string(getpid()));
    setenv("XDG_DATA_HOME", saved.c_str(), 1);
    const char* words[] = {game.c_str(), "--shot", view, "/dev/null", "--size", "540x960", "--do", "wait 0.1", nullptr};
    posix_spawn_file_actions_t quiet;
    posix_spawn_file_actions_init(&quiet);
    posix_spawn_file_actions_addopen(&quiet, STDERR_FILENO, "/dev/null", O_WRONLY, 0);

    rusage used{};
    pid_t child = 0;
    int status = -1;
    if (posix_spawn(&child, game.c_str(), &quiet, nullptr, const_cast<char**>(words), environ) == 0) {
        wait4(child, &status, 0, &used);
    }
    posix_spawn_file_actions_destroy(&quiet);
    fs::remove_all(saved);
    return status == 0 ? double(used.ru_maxrss) / 1024 : 0;
}

// The game itself, from the start of its process until it has drawn the loading screen. The time also holds writing
// that picture and ending, and both figures hold the graphics driver, which here draws in software.
static void FirstFrame(benchmark::State& state) {
    double resident = 0;
    for (auto _ : state) {
        resident = Draw("game");
        if (resident > 0) continue;
        state.SkipWithError("the game did not start");
        break;
    }
    state.counters["resident_MB"] = resident;
    state.counters["of_it_driver_MB"] = Draw("widgets/Spinner");  // with the program itself, and a few leaves
    state.SetLabel("goals: 700 ms, 150 MB");
}
BENCHMARK(FirstFrame)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
