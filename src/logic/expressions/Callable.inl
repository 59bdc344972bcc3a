// How C++ types become those of the expression language; a part of Callable.h.

namespace Zelk::callables {

template <class Declared, class T = std::remove_cvref_t<Declared>>
constexpr HostType HostTypeOf() {
    if constexpr (std::is_void_v<T>) {
        return HostType::Void;
    } else if constexpr (std::is_same_v<T, bool>) {
        return HostType::Boolean;
    } else if constexpr (std::is_same_v<T, int>) {
        return HostType::Int32;
    } else if constexpr (std::is_same_v<T, int64_t>) {
        return HostType::Int64;
    } else if constexpr (std::is_same_v<T, float>) {
        return HostType::Single;
    } else if constexpr (std::is_same_v<T, double>) {
        return HostType::Double;
    } else {
        static_assert(std::is_constructible_v<base::Text, T>, "expressions know only numbers, bool and strings");
        return HostType::String;
    }
}

template <class Parameter, class T = std::remove_cvref_t<Parameter>>
decltype(auto) ArgumentFrom(const ExpressionValue& value) {
    if constexpr (HostTypeOf<T>() == HostType::String) {
        static const std::string none;
        const ExpressionText& text = std::get<ExpressionText>(value);
        return text ? *text : none;
    } else if constexpr (std::is_same_v<T, bool>) {
        return bool(std::get<bool>(value));
    } else {
        return std::holds_alternative<int>(value) ? T(std::get<int>(value)) : T(std::get<float>(value));
    }
}

template <class T>
ExpressionValue ValueFrom(T result) {
    if constexpr (HostTypeOf<T>() == HostType::String) {
        base::Text text(std::move(result));
        return text ? std::make_shared<const std::string>(std::move(*text)) : ExpressionText();
    } else if constexpr (HostTypeOf<T>() == HostType::Int64 || HostTypeOf<T>() == HostType::Double) {
        return {};  // no call of such a function compiles
    } else {
        return result;
    }
}

template <class Result, class... Parameters>
struct Typed {
    static_assert(sizeof...(Parameters) <= Callable::MostParameters, "expressions pass two arguments at most");

    static Signature Describe() { return {HostTypeOf<Result>(), {HostTypeOf<Parameters>()...}}; }

    template <class Function>
    static Callable Wrap(Function function) {
        return {Describe(), [function](const ExpressionValue* arguments) mutable {
                    return Call(function, arguments, std::index_sequence_for<Parameters...>());
                }};
    }

    template <class Function, size_t... Index>
    static ExpressionValue Call(Function& function, [[maybe_unused]] const ExpressionValue* arguments,
                                std::index_sequence<Index...>) {
        if constexpr (std::is_void_v<Result>) {
            function(ArgumentFrom<Parameters>(arguments[Index])...);
            return {};
        } else {
            return ValueFrom(function(ArgumentFrom<Parameters>(arguments[Index])...));
        }
    }
};

template <class Result, class... Parameters>
Typed<Result, Parameters...> TypedAs(std::function<Result(Parameters...)>);

}  // namespace Zelk::callables

template <class Function>
Zelk::Callable Zelk::Callable::Of(Function function) {
    return decltype(callables::TypedAs(std::function(function)))::Wrap(function);
}
