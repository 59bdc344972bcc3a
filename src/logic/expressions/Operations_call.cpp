/*
 * Turns a call in an expression into an Operand that can be run later. The overload is chosen and
 * its result type fixed while the expression is being built, so a wrong name, count or type throws
 * BadData before anything runs. The argument tokens are translated to host types for that choice,
 * and the host result type is translated back to a token for the caller. Only the returned closure
 * evaluates the arguments and invokes the method.
 */
#include "base/Error.h"
#include "logic/expressions/Operations.h"

#include <fmt/core.h>

#include <algorithm>

namespace Zelk::operations {

namespace {

// Read in both directions, so each token and each host type may stand here only once. Double is
// absent: it can be a parameter that numbers widen to, but a method that returns it makes
// ConvertTypeToToken throw.
constexpr std::pair<TokenType, HostType> valueTypes[] = {{TokenType::intNum, HostType::Int32},
                                                         {TokenType::floatNum, HostType::Single},
                                                         {TokenType::stringConst, HostType::String},
                                                         {TokenType::boolean, HostType::Boolean}};

HostType ConvertTokenToType(const Operand& argument) {
    for (const auto& [kind, type] : valueTypes) {
        if (kind == argument.kind) return type;
    }
    throw base::BadData("Not a value token can't be converted to type. Token: " + TokenName(argument.kind));
}

TokenType ConvertTypeToToken(HostType result) {
    for (const auto& [kind, type] : valueTypes) {
        if (type == result) return kind;
    }
    if (result == HostType::Void) return TokenType::voidToken;
    throw base::BadData("Unexpected retType: " + base::ToText(result));
}

bool IsOrWidensTo(HostType argument, HostType parameter) {
    // An Int32 passes for Single or Double, while a Single passes only for itself or Double, so a
    // fraction is not cut to fit an Int32 parameter.
    if (argument == HostType::Int32) return parameter != HostType::Boolean && parameter != HostType::String;
    return argument == parameter || (argument == HostType::Single && parameter == HostType::Double);
}

// Among several, only an exact fit counts; the only one of its name also takes numbers that can be widened.
const Callable& ChooseOverload(const std::string& identifier, const std::vector<Callable>& overloads,
                               const std::vector<Operand>& arguments) {
    // A wrong count fails here with the expected parameters in the message. Wrong types fall
    // through to the loop below, which cannot match either, and end in the general error.
    if (overloads.size() == 1) {
        const Signature& only = overloads[0].signature;
        if (only.parameters.size() != arguments.size()) {
            throw base::BadData(
                fmt::format("Method '{}' (Invoke) received incorrect arguments count = {}, expected = {} : {});)",
                            identifier, arguments.size(), only.parameters.size(), only.ParametersText()));
        }
        if (std::ranges::equal(arguments, only.parameters, IsOrWidensTo, ConvertTokenToType)) return overloads[0];
    }
    for (const Callable& overload : overloads) {
        // Both ranges know their size, so an overload with another count is passed over before any
        // argument is converted.
        if (std::ranges::equal(arguments, overload.signature.parameters, {}, ConvertTokenToType)) return overload;
    }
    throw base::BadData(fmt::format("Could't find method '{}' with required signature (arguments count={})", identifier,
                                    arguments.size()));
}

}  // namespace

Operand Call(const std::string& identifier, const std::vector<Callable>& overloads, std::vector<Operand> arguments) {
    const Callable& callable = ChooseOverload(identifier, overloads, arguments);
    int height = 0;
    // Has to come before the arguments are moved into the closure, which leaves the vector empty.
    // Without arguments the height stays 0.
    for (const Operand& argument : arguments) height = std::max(height, argument.height);
    // The values lie on the stack, so a call may lead to the very expression that it stands in.
    auto run = [invoke = callable.invoke, arguments = std::move(arguments)] {
        // The number of arguments equals that of the chosen signature, so a signature must not
        // have more than MostParameters.
        ExpressionValue values[Callable::MostParameters];
        // Runs the last argument first: for three arguments the order is 2, 1, 0, yet each value
        // lands at its own index. Testing before the decrement keeps the unsigned index from
        // wrapping when there are none.
        for (size_t i = arguments.size(); i-- > 0;) values[i] = arguments[i].run();
        return invoke(values);
    };
    return {ConvertTypeToToken(callable.signature.result), std::move(run), HeightAbove(height)};
}

}  // namespace Zelk::operations
