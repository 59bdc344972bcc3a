#pragma once

#include "base/OrderedMap.h"
#include "logic/expressions/Callable.h"

namespace Zelk {

// The names through which expressions reach the game. One name may have several signatures.
class FunctionTable {
public:
    using Overloads = std::vector<Callable>;

    // Takes the place of one with the same name and signature.
    void Register(const std::string& identifier, Callable function, bool logErrorOnOverride);
    // Null for a name that nobody has registered.
    const Overloads* Find(std::string_view identifier) const { return _functions.Find(identifier); }

private:
    base::OrderedMap<std::string, Overloads> _functions;
};

}  // namespace Zelk
