#pragma once

#include "base/Describe.h"

#include <algorithm>
#include <functional>

// What data names is looked up once and then called like any function:
//
//     auto hasPurchased = BindMethod<bool(std::string)>(player, "HasPurchased");
//     auto isPayer = BindProperty<bool>(player, "IsPayer");
//     if (hasPurchased && hasPurchased("starter")) …
//
// The object may be given as a described interface, and then only what that describes can be reached. The result is
// empty if nothing has that name and exactly that signature. It must not outlive the object.
namespace base {

namespace detail {

template <class Signature>
struct Binder;

template <class R, class... P>
struct Binder<R(P...)> {
    static bool Fits(const Member& method) {
        const std::vector<const Type*> wanted{&TypeOf<P>()...};
        if (!std::ranges::equal(wanted, method.parameters, [](auto* a, auto* b) { return *a == *b; })) return false;
        if constexpr (std::is_void_v<R>) {
            return !method.type;
        } else {
            return method.type && *method.type == TypeOf<R>();
        }
    }

    static std::function<R(P...)> Bind(const Member& method, void* object) {
        return [&method, object](std::remove_cvref_t<P>... values) {
            void* const arguments[] = {&values..., nullptr};
            if constexpr (std::is_void_v<R>) {
                method.Call(object, arguments, nullptr);
            } else {
                R result{};
                method.Call(object, arguments, &result);
                return result;
            }
        };
    }
};

}  // namespace detail

template <class Signature, class T>
std::function<Signature> BindMethod(T& object, std::string_view name) {
    for (const Member* method : ClassOf<T>().FindMethods(name)) {
        if (detail::Binder<Signature>::Fits(*method)) return detail::Binder<Signature>::Bind(*method, &object);
    }
    return nullptr;
}

// A field will do as well.
template <class R, class T>
std::function<R()> BindProperty(const T& object, std::string_view name) {
    const Member* member = ClassOf<T>().Find(name);
    if (!member || *member->type != TypeOf<R>()) return nullptr;
    return [member, &object] {
        R value{};
        member->Get(&object, &value);
        return value;
    };
}

}  // namespace base
