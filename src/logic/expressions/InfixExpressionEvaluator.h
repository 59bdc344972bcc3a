#pragma once

#include "logic/expressions/FunctionTable.h"

namespace Zelk {

// Answers conditions and formulas such as `player.WinStreak >= 3 and player:HasPurchased('x')`. Each text is compiled
// once; its calls are made anew at every request. A text that does not compile throws BadData each time it is asked
// for, and what a called function throws passes through. The game asks through LuaManager, which catches both.
class InfixExpressionEvaluator {
public:
    // An empty text is false, or 0.
    bool EvaluatePredicate(std::string_view expression);
    float EvaluateFloatExpression(std::string_view expression);
    void ClearCachedExpressions();

    // What is compiled already keeps the functions that it was compiled with.
    void RegisterExternalFunction(const std::string& identifier, Callable function, bool logErrorOnOverride = true) {
        _functions.Register(identifier, std::move(function), logErrorOnOverride);
    }
    const FunctionTable& Functions() const { return _functions; }

private:
    // Shared, since a called function may ask for other expressions or clear the cache.
    using Cache = base::OrderedMap<std::string, std::shared_ptr<const struct Operand>>;

    ExpressionValue Evaluate(std::string_view expression, Cache& cache, Operand (*convert)(Operand));

    FunctionTable _functions;
    Cache _compiledBoolExpressions, _compiledFloatExpressions;
    int _runningRequests = 0;
    bool _isRunaway = false;
};

}  // namespace Zelk
