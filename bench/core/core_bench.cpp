/*
 * Measures the basic costs of the core: delivering a message at once or by the next frame, ticking
 * many objects, and finding a service through nested contexts. Listener serves the first three,
 * and its handlers only add to a number, so that nearly all the time belongs to the delivery.
 */
#include "base/Frame.h"
#include "core/context/IncrementalContext.h"
#include "core/context/RigwellContext.h"
#include "core/messages/MessageDispatcher.h"
#include "core/time/UpdateTickSystem.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Zelk;

struct MovesChanged {
    int moves;
};
class Listener : public base::Object, public ITickable {
public:
    void OnMoves(const MovesChanged& message) { sum += message.moves; }
    void Tick() override { sum++; }
    int sum = 0;
};

void MessageToTen(benchmark::State& state) {
    MessageDispatcher messages;
    // Created at full size before any address is handed out; a vector that grew later would move
    // its listeners and leave the dispatcher with stale pointers.
    std::vector<Listener> listeners(10);
    for (auto& listener : listeners) messages.AddListener(&listener, &Listener::OnMoves);
    for (auto _ : state) messages.TriggerEvent(MovesChanged{1});
}
BENCHMARK(MessageToTen);

void MessageNextFrame(benchmark::State& state) {
    MessageDispatcher messages;
    Listener listener;
    messages.AddListener(&listener, &Listener::OnMoves);
    for (auto _ : state) {
        // Delivery waits for the step below, so each iteration times queueing and delivering one
        // message.
        messages.TriggerEventNextFrame(MovesChanged{1});
        base::Frame::Step(0.001);
    }
}
BENCHMARK(MessageNextFrame);

void TickFiveHundred(benchmark::State& state) {
    UpdateTickSystem system;
    std::vector<Listener> tickables(500);
    for (auto& tickable : tickables) system.Add(&tickable);
    for (auto _ : state) base::Frame::Step(0.001);
}
BENCHMARK(TickFiveHundred);

// Every N yields a type of its own, which gives a hundred distinct services without a hundred
// classes.
template <int N>
struct Other : base::Service {};
template <int... N>
void AddOthers(IncrementalContext& context, std::integer_sequence<int, N...>) {
    (context.AddServiceToRegister<Other<N>>(std::make_shared<Other<N>>()), ...);
}

// Through a level and a screen to the context of the game with its hundred services.
void Resolve(benchmark::State& state) {
    // Declared first and so destroyed last, after the two contexts that are registered below it.
    IncrementalContext game;
    AddOthers(game, std::make_integer_sequence<int, 100>());
    game.RegisterContext();
    RigwellContext screen, level;
    screen.RegisterContext(&game);
    level.RegisterContext(&screen);
    for (auto _ : state) benchmark::DoNotOptimize(level.Resolve<Other<50>>());
}
BENCHMARK(Resolve);

}  // namespace
