/*
 * Reads single values out of a JSON object whatever type they were written in. The bool and int
 * readers first get the value as text from GetStringProperty, then trim, lower and parse it, so
 * that a number and the same number in quotes take one path.
 */
#include "core/formats/PropertyBag.h"

#include "base/Log.h"

#include <nlohmann/json.hpp>

#include <charconv>

namespace Zelk {

namespace {

std::string TrimmedLower(std::string text) {
    text.erase(0, text.find_first_not_of(" \t\r\n"));
    text.erase(text.find_last_not_of(" \t\r\n") + 1);
    for (char& letter : text) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

void Refuse(const std::string& property, const char* type, const std::string& text) {
    base::LogError("Couldn't cast property: {} to {} because of the value '{}'", property, type, text);
}

}  // namespace

bool HasStringProperty(const base::Json& properties, const std::string& property) {
    return properties.contains(property) && !properties.at(property).is_null();
}

std::string GetStringProperty(const base::Json& properties, const std::string& property) {
    if (!HasStringProperty(properties, property)) return "";
    const base::Json& value = properties.at(property);
    // The capitals don't disturb GetBoolProperty, which lowers the text before it compares.
    if (value.is_boolean()) return value.get<bool>() ? "True" : "False";
    if (value.is_number_float()) return fmt::format("{}", value.get<double>());
    return value.is_string() ? value.get<std::string>() : value.dump();
}

bool GetBoolProperty(const base::Json& properties, const std::string& property) {
    if (!HasStringProperty(properties, property)) return false;
    const std::string text = TrimmedLower(GetStringProperty(properties, property));
    if (text != "true" && text != "false") Refuse(property, "bool", text);
    return text == "true";
}

int GetIntProperty(const base::Json& properties, const std::string& property) {
    if (!HasStringProperty(properties, property)) return 0;
    const std::string text = TrimmedLower(GetStringProperty(properties, property));
    // std::from_chars takes no plus sign, so one is skipped, but not in "+-5", which is to fail.
    // For a lone "+", text[1] is the terminating zero.
    const char *begin = text.data() + (text.starts_with('+') && text[1] != '-'), *end = text.data() + text.size();
    int number = 0;
    // The whole text must be used up and fit an int: "12a" and "3000000000" are logged and give 0.
    if (auto read = std::from_chars(begin, end, number); read.ec == std::errc() && read.ptr == end) return number;
    Refuse(property, "int", text);
    return 0;
}

void ConvertNullsToEmptyStrings(base::Json& properties) {
    // This ends the recursion at plain values, and also at arrays: nulls inside those stay.
    if (!properties.is_object()) return;
    for (base::Json& value : properties) {
        if (value.is_null()) value = "";
        ConvertNullsToEmptyStrings(value);
    }
}

}  // namespace Zelk
