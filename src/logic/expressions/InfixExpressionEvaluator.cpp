/*
 * Answers an expression by compiling it on first use, keeping the tree in a cache and running it
 * at each request. Predicates and floats have separate caches, because the same text is converted
 * to a different kind for each. The conversion also guarantees the type that the two public
 * methods then take out of the result.
 */
#include "logic/expressions/InfixExpressionEvaluator.h"

#include "base/Error.h"
#include "core/states/Finally.h"
#include "logic/expressions/ExpressionCompiler.h"

namespace Zelk {

static constexpr int mostNestedRequests = 8;

bool InfixExpressionEvaluator::EvaluatePredicate(std::string_view expression) {
    if (expression.empty()) return false;
    return std::get<bool>(Evaluate(expression, _compiledBoolExpressions, operations::ToPredicate));
}

float InfixExpressionEvaluator::EvaluateFloatExpression(std::string_view expression) {
    if (expression.empty()) return 0;
    return std::get<float>(Evaluate(expression, _compiledFloatExpressions, operations::ToNumber));
}

void InfixExpressionEvaluator::ClearCachedExpressions() {
    _compiledBoolExpressions.clear();
    _compiledFloatExpressions.clear();
}

ExpressionValue InfixExpressionEvaluator::Evaluate(std::string_view expression, Cache& cache,
                                                   Operand (*convert)(Operand)) {
    // A condition that asks for itself would never end. Callers in between catch the error and ask on, so all requests
    // are refused until the outermost has ended.
    _isRunaway = _runningRequests >= mostNestedRequests || (_isRunaway && _runningRequests > 0);
    // Eight requests may run inside each other; the ninth is refused.
    if (_isRunaway) throw base::BadData("Expressions ask for each other without end");

    const auto* known = cache.Find(expression);
    // If compiling or converting throws, nothing is cached. The local pointer keeps the tree alive
    // while it runs, even if a called function clears the cache.
    const auto compiled =
        known ? *known : std::make_shared<const Operand>(convert(CompileExpression(expression, _functions)));
    if (!known) cache[std::string(expression)] = compiled;

    _runningRequests++;
    // Lowers the count also when a called function throws; otherwise later requests would be
    // refused.
    const Finally ended([this] { _runningRequests--; });
    return compiled->run();
}

}  // namespace Zelk
