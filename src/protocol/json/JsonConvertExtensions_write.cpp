/*
 * Writes described values as compact JSON, appended piece by piece to one string without building
 * a JSON tree first. SerializeObject starts WriteValue, which chooses by the type's kind and calls
 * itself for whatever a value contains. Every case must append exactly one JSON value, since the
 * callers add the commas and brackets around it.
 */
#include "protocol/json/JsonConvertExtensions.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

namespace Zelk::JsonConvertExtensions {

namespace {

void WriteText(std::string_view text, std::string& out) {
    // Most texts need no escapes, and a save is long.
    if (std::ranges::all_of(text, [](unsigned char c) { return c >= ' ' && c < 127 && c != '"' && c != '\\'; })) {
        ((out += '"') += text) += '"';
    } else {
        // Control characters, quotes, backslashes and all bytes from 127 up come here. The replace
        // handler puts a substitute character for broken UTF-8, where the default one would throw
        // and lose the whole text.
        out += base::Json(text).dump(-1, ' ', false, base::Json::error_handler_t::replace);
    }
}

// Each item of a list or object is followed by a comma, which the closing bracket replaces.
void CloseWith(char bracket, std::string& out) {
    // "[1,2," becomes "[1,2]". An empty list still ends in its opening bracket, so nothing is
    // removed and it becomes "[]".
    if (out.back() == ',') out.pop_back();
    out += bracket;
}

void WriteValue(const base::Type& type, const void* value, std::string& out);

void WriteMember(std::string_view key, const base::Type& type, const void* value, std::string& out) {
    WriteText(key, out);
    out += ':';
    WriteValue(type, value, out);
    out += ',';
}

void WriteValue(const base::Type& type, const void* value, std::string& out) {
    using base::Kind;
    switch (type.kind) {
    case Kind::Bool:
        out += type.Integer(value) ? "true" : "false";
        return;
    case Kind::Integer:
        out += std::to_string(type.Integer(value));
        return;
    case Kind::Enum: {
        const auto name = type.enumeration().NameOf(type.Integer(value));
        // A value without a name goes out as its number, which the reader accepts for an enum too.
        if (!name.empty()) return WriteText(name, out);
        out += std::to_string(type.Integer(value));
        return;
    }
    case Kind::Real: {
        // JSON has no form for infinity or NaN, so they are written as 0.
        const double number = std::isfinite(type.Real(value)) ? type.Real(value) : 0;
        // Formatting at the field's own width keeps 0.1f as 0.1; as a double it would become
        // 0.10000000149011612.
        out += type.size == sizeof(float) ? fmt::to_string(float(number)) : fmt::to_string(number);
        return;
    }
    case Kind::String:
        return WriteText(*static_cast<const std::string*>(value), out);
    case Kind::Class:
        out += '{';
        for (const base::Member& member : type.described().Members()) {
            if (member.what != base::Member::What::Field || *member.mark) continue;  // marked ones do not travel
            WriteMember(member.name, *member.type, member.At(value), out);
        }
        return CloseWith('}', out);
    case Kind::List:
        out += '[';
        type.Each(value, [&](const void*, const void* element) {
            WriteValue(*type.element, element, out);
            out += ',';
        });
        return CloseWith(']', out);
    case Kind::Map:
        out += '{';
        type.Each(value, [&](const void* key, const void* element) {
            // JSON keys must be texts: a string key is used as it is, and an integer key 12
            // becomes "12".
            const base::Json name = base::ToJson(*type.key, key);
            WriteMember(name.is_string() ? name.get<std::string>() : name.dump(), *type.element, element, out);
        });
        return CloseWith('}', out);
    case Kind::Optional:
    case Kind::Pointer:
        if (const void* held = type.get(value)) return WriteValue(*type.element, held, out);
        out += "null";
        return;
    case Kind::Value: {
        const std::string text = type.write(value);
        // Other value types are quoted as texts, but a RawJson already is JSON and goes in
        // unchanged, so its text must be one valid JSON value.
        if (type != base::TypeOf<RawJson>()) return WriteText(text, out);
        out += text.empty() ? "null" : text;
        return;
    }
    case Kind::Reference:
        throw base::BadCall("a reference cannot travel");
    }
}

}  // namespace

std::string SerializeObject(const base::Type& type, const void* value) {
    std::string out;
    WriteValue(type, value, out);
    return out;
}

}  // namespace Zelk::JsonConvertExtensions
