#pragma once

#include "base/OrderedMap.h"
#include "base/Type.h"

#include <span>
#include <vector>

// Describes a class to everything that works on data: records, JSON, view templates, clip events, overrides,
// expressions, logs and tests. Only what is described can be touched by data from outside.
//
//     struct Pack : Offer {                 DESCRIBE(Pack,
//         DESCRIBED;                            BASE(Offer),            also what Offer describes
//         std::string Uid;                      FIELD(1, Uid),          with its number on the wire …
//         float scale = 1;                      FIELD(scale),           … or without one
//         bool IsFree() const;                  PROPERTY(IsFree),       settable if there is a SetIsFree
//         void Open(int times);                 METHOD(Open))           an overloaded one: METHOD(Open, void(int))
//     };
//
// A record that travels inside its base record says under which number: BASE(Offer, 101). See Record.h.
#define DESCRIBED                                 \
    static const ::base::Class& DescribedClass(); \
    friend struct ::base::Access

#define DESCRIBE(Name, ...)                                                                   \
    const ::base::Class& Name::DescribedClass() {                                             \
        using Self [[maybe_unused]] = Name;                                                   \
        static const ::base::Member members[] = {__VA_ARGS__ __VA_OPT__(, )::base::Member{}}; \
        static const ::base::Class described(#Name, ::base::TypeOf<Name>(), members,          \
                                             ::base::detail::CreatorOf<Name>());              \
        return described;                                                                     \
    }                                                                                         \
    [[maybe_unused]] static const bool DESCRIBE_JOIN_(described_, __COUNTER__) =              \
        ::base::detail::Register(&::base::Access::ClassOf<Name>)
#define DESCRIBE_JOIN_(a, b) DESCRIBE_JOIN2_(a, b)
#define DESCRIBE_JOIN2_(a, b) a##b

