/*
 * Keeps a list of overloads for each name, in which a function replaces one of equal signature and
 * is otherwise added.
 */
#include "logic/expressions/FunctionTable.h"

#include "base/Log.h"

#include <algorithm>

namespace Zelk {

std::string Signature::ParametersText() const {
    std::string text;
    for (size_t i = 0; i < parameters.size(); i++) {
        text += fmt::format("{}arg{}({})", i ? ";" : "", i + 1, base::NameOf(parameters[i]));
    }
    return text;
}

void FunctionTable::Register(const std::string& identifier, Callable function, bool logErrorOnOverride) {
    Overloads& overloads = _functions[identifier];
    // The signature includes the result, so two functions that differ only in what they return
    // stand side by side.
    const auto same = std::ranges::find(overloads, function.signature, &Callable::signature);
    if (same == overloads.end()) return overloads.push_back(std::move(function));
    if (logErrorOnOverride) {
        base::LogError("Already registered function '{}'. This function will be overwritten", identifier);
    }
    *same = std::move(function);
}

}  // namespace Zelk
