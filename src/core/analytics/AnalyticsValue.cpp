/*
 * Stores analytics values and ordered named parameters, and writes them as JSON or as plain text.
 * The two types call each other: parameters write each entry through AnalyticsValue::AppendJson,
 * which goes back into parameters for a nested map and into itself for a list. All of them append
 * to one string that is passed along, so nesting makes no intermediate texts. Lookups scan the
 * entries in order, which keeps the order of insertion.
 */
#include "core/analytics/AnalyticsValue.h"

#include <fmt/core.h>

#include <charconv>
#include <cmath>
#include <iterator>

namespace Zelk {

namespace {

void AppendQuoted(std::string& json, std::string_view text) {
    json += '"';
    for (const char letter : text) {
        if (static_cast<unsigned char>(letter) < ' ') {
            fmt::format_to(std::back_inserter(json), "\\u{:04x}", int(letter));
            continue;
        }
        if (letter == '"' || letter == '\\') json += '\\';
        json += letter;
    }
    json += '"';
}

double WithSameDigits(float number) {
    char digits[32];
    double wide = number;
    std::from_chars(digits, std::to_chars(std::begin(digits), std::end(digits), number).ptr, wide);
    return wide;
}

}  // namespace

AnalyticsParameters::AnalyticsParameters() = default;
AnalyticsParameters::AnalyticsParameters(const AnalyticsParameters& other) = default;
AnalyticsParameters::AnalyticsParameters(AnalyticsParameters&& other) noexcept = default;
AnalyticsParameters& AnalyticsParameters::operator=(const AnalyticsParameters& other) = default;
AnalyticsParameters& AnalyticsParameters::operator=(AnalyticsParameters&& other) noexcept = default;
AnalyticsParameters::~AnalyticsParameters() = default;
// Takes the entries as they are, without comparing keys, so the caller has to give distinct ones.
AnalyticsParameters::AnalyticsParameters(std::initializer_list<AnalyticsParameter> parameters) : _entries(parameters) {}

bool AnalyticsParameters::IsEmpty() const { return _entries.empty(); }
const AnalyticsParameter* AnalyticsParameters::begin() const { return _entries.data(); }
const AnalyticsParameter* AnalyticsParameters::end() const { return _entries.data() + _entries.size(); }

// A known key keeps its place and only its value changes; a new one goes to the end.
void AnalyticsParameters::Set(std::string_view key, AnalyticsValue value) {
    for (auto& entry : _entries) {
        if (entry.key != key) continue;
        entry.value = std::move(value);
        return;
    }
    _entries.push_back({std::string(key), std::move(value)});
}

bool AnalyticsParameters::Change(std::string_view key, const AnalyticsValue& value) {
    const AnalyticsValue* known = Find(key);
    // Null and an empty text both give "" in ToText, hence the separate check for null. Types
    // aren't compared: the number 3 and the text "3" count as equal, and the old value stays.
    if (known && known->IsNull() == value.IsNull() && known->ToText() == value.ToText()) return false;
    Set(key, value);
    return true;
}

void AnalyticsParameters::AddMissing(const AnalyticsParameters& others) {
    _entries.reserve(_entries.size() + others._entries.size());
    for (const auto& other : others) {
        if (!Find(other.key)) _entries.push_back(other);
    }
}

// The pointer leads into the vector, so it holds only until an entry is added.
const AnalyticsValue* AnalyticsParameters::Find(std::string_view key) const {
    for (const auto& entry : _entries) {
        if (entry.key == key) return &entry.value;
    }
    return nullptr;
}

std::string AnalyticsParameters::ToJson() const {
    std::string json;
    AppendJson(json);
    return json;
}

void AnalyticsParameters::AppendJson(std::string& json) const {
    json += '{';
    for (const auto& entry : _entries) {
        if (&entry != begin()) json += ',';
        AppendQuoted(json, entry.key);
        json += ':';
        entry.value.AppendJson(json);
    }
    json += '}';
}

AnalyticsValue::AnalyticsValue(float number) : _value(WithSameDigits(number)) {}

AnalyticsValue::AnalyticsValue(const base::Text& text) {
    if (text.has_value()) _value = *text;
}

std::string AnalyticsValue::ToText() const {
    if (const auto* text = As<std::string>()) return *text;
    if (const auto* flag = As<bool>()) return *flag ? "True" : "False";
    std::string json;
    if (!IsNull()) AppendJson(json);
    return json;
}

void AnalyticsValue::AppendJson(std::string& json) const {
    if (const auto* text = As<std::string>()) {
        AppendQuoted(json, *text);
    } else if (const auto* flag = As<bool>()) {
        json += *flag ? "true" : "false";
    } else if (const auto* whole = As<int64_t>()) {
        json += std::to_string(*whole);
    } else if (const auto* number = As<double>(); number && std::isfinite(*number)) {
        fmt::format_to(std::back_inserter(json), "{}", *number);
    } else if (const auto* map = As<AnalyticsParameters>()) {
        map->AppendJson(json);
    } else if (const auto* list = As<List>()) {
        json += '[';
        for (const auto& item : *list) {
            if (&item != list->data()) json += ',';
            item.AppendJson(json);
        }
        json += ']';
    } else {
        json += "null";
    }
}

}  // namespace Zelk
