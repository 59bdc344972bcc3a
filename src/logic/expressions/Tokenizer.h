#pragma once

#include "logic/expressions/TokenType.h"

namespace Zelk {

struct ExpressionToken {
    TokenType kind;
    std::string text;  // of a string, without its quotes
};

// Cuts an expression in one pass. Throws BadData for what is no token.
std::vector<ExpressionToken> ParseExpressionIntoTokensList(std::string_view expression);

}  // namespace Zelk
