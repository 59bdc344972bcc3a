#pragma once

#include "logic/expressions/FunctionTable.h"
#include "logic/expressions/Operations.h"

namespace Zelk {

// Turns the text into a tree of functions, of which it calls none. Throws BadData with what is wrong.
Operand CompileExpression(std::string_view expression, const FunctionTable& functions);

}  // namespace Zelk
