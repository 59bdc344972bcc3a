/*
 * Fills an evaluator with the bound members of the registry and keeps the exceptions of
 * expressions from reaching the callers. GameObjectsBinder calls RegisterManagers when its context
 * is initialized, which connects the names to the services there. The methods that answer true or
 * false go through Try, while EvaluateFloat and Evaluate catch for themselves.
 */
#include "logic/bindings/LuaManager.h"

#include "core/context/Services.h"
#include "logic/bindings/BoundMember.h"

namespace Zelk {

// The manager is there from the start of the game; the objects that it binds come with the player.
class GameObjectsBinder : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { context.Resolve<LuaManager>()->RegisterManagers(&context); }
};

SERVICE(LuaManager);
SERVICE(GameObjectsBinder).After("ILockManager");

static void LogFailedExpression(std::string_view asker, const std::exception& error, std::string_view expression) {
    base::LogError("#EVAL0#{}: Exception: {}\nexpr={}", asker, error.what(), expression);
}

InfixExpressionEvaluator LuaManager::MakeEvaluator(base::Ref<IContext> context) {
    InfixExpressionEvaluator evaluator;
    for (const auto& [key, order, member] : base::Registry<BoundMember>::All()) {
        evaluator.RegisterExternalFunction(member.name, member.bind(context));
    }
    return evaluator;
}

// Replaces the whole evaluator, so no binding to an earlier context is left in it.
void LuaManager::RegisterManagers(base::Ref<IContext> context) { _evaluator = MakeEvaluator(std::move(context)); }

std::optional<bool> LuaManager::Try(std::string_view expression, std::string_view asker) {
    try {
        return _evaluator.EvaluatePredicate(expression);
    } catch (const std::exception& error) {
        LogFailedExpression(asker, error, expression);
        // Empty and not false, so that EvaluateExpressionTest can tell a failed expression from
        // one that is untrue.
        return {};
    }
}

float LuaManager::EvaluateFloat(std::string_view expression) {
    try {
        return _evaluator.EvaluateFloatExpression(expression);
    } catch (const std::exception& error) {
        LogFailedExpression("Float", error, expression);
        return 0;
    }
}

void LuaManager::Evaluate(std::string_view expression) {
    try {
        // The result is dropped, as only the effect is wanted.
        _evaluator.EvaluatePredicate(expression);
    } catch (const std::exception& error) {
        base::LogError("#EVAL0#Void: exception on eval expression '{}': {}", expression, error.what());
    }
}

}  // namespace Zelk
