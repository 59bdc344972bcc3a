/*
 * Builds the simple nodes of an expression tree: constants, "not" and the conversions to a
 * condition or a number. A node wraps the function of its operand in another one, so a value is
 * computed only when the finished tree runs. Kinds are checked while building, and each wrapper
 * adds one to the height, which HeightAbove limits.
 */
#include "logic/expressions/Operations.h"

#include "base/Error.h"

#include <fmt/core.h>

#include <climits>
#include <cmath>

namespace Zelk::operations {

int HeightAbove(int height) {
    // Constants have height 1, so a sum of 256 of them just fits and one of 257 throws.
    if (height >= Operand::GreatestHeight) throw base::BadData("Expression is nested too deeply");
    return height + 1;
}

int Truncate(float number) {
    // Must come first: NaN fails both comparisons below and would reach the cast, which is
    // undefined for it.
    if (std::isnan(number)) return 0;
    // float(INT_MAX) rounds up to 2147483648, which no int can hold, so the equal case has to be
    // caught as well.
    if (number >= float(INT_MAX)) return INT_MAX;
    return number <= float(INT_MIN) ? INT_MIN : int(number);
}

Operand Constant(TokenType kind, ExpressionValue value) {
    return {kind, [value = std::move(value)] { return value; }};
}

template <class Convert>
static Operand Converted(Operand operand, TokenType kind, Convert convert) {
    return {kind, [run = std::move(operand.run), convert]() -> ExpressionValue { return convert(run()); },
            HeightAbove(operand.height)};
}

// Of an int, a float or a bool; 0 of a call without result.
static float NumberIn(const ExpressionValue& value) {
    if (const int* whole = std::get_if<int>(&value)) return float(*whole);
    if (const bool* truth = std::get_if<bool>(&value)) return *truth ? 1 : 0;
    const float* number = std::get_if<float>(&value);
    return number ? *number : 0;
}

static bool IsNumberOrTruth(TokenType kind) {
    return HasAny(kind, TokenType::intNum | TokenType::floatNum | TokenType::boolean);
}

Operand Not(Operand operand) {
    if (!IsNumberOrTruth(operand.kind)) {
        throw base::BadData(
            fmt::format("Unexpected token type '{}' for operand of the Not unary operator", TokenName(operand.kind)));
    }
    return Converted(std::move(operand), TokenType::boolean, [](const auto& value) { return NumberIn(value) == 0; });
}

Operand ToPredicate(Operand operand) {
    if (operand.kind == TokenType::boolean) return operand;
    // The text is not looked at, and a call that would give it is not made.
    if (operand.kind == TokenType::stringConst) return Constant(TokenType::boolean, false);
    return Converted(std::move(operand), TokenType::boolean, [](const auto& value) { return NumberIn(value) != 0; });
}

Operand ToNumber(Operand operand) {
    if (operand.kind == TokenType::floatNum) return operand;
    if (!IsNumberOrTruth(operand.kind)) {
        throw base::BadData(fmt::format("1Can't convert token '{}' into floatNum", TokenName(operand.kind)));
    }
    // A float holds whole numbers exactly only up to 16777216; 16777217 becomes 16777216.
    return Converted(std::move(operand), TokenType::floatNum, NumberIn);
}

}  // namespace Zelk::operations
