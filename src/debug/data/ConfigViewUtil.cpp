/*
 * Turns described values into editable text and back by way of JSON. Texts, enumerations and the
 * like travel without quotes, so reading must decide from the type whether to parse at all.
 */
#include "debug/data/ConfigViewUtil.h"

#include "base/Json.h"
#include "base/Log.h"

#include <nlohmann/json.hpp>

namespace Zelk::ConfigViewUtil {

namespace {

// For blanks alone the prefix takes the whole text, and npos + 1 wraps to 0, so the result is
// empty.
std::string_view Trimmed(std::string_view text) {
    constexpr const char* blanks = " \t\r\n";
    text.remove_prefix(std::min(text.size(), text.find_first_not_of(blanks)));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

// An optional is judged by what it holds, however deeply nested.
bool IsWrittenBare(const base::Type& type) {
    if (type.kind == base::Kind::Optional) return IsWrittenBare(*type.element);
    return type.kind == base::Kind::String || type.kind == base::Kind::Enum || type.kind == base::Kind::Value;
}

}  // namespace

std::string ToViewString(const base::Type& type, const void* value) {
    const base::Json json = base::ToJson(type, value);
    return json.is_string() ? json.get<std::string>() : json.dump();
}

bool FromViewString(std::string_view text, const base::Type& type, void* value) {
    if (text == "null" || Trimmed(text).empty()) return true;
    try {
        base::JsonReader reader;
        // A bare text is wrapped as a JSON string, so 12 typed for a String stays "12" and is not
        // parsed as a number.
        reader.Read(IsWrittenBare(type) ? base::Json(text) : base::ParseJson(text), type, value);
        base::ThrowIfAny(reader.Errors());
        return true;
    } catch (const base::BadData& error) {
        base::LogError("Failed to parse {} to {}: {}", text, type.Name(), error.what());
        return false;
    }
}

bool IsValidJson(std::string_view text) {
    text = Trimmed(text);
    // Plain words and numbers leave here without a log entry.
    if (!(text.starts_with('{') && text.ends_with('}')) && !(text.starts_with('[') && text.ends_with(']')))
        return false;
    try {
        return base::ParseJson(text).is_structured();
    } catch (const base::BadData& error) {
        base::LogError("{}", error.what());
        return false;
    }
}

}  // namespace Zelk::ConfigViewUtil
