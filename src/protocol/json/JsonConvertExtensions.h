#pragma once

#include "base/Json.h"
#include "protocol/json/RawJson.h"

// Records as JSON between game and server. Unlike the game's own content, what a peer sends is read tolerantly: keys
// that a record does not know are passed over, a key may differ in case, null leaves a member as it is, and numbers may
// be texts. Errors name places and kinds, never values, since a reply may hold a save or a profile.
namespace Zelk::JsonConvertExtensions {

// Without blanks; members in the order of their description. A field that is Marked("stored only") does not travel, and
// one that is Marked("second key") is read but not written.
std::string SerializeObject(const base::Type& type, const void* value);
template <class T>
std::string SerializeObject(const T& value) {
    return SerializeObject(base::TypeOf<T>(), &value);
}

// These throw BadData: "Type mismatch for key 'data.VipCoins'. Expected: int, Found: string".
base::Json Parse(std::string_view text);
void Convert(const base::Json& json, const base::Type& type, void* value);
void DeserializeObject(std::string_view text, const base::Type& type, void* value);
template <class T>
T DeserializeObject(std::string_view text) {
    T value{};
    DeserializeObject(text, base::TypeOf<T>(), &value);
    return value;
}

// The member with that key, else the one whose key differs only in case; null if there is none, or if it is null.
const base::Json* MemberOf(const base::Json& object, std::string_view key);

void HandleDeserializationException(const std::exception& error, std::string_view tag, const base::Type& type);

// Nothing for an empty text, or for one that does not fit; that is logged.
template <class T>
std::optional<T> TryDeserializeObject(std::string_view text, std::string_view tag = {}) {
    if (text.empty()) return std::nullopt;
    try {
        return DeserializeObject<T>(text);
    } catch (const base::BadData& error) {
        HandleDeserializationException(error, tag, base::TypeOf<T>());
        return std::nullopt;
    }
}

}  // namespace Zelk::JsonConvertExtensions
