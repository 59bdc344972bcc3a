// Conditions and formulas, as tables from a server bring them.
#include "Fuzz.h"

#include "logic/expressions/InfixExpressionEvaluator.h"

using namespace Zelk;

// Besides common conditions, the seeds hold edge cases: a sum beyond 32 bits, a division by 0, a
// missing text and a nested evaluation.
std::vector<std::string> fuzz::Seeds() {
    return {"p.Wins >= 3 and p:Has('x') OR not p.Payer", "(2147483647 + 1) / (0 - 1) * 2 ^ 31.5 == p:Sum(1, 2.5 / 0)",
            "p.Name + \"a\" < 'b' || !(p.None != '') && TRUE", "p:Lift(p:Sum(p.Wins * 1, (1 + 0)) > 2) = p:Lift()",
            "p:Ask('p:Ask(\"1\")') <= p.Long"};
}

static void Bind(InfixExpressionEvaluator& evaluator) {
    const auto bind = [&](const char* name, auto function) {
        evaluator.RegisterExternalFunction(name, Callable::Of(function));
    };
    bind("p.Wins", [] { return 3; });
    bind("p.Payer", [] { return false; });
    bind("p.Long", [] { return int64_t(1); });
    bind("p.Name", [] { return std::string("Pip"); });
    bind("p.None", [] { return base::Text(); });
    bind("p:Has", [](std::string_view uid) { return uid == "x"; });
    bind("p:Sum", [](int64_t a, float b) { return float(a) + b; });
    // One name with two forms, one without argument or result and one that takes a bool. The seeds
    // call both.
    bind("p:Lift", [] {});
    bind("p:Lift", [](bool high) { return high; });
    // Evaluates its text with the evaluator that is already running, so an evaluation can start
    // inside another.
    bind("p:Ask", [&evaluator](const std::string& text) { return evaluator.EvaluateFloatExpression(text); });
}

void fuzz::Feed(std::string_view bytes) {
    InfixExpressionEvaluator evaluator;
    Bind(evaluator);
    const bool truth = evaluator.EvaluatePredicate(bytes);
    // The second call finds the expression already parsed, and must agree with the first.
    Expect(truth == evaluator.EvaluatePredicate(bytes), "the cached form answers the same");
    Expect(truth == (evaluator.EvaluateFloatExpression(bytes) != 0), "a number is true unless it is 0");
}
