#pragma once

#include "base/Enum.h"

namespace Zelk {

// The kinds of tokens and of values. Several together are what an unfinished token may still become.
// `or_`, `and_` and `not_` are written without the underscore in messages.
// clang-format off
ENUM(TokenType,
     none = 0, parenthesisOpen = 0x1, parenthesisClose = 0x2, add = 0x4, sub = 0x8, or_ = 0x10, and_ = 0x20,
     mult = 0x40, div = 0x80, pow = 0x100, not_ = 0x200, moreThan = 0x800, lessThan = 0x1000, moreOrEqual = 0x2000,
     lessOrEqual = 0x4000, equal = 0x8000, intNum = 0x10000, floatNum = 0x20000, stringConst = 0x40000,
     methodCall = 0x80000, coma = 0x100000, boolean = 0x200000, voidToken = 0x400000, notEqual = 0x800000,
     trueConst = 0x1000000, falseConst = 0x2000000);
// clang-format on
FLAGS(TokenType);

// "add", or "intNum, floatNum" for several.
std::string TokenName(TokenType kinds);

}  // namespace Zelk
