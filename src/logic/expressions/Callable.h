#pragma once

#include "base/Enum.h"
#include "base/Text.h"

#include <functional>
#include <memory>
#include <variant>

namespace Zelk {

// A string of the language; null is none. Shared, so that a literal is handed to a call without a copy.
using ExpressionText = std::shared_ptr<const std::string>;
using ExpressionValue = std::variant<std::monostate, int, float, bool, ExpressionText>;

// What a function of the game may take and give. An expression cannot use a result of Int64 or Double.
ENUM(HostType, Void, Int32, Int64, Single, Double, Boolean, String);

struct Signature {
    HostType result;
    std::vector<HostType> parameters;

    bool operator==(const Signature&) const = default;
    std::string ParametersText() const;  // "arg1(String);arg2(Int32)"
};

// A function of the game as an expression calls it. The compiler has seen to it that the arguments fit.
struct Callable {
    static constexpr size_t MostParameters = 2;

    Signature signature;
    std::function<ExpressionValue(const ExpressionValue* arguments)> invoke;

    // From a function or a lambda:  Callable::Of([](std::string_view uid) { return uid.empty(); })
    template <class Function>
    static Callable Of(Function function);
};

}  // namespace Zelk

#include "logic/expressions/Callable.inl"
