#pragma once

#include "base/Describe.h"

#include <string>
#include <string_view>

// Described classes as records in the protobuf wire format: saves, tables, level files and server messages.
//
//     std::string bytes = Encode(player);
//     auto player = Decode<Player>(bytes);      or Decode(bytes, player), which adds to what the player holds
//
// The number of a FIELD is its number on the wire; a field without one does not travel. What is written:
//
//     int, float, bool, ENUM, std::string    unless it is 0, false or empty
//     Text, std::optional, owning pointers   unless absent; an empty text is written
//     a class by value                       always
//     std::vector                            each element, 0 and "" included; std::vector<uint8_t> travels as bytes
//     a map                                  each entry; a repeated key takes the later value when read
//     FIELD(3, Items).Pairs()                … with 0 and "" written, and a repeated or missing key refused;
//                                            always so for maps of lists and maps of maps
//
// Of a class with a BASE(Offer, 101) the base's fields travel too: the message is that of the outermost base, with
// the rest as its field 101. A pointer to the base reads as whatever class the message names. A BASE without a number
// stays at home.
// Unknown fields are skipped and dropped. A list or map can be a message of its own, and is then a run of field 1.
namespace base {

// Throws BadCall for what cannot travel: an absent element in a list, a class that its base does not number.
std::string Encode(const Type& type, const void* value);
// The same in place of what the text held. One that is used again needs no new memory.
void Encode(const Type& type, const void* value, std::string& out);
// Throws BadData for bytes that are no such record; the value is then half filled.
void Decode(std::string_view bytes, const Type& type, void* value);

namespace detail {

// An object as what it really is.
template <class T>
const Type& RealType(const T& value) {
    if constexpr (std::is_polymorphic_v<T>) {
        if (const Class* real = ClassOfObject(value)) return real->type;
        throw BadCall(std::string("Unexpected sub-type: ") + typeid(value).name());
    } else {
        return TypeOf<T>();
    }
}
template <class T>
auto* Whole(T& value) {
    if constexpr (std::is_polymorphic_v<T>) {
        return dynamic_cast<std::conditional_t<std::is_const_v<T>, const void, void>*>(&value);
    } else {
        return &value;
    }
}

}  // namespace detail

template <class T>
std::string Encode(const T& value) {
    return Encode(detail::RealType(value), detail::Whole(value));
}

template <class T>
void Encode(const T& value, std::string& out) {
    Encode(detail::RealType(value), detail::Whole(value), out);
}

template <class T>
void Decode(std::string_view bytes, T& value) {
    Decode(bytes, detail::RealType(value), detail::Whole(value));
}

template <class T>
T Decode(std::string_view bytes) {
    T value{};
    Decode(bytes, value);
    return value;
}

}  // namespace base
