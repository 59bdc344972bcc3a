#pragma once

#include "logic/expressions/Callable.h"
#include "logic/expressions/TokenType.h"

namespace Zelk {

// A compiled part of an expression. Its kind is settled while compiling, and its function gives no other.
struct Operand {
    // Running and destroying a tree both recurse, and expressions come from servers.
    static constexpr int GreatestHeight = 256;

    TokenType kind;
    std::function<ExpressionValue()> run;
    int height = 1;
};

// How operands are put together. Nothing is evaluated here; kinds that do not fit throw BadData.
namespace operations {

Operand Constant(TokenType kind, ExpressionValue value);
Operand Not(Operand operand);
Operand Binary(TokenType operation, Operand a, Operand b);
// The arguments in the order in which they are written. They are evaluated from the last to the first.
Operand Call(const std::string& identifier, const std::vector<Callable>& overloads, std::vector<Operand> arguments);
Operand ToPredicate(Operand operand);
Operand ToNumber(Operand operand);

// Drops the fraction. What lies beyond the range of int gives its nearest end, and what is no number 0.
int Truncate(float number);
// The height of a node over operands of that height.
int HeightAbove(int height);

}  // namespace operations

}  // namespace Zelk
