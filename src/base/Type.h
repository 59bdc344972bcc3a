#pragma once

#include "base/Enum.h"
#include "base/Object.h"
#include "base/Text.h"

#include <cstddef>
#include <optional>
#include <string>
#include <typeinfo>

namespace base {

class Class;
const Class* FindClass(const std::type_info& type);

// What kind of thing a type is, for code that reads and writes values without knowing their types.
enum class Kind : uint8_t {
    Bool,
    Integer,    // of any width, signed or not
    Real,       // float or double
    String,     // std::string
    Enum,       // declared with ENUM
    Class,      // a DESCRIBED class
    List,       // a vector or a set
    Map,        // anything with keys and values
    Optional,   // std::optional, Text
    Pointer,    // an owning pointer, perhaps to a subclass
    Reference,  // a Ref: to something that stands elsewhere
    Value,      // something small that is written as one text: see ValueText
};

// One C++ type as data. All of these are constants; TypeOf<T>() finds them.
struct Type {
    Kind kind;
    bool isSigned = false;
    bool isFrozen = false;  // cannot be made or copied: an interface, say
    uint32_t size;
    uint32_t alignment;
    const std::type_info* cpp;

    void (*construct)(void* at) = nullptr;
    void (*destroy)(void* at) = nullptr;
    void (*copy)(void* to, const void* from) = nullptr;  // null for classes that own more than plain data

    const Type* element = nullptr;  // of a List, Optional or Pointer; the values of a Map
    const Type* key = nullptr;      // of a Map

    const Class& (*described)() = nullptr;             // Class
    const Enumeration& (*enumeration)() = nullptr;     // Enum
    size_t (*count)(const void* container) = nullptr;  // List, Map
    void (*clear)(void* container) = nullptr;
    // Calls visit for each element; a List has no keys.
    void (*each)(const void* container, void* context,
                 void (*visit)(void* context, const void* key, const void* element)) = nullptr;
    // Moves the element in; a key that is there already takes the new value.
    void (*insert)(void* container, void* key, void* element) = nullptr;
    void* (*append)(void* list) = nullptr;  // a new element at the end of a List, in place; null for sets

    void* (*get)(const void* holder) = nullptr;            // Optional, Pointer: what it holds, or null
    void* (*make)(void* holder) = nullptr;                 // … a new one
    void (*reset)(void* holder) = nullptr;                 // … nothing
    void (*adopt)(void* holder, void* element) = nullptr;  // Pointer: takes over one made with new

    const Class* (*dynamic)(const void* holder) = nullptr;  // Pointer to a base class: the class of what it holds …
    const void* (*whole)(const void* holder) = nullptr;     // … and where that begins

    Object* (*target)(const void* reference) = nullptr;          // Reference
    bool (*refer)(void* reference, Object* object) = nullptr;    // false: the object is not of that type
    bool (*read)(std::string_view text, void* value) = nullptr;  // Value; false: not such a text
    std::string (*write)(const void* value) = nullptr;

    std::string Name() const;
    int64_t Integer(const void* value) const;  // Bool, Integer, Enum; an unsigned 64-bit one as its bits
    void SetInteger(void* value, int64_t integer) const;
    double Real(const void* value) const;
    void SetReal(void* value, double real) const;