#define DESCRIBE_PICK_(one, two, name, ...) name
#define FIELD(...) DESCRIBE_PICK_(__VA_ARGS__, FIELD_2_, FIELD_1_)(__VA_ARGS__)
#define FIELD_1_(name) FIELD_2_(0, name)
#define FIELD_2_(number, name) ::base::detail::Field<decltype(Self::name)>(#name, number, offsetof(Self, name))
#define BASE(...) DESCRIBE_PICK_(__VA_ARGS__, BASE_2_, BASE_1_)(__VA_ARGS__)
#define BASE_1_(name) BASE_2_(name, 0)
#define BASE_2_(name, number) ::base::detail::Base<Self, name>(number)
#define METHOD(...) DESCRIBE_PICK_(__VA_ARGS__, METHOD_2_, METHOD_1_)(__VA_ARGS__)
#define METHOD_1_(name) ::base::detail::MethodMember<Self, &Self::name>(#name)
#define METHOD_2_(name, signature) \
    ::base::detail::MethodMember<Self, ::base::detail::PickMethod<signature>::Of(&Self::name)>(#name)
#define PROPERTY(name)                                                                                  \
    ::base::detail::Property<Self, std::remove_cvref_t<decltype(std::declval<Self&>().name())>>(        \
        #name,                                                                                          \
        [](const void* self, void* value) {                                                             \
            using Result = std::remove_cvref_t<decltype(std::declval<Self&>().name())>;                 \
            *static_cast<Result*>(value) = const_cast<Self*>(static_cast<const Self*>(self))->name();   \
        },                                                                                              \
        [](auto* self) {                                                                                \
            using Object = std::remove_pointer_t<decltype(self)>;                                       \
            using Result = std::remove_cvref_t<decltype(std::declval<Object&>().name())>;               \
            using Setter = void (*)(void*, const void*);                                                \
            if constexpr (requires(Object& object, const Result& value) { object.Set##name(value); }) { \
                return Setter([](void* at, const void* value) {                                         \
                    static_cast<Object*>(at)->Set##name(*static_cast<const Result*>(value));            \
                });                                                                                     \
            } else {                                                                                    \
                return Setter(nullptr);                                                                 \
            }                                                                                           \
        }(static_cast<Self*>(nullptr)))

namespace base {

// One line of a description.
struct Member {
    enum class What : uint8_t { End, Field, Property, Method, Base };

    What what = What::End;
    const char* name = "";
    int number = 0;              // on the wire
    const Type* type = nullptr;  // of a field or property; what a method returns, or null
    size_t offset = 0;           // of the field, or of the class that has the method, in the object
    const char* mark = "";       // a word for those who look for marked fields
    bool isPairs = false;        // a map whose entries travel as whole pairs

    void (*get)(const void* self, void* value) = nullptr;
    void (*set)(void* self, const void* value) = nullptr;
    std::span<const Type* const> parameters;
    void (*call)(void* self, void* const* arguments, void* result) = nullptr;
    const Class& (*base)() = nullptr;

    constexpr Member Pairs() const {
        Member pairs = *this;
        pairs.isPairs = true;
        return pairs;
    }
    constexpr Member Marked(const char* word) const {
        Member marked = *this;
        marked.mark = word;
        return marked;
    }
    // What data calls it, where that differs: PROPERTY(AnchorMin).Named("anchorMin").
    constexpr Member Named(const char* other) const {
        Member named = *this;
        named.name = other;
        return named;
    }

    void* At(void* object) const { return static_cast<char*>(object) + offset; }
    const void* At(const void* object) const { return static_cast<const char*>(object) + offset; }
    // Fields and properties alike, by value.
    void Get(const void* object, void* value) const;
    bool Set(void* object, const void* value) const;  // false: it can only be read
    void Call(void* object, void* const* arguments, void* result) const { call(At(object), arguments, result); }
};

class Class {
public:
    struct Creator {
        void* (*create)() = nullptr;  // null for an interface
        void (*destroy)(void*) = nullptr;
    };

    Class(std::string_view name, const Type& type, const Member* members, Creator creator);

    std::string_view Name() const { return _name; }  // without its namespace
    std::string FullName() const { return type.Name(); }

    // The fields that the class itself declares, in order: what a record writes.
    const std::vector<Member>& OwnFields() const { return _ownFields; }
    // Everything, its bases' first. All offsets count from the start of the object of this class.
    const std::vector<Member>& Members() const { return _members; }
    const Member* Find(std::string_view name) const;  // a field or property
    const Member* FindField(int number) const;        // an own field by its number on the wire
    std::vector<const Member*> FindMethods(std::string_view name) const;

    bool Is(const Class& other) const;  // the same, or one of its bases
    // The first base, and the number under which it holds this class on the wire.
    const Class* Base() const { return _base; }
    int NumberInBase() const { return _numberInBase; }
    const Class* Sub(int number) const;
    // The address of a part of the object: that of one of its bases.
    void* As(const Class& base, void* object) const;

    const Type& type;
    const Creator creator;

private:
    std::string_view _name;
    std::vector<Member> _members, _ownFields;
    OrderedMap<std::string_view, uint32_t> _byName;
    const Class* _base = nullptr;
    int _numberInBase = 0;
};

template <class T>
const Class& ClassOf() {
    return Access::ClassOf<T>();
}
// The class of an object as it really is; null if that is not described.
const Class* FindClass(const std::type_info& type);
template <class T>
const Class* ClassOfObject(const T& object) {
    return FindClass(typeid(object));
}
// By its name, with or without namespaces ("Zelk::Hud", "Hud"). Null if there is none; an error if there are several.
const Class* FindClass(std::string_view name);
// All that can be made and are a T, in the order of their names.
std::vector<const Class*> ClassesOf(const Class& base);

template <class T>
std::unique_ptr<T> Create(const Class& made) {
    if (!made.creator.create) throw BadCall("an interface cannot be created: " + made.FullName());
    void* object = made.creator.create();
    if (void* as = made.As(ClassOf<T>(), object)) return std::unique_ptr<T>(static_cast<T*>(as));
    made.creator.destroy(object);
    throw BadCall(made.FullName() + " is no " + ClassOf<T>().FullName());
}

namespace detail {

bool Register(const Class& (*described)());

template <class T>
constexpr Class::Creator CreatorOf() {
    if constexpr (std::is_default_constructible_v<T>) {
        return {[]() -> void* { return new T(); }, [](void* object) { delete static_cast<T*>(object); }};
    } else {
        return {};
    }
}

template <class T>
constexpr Member Field(const char* name, int number, size_t offset) {
    return {.what = Member::What::Field, .name = name, .number = number, .type = &type<T>, .offset = offset};
}

template <class Self, class Parent>
Member Base(int number) {
    static_assert(std::is_base_of_v<Parent, Self>, "this is no base of the class");
    // Any address will do to see how far apart the two are; nothing is read there.
    auto* self = reinterpret_cast<Self*>(uintptr_t(4096));
    size_t offset = reinterpret_cast<char*>(static_cast<Parent*>(self)) - reinterpret_cast<char*>(self);
    return {.what = Member::What::Base, .number = number, .offset = offset, .base = &Access::ClassOf<Parent>};
}

template <class Self, class T>
constexpr Member Property(const char* name, void (*get)(const void*, void*), void (*set)(void*, const void*)) {
    return {.what = Member::What::Property, .name = name, .type = &type<T>, .get = get, .set = set};
}

template <class Signature>
struct PickMethod;
template <class R, class... P>
struct PickMethod<R(P...)> {
    template <class C>
    static constexpr auto Of(R (C::*method)(P...)) {
        return method;
    }
    template <class C>
    static constexpr auto Of(R (C::*method)(P...) const) {
        return method;
    }
};
template <class... P>
inline constexpr const Type* parameterTypes[] = {&type<std::remove_cvref_t<P>>..., nullptr};

// The method may be one of a base of Self, Owner, which need not stand at the start of the object.
template <class Self, class Owner, auto M, class R, class... P>
constexpr Member BindMethod(const char* name) {
    Member member{.what = Member::What::Method, .name = name};
    member.parameters = std::span<const Type* const>(parameterTypes<P...>, sizeof...(P));
    if constexpr (!std::is_void_v<R>) member.type = &type<std::remove_cvref_t<R>>;
    member.call = [](void* self, void* const* arguments, void* result) {
        auto call = [&]<size_t... I>(std::index_sequence<I...>) -> R {
            Owner* owner = static_cast<Self*>(self);
            return (owner->*M)(*static_cast<std::remove_cvref_t<P>*>(arguments[I])...);
        };
        if constexpr (std::is_void_v<R>) {
            call(std::index_sequence_for<P...>());
        } else {
            *static_cast<std::remove_cvref_t<R>*>(result) = call(std::index_sequence_for<P...>());
        }
    };
    return member;
}
template <class Self, auto M, class C, class R, class... P>
constexpr Member BindAny(const char* name, R (C::*)(P...)) {
    return BindMethod<Self, C, M, R, P...>(name);
}
template <class Self, auto M, class C, class R, class... P>
constexpr Member BindAny(const char* name, R (C::*)(P...) const) {
    return BindMethod<Self, C, M, R, P...>(name);
}
template <class Self, auto M>
constexpr Member MethodMember(const char* name) {
    return BindAny<Self, M>(name, M);
}

}  // namespace detail

}  // namespace base
