#include "support/RunningGame.h"

#include "ui/modals/ModalsController.h"
#include "ui/modals/ModalsManager.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <sstream>
#include <thread>

namespace Zelk {

namespace {

constexpr const char* oneWindow = "BENCH_WINDOW";  // the variable that names it to a process of its own

// A line of tools/tour.stops: the way to a window, by taps.
struct Stop {
    std::string type, steps, date;
    int level = 1;
};

std::vector<Stop> ReadStops(const char* only) {
    std::vector<Stop> stops;
    std::ifstream file("tools/tour.stops");
    for (std::string line; std::getline(file, line);) {
        if (line.empty() || line[0] == '#') continue;
        std::istringstream words(line);
        std::string type, level, steps;
        std::getline(words >> type >> level >> std::ws, steps);
        if (level == "never") continue;
        type.resize(std::min(type.find(':'), type.size()));
        if (!base::Parse<ModalsType>(type) || (only && type != only)) continue;
        const size_t at = level.find('@');
        const std::string date = at == level.npos ? "" : "date " + level.substr(at + 1);
        stops.push_back({type, steps, date, std::atoi(level.c_str())});
    }
    return stops;
}

// What lies between asking for a modal and the frame that first shows it, for the first time in this process.
class Opening : public base::Object {
public:
    Opening(RunningGame& game, ModalsType type) : _game(game), _type(type) {
        game.IsDrawn = false;
        game.FrameMeasured.Add(this, &Opening::OnFrame);
        Listen();
    }
    bool IsOver() const { return _isOver; }
    RunningGame::Cost Total() const { return _total; }
    double Longest() const { return _longest; }

private:
    // Anew after a restart.
    void Listen() {
        _modals = engine::Scene::Current().FindComponent<ModalsManager>();
        if (!_modals) return;
        _modals->ModalPushed.Add(this, [this](ModalsController& modal) { _wasAsked |= modal.Type() == _type; });
        _modals->ModalShown.Add(this, [this](ModalsController& modal) { _wasShown |= modal.Type() == _type; });
    }

    void OnFrame(const RunningGame::Cost& frame) {
        if (!_modals) Listen();
        // What lies beneath it has been drawn before.
        _game.IsDrawn = _wasAsked || ++_frames % 20 == 0;
        if (!_wasAsked) return;
        _longest = std::max(_longest, frame.main);
        if (_isOver) return;
        _total += frame;
        _isOver = std::exchange(_isThere, _wasShown);  // its first picture is drawn a frame later
    }

    RunningGame& _game;
    base::Ref<ModalsManager> _modals;
    const ModalsType _type;
    int _frames = 0;
    bool _wasAsked = false, _wasShown = false, _isThere = false, _isOver = false;
    RunningGame::Cost _total;
    double _longest = 0;
};

// One line: what it took in milliseconds, and how the window is called.
std::string Measure(const Stop& stop) {
    try {
        RunningGame game(stop.level, stop.date);
        Opening opening(game, *base::Parse<ModalsType>(stop.type));
        game.Play(stop.steps);
        for (int frame = 0; frame < 1200 && !opening.IsOver(); frame++) game.Step();
        if (!opening.IsOver()) return "0 0 0 0 " + stop.type + " did not open";
        game.Rest(60);
        const auto total = opening.Total();
        return fmt::format("{:8.1f} {:8.1f} {:8.1f} {:8.1f}  {}", total.main * 1000, total.all * 1000,
                           total.wall * 1000, opening.Longest() * 1000, stop.type);
    } catch (const std::exception& error) {
        return "0 0 0 0 " + stop.type + ": " + error.what();
    }
}

// By a process of its own, for which nothing is loaded yet.
std::string MeasureApart(const std::string& type) {
    static const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    FILE* output =
        popen((oneWindow + ("=" + type) + " '" + program + "' --benchmark_filter=FirstOpenings 2>&1").c_str(), "r");
    std::string last;
    for (char line[1000]; output && fgets(line, sizeof line, output);) last = line;
    if (output) pclose(output);
    return last;
}

// Each window is opened by taps in a game of its own, in several processes at a time. That disturbs a clock, but not
// what is counted here: the milliseconds that the main thread computes between the tap and the first frame with the
// window.
void FirstOpenings(benchmark::State& state) {
    if (const char* type = getenv(oneWindow)) {
        fmt::print("{}\n", Measure(ReadStops(type).at(0)));
        std::fflush(stdout);
        _exit(0);
    }
    for (auto _ : state) {
        const std::vector<Stop> stops = ReadStops(nullptr);
        if (stops.empty()) return state.SkipWithError("please run this from the project's folder");
        std::vector<std::string> found(stops.size());
        std::atomic<size_t> next = 0;
        std::vector<std::jthread> threads(std::max(std::thread::hardware_concurrency() / 2, 1u));
        for (auto& thread : threads) {
            thread = std::jthread([&] {
                for (size_t i = next++; i < stops.size(); i = next++) {
                    found[i] = MeasureApart(stops[i].type);
                    fmt::print(stderr, "{}", found[i]);
                }
            });
        }
        threads.clear();
        fmt::print(stderr, "\nThe slowest first:\n");
        std::ranges::sort(found, std::greater(), [](const std::string& line) { return std::atof(line.c_str()); });
        fmt::print(stderr, "{:>8} {:>8} {:>8} {:>8}  ms: main thread, all threads, by the clock, longest frame\n",
                   "main", "all", "clock", "frame");
        for (const std::string& line : found) fmt::print(stderr, "{}", line);
        state.counters["slowest_ms"] = std::atof(found[0].c_str());
    }
    state.SetLabel("goal: 50 ms");
}
BENCHMARK(FirstOpenings)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);

}  // namespace

}  // namespace Zelk