    template <class F>
    void Each(const void* container, F visit) const {
        each(container, &visit,
             [](void* context, const void* key, const void* element) { (*static_cast<F*>(context))(key, element); });
    }
    bool operator==(const Type& other) const { return this == &other || *cpp == *other.cpp; }
};

// Room for one value of a type that is known only now.
class Value {
public:
    explicit Value(const Type& type) : _type(type), _at(::operator new(type.size, std::align_val_t(type.alignment))) {
        type.construct(_at);
    }
    Value(const Value&) = delete;
    ~Value() {
        _type.destroy(_at);
        ::operator delete(_at, std::align_val_t(_type.alignment));
    }
    const Type& GetType() const { return _type; }
    void* At() const { return _at; }
    template <class T>
    T& As() const {
        return *static_cast<T*>(_at);
    }

private:
    const Type& _type;
    void* _at;
};

// Specialise this to have a type written as one text in data:
//     template <> struct base::ValueText<Color> {
//         static bool Read(std::string_view text, Color& color);
//         static std::string Write(const Color& color);
//     };
template <class T>
struct ValueText;

// Lets the description of a class see its private members.
struct Access {
    template <class T>
    static const Class& ClassOf() {
        return T::DescribedClass();
    }
    template <class T>
    static constexpr bool IsDescribed = requires { T::DescribedClass(); };
};

namespace detail {

template <class T>
constexpr Type BuildType();

template <class T>
inline constexpr Type type = BuildType<T>();

template <class T>
concept IsValueText = requires(std::string_view text, T& value) { ValueText<T>::Read(text, value); };
template <class T>
concept IsMap = requires { typename T::mapped_type; };
template <class T>
concept IsList = requires(T& list) {
    typename T::value_type;
    list.push_back(std::declval<typename T::value_type>());
};
template <class T>
concept IsSet = requires(T& set) {
    typename T::key_type;
    set.insert(std::declval<typename T::value_type>());
};
template <class T>
struct Holder;
template <class T>
struct Holder<std::optional<T>> {
    using Element = T;
    static constexpr Kind kind = Kind::Optional;
};
template <>
struct Holder<Text> : Holder<std::optional<std::string>> {};
template <class T>
struct Holder<std::unique_ptr<T>> {
    using Element = T;
    static constexpr Kind kind = Kind::Pointer;
};
template <class T>
struct Holder<std::shared_ptr<T>> {
    using Element = std::remove_const_t<T>;
    static constexpr Kind kind = Kind::Pointer;
};
template <class T>
concept IsHolder = requires { typename Holder<T>::Element; };
template <class T>
struct RefTarget;
template <class T>
struct RefTarget<Ref<T>> {
    using Element = T;
};
template <class T>
concept IsRef = requires { typename RefTarget<T>::Element; };

template <class T>
constexpr bool IsShared = false;
template <class T>
constexpr bool IsShared<std::shared_ptr<T>> = true;

// A vector of what cannot be copied still claims that it can, so look inside.
template <class T>
constexpr bool IsCopyable() {
    if constexpr (IsMap<T>) {
        return IsCopyable<typename T::mapped_type>();
    } else if constexpr (std::is_same_v<T, std::string> || IsValueText<T> || IsRef<T>) {
        return true;
    } else if constexpr (IsShared<T>) {
        return true;
    } else if constexpr (IsHolder<T>) {
        return std::is_copy_assignable_v<T> && IsCopyable<typename Holder<T>::Element>();
    } else if constexpr (IsList<T> || IsSet<T>) {
        return IsCopyable<std::remove_const_t<typename T::value_type>>();
    } else {
        return std::is_trivially_copyable_v<T>;
    }
}

template <class T>
constexpr void BuildContainer(Type& type) {
    type.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    type.clear = [](void* list) { static_cast<T*>(list)->clear(); };
    if constexpr (IsMap<T>) {
        type.kind = Kind::Map;
        type.key = &detail::type<typename T::key_type>;
        type.element = &detail::type<typename T::mapped_type>;
        type.each = [](const void* map, void* context, void (*visit)(void*, const void*, const void*)) {
            for (const auto& [key, value] : *static_cast<const T*>(map)) visit(context, &key, &value);
        };
        type.insert = [](void* map, void* key, void* element) {
            static_cast<T*>(map)->insert_or_assign(std::move(*static_cast<typename T::key_type*>(key)),
                                                   std::move(*static_cast<typename T::mapped_type*>(element)));
        };
    } else {
        using Element = std::remove_const_t<typename T::value_type>;
        type.kind = Kind::List;
        type.element = &detail::type<Element>;
        type.each = [](const void* list, void* context, void (*visit)(void*, const void*, const void*)) {
            for (const Element& element : *static_cast<const T*>(list)) visit(context, nullptr, &element);
        };
        if constexpr (IsList<T> && std::is_default_constructible_v<Element> && !std::is_same_v<Element, bool>) {
            type.append = [](void* list) -> void* { return &static_cast<T*>(list)->emplace_back(); };
        }
        type.insert = [](void* list, void*, void* element) {
            if constexpr (IsList<T>) {
                static_cast<T*>(list)->push_back(std::move(*static_cast<Element*>(element)));
            } else {
                static_cast<T*>(list)->insert(std::move(*static_cast<Element*>(element)));
            }
        };
    }
}

template <class T>
constexpr void BuildHolder(Type& type) {
    using Element = typename Holder<T>::Element;
    type.kind = Holder<T>::kind;
    type.element = &detail::type<Element>;
    type.get = [](const void* at) -> void* {
        const T& holder = *static_cast<const T*>(at);
        return holder ? const_cast<Element*>(&*holder) : nullptr;
    };
    type.reset = [](void* at) { static_cast<T*>(at)->reset(); };
    if constexpr (Holder<T>::kind == Kind::Optional) {
        type.make = [](void* at) -> void* { return &static_cast<T*>(at)->emplace(); };
    } else {
        type.adopt = [](void* at, void* element) { static_cast<T*>(at)->reset(static_cast<Element*>(element)); };
        if constexpr (std::is_polymorphic_v<Element>) {
            type.dynamic = [](const void* at) { return FindClass(typeid(**static_cast<const T*>(at))); };
            type.whole = [](const void* at) -> const void* {
                return dynamic_cast<const void*>(&**static_cast<const T*>(at));
            };
        }
        if constexpr (std::is_default_constructible_v<Element>) {
            type.make = [](void* at) -> void* {
                auto* element = new Element;
                static_cast<T*>(at)->reset(element);
                return element;
            };
        }
    }
}

template <class T>
constexpr Type BuildType() {
    Type type{.kind = Kind::Class, .size = sizeof(T), .alignment = alignof(T), .cpp = &typeid(T)};
    if constexpr (std::is_default_constructible_v<T>) {
        type.construct = [](void* at) { new (at) T(); };
        type.destroy = [](void* at) { static_cast<T*>(at)->~T(); };
    } else {
        type.isFrozen = true;
    }
    if constexpr (IsCopyable<T>()) {
        type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    }

    if constexpr (std::is_same_v<T, bool>) {
        type.kind = Kind::Bool;
    } else if constexpr (std::is_integral_v<T>) {
        type.kind = Kind::Integer;
        type.isSigned = std::is_signed_v<T>;
    } else if constexpr (std::is_floating_point_v<T>) {
        type.kind = Kind::Real;
    } else if constexpr (std::is_same_v<T, std::string>) {
        type.kind = Kind::String;
    } else if constexpr (std::is_enum_v<T>) {
        static_assert(NamedEnum<T>, "declare this enumeration with ENUM, so that data can name its values");
        type.kind = Kind::Enum;
        type.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
        type.enumeration = []() -> const Enumeration& { return EnumerationOf(T{}); };
    } else if constexpr (IsValueText<T>) {
        type.kind = Kind::Value;
        type.read = [](std::string_view text, void* at) { return ValueText<T>::Read(text, *static_cast<T*>(at)); };
        type.write = [](const void* at) { return ValueText<T>::Write(*static_cast<const T*>(at)); };
    } else if constexpr (IsHolder<T>) {
        BuildHolder<T>(type);
    } else if constexpr (IsRef<T>) {
        type.kind = Kind::Reference;
        type.target = [](const void* at) { return const_cast<Object*>(ObjectOf(static_cast<const T*>(at)->Get())); };
        type.refer = [](void* at, Object* object) {
            auto* target = dynamic_cast<typename RefTarget<T>::Element*>(object);
            *static_cast<T*>(at) = T(target);
            return target || !object;
        };
    } else if constexpr (IsMap<T> || IsList<T> || IsSet<T>) {
        BuildContainer<T>(type);
    } else {
        static_assert(std::is_class_v<T>, "data cannot hold this type");
        type.described = &Access::ClassOf<T>;
    }
    return type;
}

}  // namespace detail

template <class T>
const Type& TypeOf() {
    return detail::type<std::remove_cvref_t<T>>;
}

}  // namespace base
