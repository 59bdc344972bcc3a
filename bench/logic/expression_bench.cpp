/*
 * Measures one condition of the expression language in two ways: evaluated from the cache, and
 * compiled anew in each pass. The first needs a context with a player service that makes the
 * condition true; the second needs only the evaluator's functions.
 */
#include "../engine/Allocations.cpp"  // this program counts them too
#include "core/context/IncrementalContext.h"
#include "logic/bindings/LuaManager.h"
#include "logic/expressions/ExpressionCompiler.h"
#include "player/Player.h"
#include "player/PlayerManager.h"

#include <benchmark/benchmark.h>

namespace Zelk {

namespace {

constexpr const char* condition = "player.WinStreak >= 3 and player:HasPurchased('starter_pack_of_the_season')";

// A player for whom both halves are evaluated.
class OnlyPlayer : public PlayerManager {
public:
    OnlyPlayer() : PlayerManager(nullptr) {
        // Exactly the 3 that the condition asks for; with 2 the left half would be false and would
        // settle the result without the purchase.
        _player->PlayerDO().Stats->CurrentWinStreak = 3;
        _player->AddIAPRecord("starter_pack_of_the_season", 1.99, 0);
    }
    std::shared_ptr<Zelk::Player> Player() const override { return _player; }
    void InitializeByContext(IContext&) override {}

private:
    // Initialised before the constructor's body runs, which already fills it.
    std::shared_ptr<Zelk::Player> _player = std::make_shared<Zelk::Player>(std::make_shared<PBGame::PBPlayer>());
};

// Must stay below 200 ns, and take no memory.
void AskCompiledCondition(benchmark::State& state) {
    IncrementalContext context;
    context.AddServiceToRegister<IPlayerManager>(std::make_shared<OnlyPlayer>());
    context.RegisterContext();
    LuaManager expressions;
    expressions.RegisterManagers(&context);
    // This first call comes before the count is read, so the work of filling the cache is neither
    // timed nor counted below.
    if (!expressions.CachedEvaluateExpression(condition)) state.SkipWithError("the condition is false");
    const long before = engine::Allocations();
    for (auto _ : state) benchmark::DoNotOptimize(expressions.CachedEvaluateExpression(condition));
    const long taken = engine::Allocations() - before;
    // kAvgIterations divides the total by the number of iterations, so 0 means that no pass
    // allocated.
    state.counters["allocations"] = benchmark::Counter(double(taken), benchmark::Counter::kAvgIterations);
}
BENCHMARK(AskCompiledCondition);

void CompileCondition(benchmark::State& state) {
    const InfixExpressionEvaluator evaluator = LuaManager::MakeEvaluator();
    for (auto _ : state) benchmark::DoNotOptimize(CompileExpression(condition, evaluator.Functions()));
}
BENCHMARK(CompileCondition);

}  // namespace

}  // namespace Zelk
