#pragma once

#include "core/context/IContext.h"
#include "logic/expressions/InfixExpressionEvaluator.h"

namespace Zelk {

// Where the game asks the conditions and formulas of its tables:
//
//     if (_expressions->CachedEvaluateExpression(promotion.StartCondition)) …
//
// An expression that fails is logged and counts as false, or 0; so does an empty one, without a word. What expressions
// can name is bound by BOUND_MEMBER.
class LuaManager : public base::Service {
public:
    bool CachedEvaluateExpression(std::string_view expression) { return Ask(expression, "Cached"); }
    // The same under other names in the log: a message's filter, an objective's completion.
    bool EvaluateExpression(std::string_view expression) { return Ask(expression, "NonCached"); }
    bool CachedEvaluateObjective(std::string_view expression) { return Ask(expression, "CachedWParams"); }
    // For a check of the tables: nothing if it fails.
    std::optional<bool> EvaluateExpressionTest(std::string_view expression) { return Try(expression, "EvalTest"); }
    float EvaluateFloat(std::string_view expression);
    // For what is written for its effect: "lives:applyLifeLifter()".
    void Evaluate(std::string_view expression);

    // Starts over, with all bound members answered by the services of that context. Before that no name is known.
    void RegisterManagers(base::Ref<IContext> context);
    // Without a context, expressions compile and cannot run.
    static InfixExpressionEvaluator MakeEvaluator(base::Ref<IContext> context = {});

private:
    bool Ask(std::string_view expression, std::string_view asker) { return Try(expression, asker).value_or(false); }
    std::optional<bool> Try(std::string_view expression, std::string_view asker);

    InfixExpressionEvaluator _evaluator;
};

}  // namespace Zelk
