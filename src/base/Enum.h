#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// An enumeration whose names are known while the program runs:
//
//     ENUM(Fruit, Apple, Pear = 5, Plum)         an enum class Fruit : int
//     ENUM_OF(uint64_t, Layer, Ice = 1ull << 40)  another width
//     FLAGS(Layer)                                the operators | & ^ ~ and Has(value, flags)
//
// ENUM stands in a namespace; inside a class it is CLASS_ENUM.
#define ENUM(Name, ...) ENUM_OF(int, Name, __VA_ARGS__)
#define ENUM_OF(Width, Name, ...) DESCRIBED_ENUM_(inline, Width, Name, __VA_ARGS__)
#define CLASS_ENUM(Name, ...) DESCRIBED_ENUM_(friend, int, Name, __VA_ARGS__)

// The enumerators are declared a second time as variables, which note their values as they are made.
#define DESCRIBED_ENUM_(linkage, Width, Name, ...)                                                                \
    enum class Name : Width { __VA_ARGS__ };                                                                      \
    linkage const ::base::Enumeration& EnumerationOf(Name) {                                                      \
        static const ::base::Enumeration enumeration(#Name, #__VA_ARGS__, [] { ::base::EnumValue __VA_ARGS__; }); \
        return enumeration;                                                                                       \
    }

#define FLAGS(Name)                                                                              \
    constexpr Name operator|(Name a, Name b) { return Name(::base::Bits(a) | ::base::Bits(b)); } \
    constexpr Name operator&(Name a, Name b) { return Name(::base::Bits(a) & ::base::Bits(b)); } \
    constexpr Name operator^(Name a, Name b) { return Name(::base::Bits(a) ^ ::base::Bits(b)); } \
    constexpr Name operator~(Name a) { return Name(~::base::Bits(a)); }                          \
    constexpr Name& operator|=(Name& a, Name b) { return a = a | b; }                            \
    constexpr Name& operator&=(Name& a, Name b) { return a = a & b; }                            \
    constexpr bool Has(Name value, Name flags) { return (value & flags) == flags; }              \
    constexpr bool HasAny(Name value, Name flags) { return ::base::Bits(value & flags) != 0; }

namespace base {

template <class E>
constexpr auto Bits(E value) {
    return static_cast<std::underlying_type_t<E>>(value);
}

// The names and values of one enumeration, in the order in which they are written.
class Enumeration {
public:
    struct Item {
        std::string_view name;
        int64_t value;
    };

    Enumeration(std::string_view name, std::string_view list, void (*declare)());

    std::string_view Name() const { return _name; }
    const std::vector<Item>& Items() const { return _items; }

    // The first name written with that value; nothing if there is none.
    std::string_view NameOf(int64_t value) const;
    std::optional<int64_t> ValueOf(std::string_view name) const;

private:
    std::string_view _name;
    std::vector<Item> _items;
    std::vector<int32_t> _byValue;  // index into _items for values from 0 up, -1 where there is none
};

class EnumValue {
public:
    EnumValue();
    template <class T>
    EnumValue(T value) : _value(Note(static_cast<int64_t>(value))) {}
    EnumValue(const EnumValue& other) : _value(Note(other._value)) {}
    ~EnumValue() {}  // a variable with a destructor is never reported as unused
    operator int64_t() const { return _value; }

private:
    static int64_t Note(int64_t value);
    int64_t _value;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) { EnumerationOf(value); };

template <NamedEnum E>
std::string_view NameOf(E value) {
    return EnumerationOf(value).NameOf(static_cast<int64_t>(value));
}

// The name, or the number where the value has none.
template <NamedEnum E>
std::string ToText(E value) {
    auto name = NameOf(value);
    return name.empty() ? std::to_string(static_cast<int64_t>(value)) : std::string(name);
}

// The value with exactly that name.
template <NamedEnum E>
std::optional<E> Parse(std::string_view name) {
    auto value = EnumerationOf(E{}).ValueOf(name);
    return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

template <NamedEnum E>
std::vector<E> ValuesOf() {
    std::vector<E> values;
    for (const auto& item : EnumerationOf(E{}).Items()) values.push_back(static_cast<E>(item.value));
    return values;
}

}  // namespace base
