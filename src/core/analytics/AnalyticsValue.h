#pragma once

#include "base/Text.h"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Zelk {

class AnalyticsValue;
struct AnalyticsParameter;

// Named values in the order in which they were set: {{"level_uid", uid}, {"moves_left", 3}}.
class AnalyticsParameters {
public:
    AnalyticsParameters();
    AnalyticsParameters(std::initializer_list<AnalyticsParameter> parameters);
    // A parameter is only declared here, so nothing may be made of the list of them.
    AnalyticsParameters(const AnalyticsParameters& other);
    AnalyticsParameters(AnalyticsParameters&& other) noexcept;
    AnalyticsParameters& operator=(const AnalyticsParameters& other);
    AnalyticsParameters& operator=(AnalyticsParameters&& other) noexcept;
    ~AnalyticsParameters();

    void Set(std::string_view key, AnalyticsValue value);
    // Sets it; false if it had that value already.
    bool Change(std::string_view key, const AnalyticsValue& value);
    // Takes over those of `others` whose keys are not here yet.
    void AddMissing(const AnalyticsParameters& others);
    const AnalyticsValue* Find(std::string_view key) const;

    bool IsEmpty() const;
    const AnalyticsParameter* begin() const;
    const AnalyticsParameter* end() const;

    std::string ToJson() const;
    void AppendJson(std::string& json) const;

private:
    std::vector<AnalyticsParameter> _entries;
};

// What a parameter or a user property holds: what JSON can hold, without the weight of the JSON library's header.
class AnalyticsValue {
public:
    using List = std::vector<AnalyticsValue>;

    AnalyticsValue() = default;  // null
    AnalyticsValue(bool flag) : _value(flag) {}
    AnalyticsValue(std::integral auto number) : _value(int64_t(number)) {}
    AnalyticsValue(double number) : _value(number) {}
    AnalyticsValue(float number);  // 5.1f is 5.1, not 5.099999904632568
    AnalyticsValue(const char* text) : _value(std::string(text)) {}
    AnalyticsValue(std::string_view text) : _value(std::string(text)) {}
    AnalyticsValue(std::string text) : _value(std::move(text)) {}
    AnalyticsValue(const base::Text& text);  // null if it is absent
    AnalyticsValue(List list) : _value(std::move(list)) {}
    AnalyticsValue(AnalyticsParameters map) : _value(std::move(map)) {}

    bool IsNull() const { return std::holds_alternative<std::monostate>(_value); }
    bool IsNested() const { return As<List>() || As<AnalyticsParameters>(); }
    // Null unless it holds a T: bool, int64_t, double, std::string, List or AnalyticsParameters.
    template <class T>
    const T* As() const {
        return std::get_if<T>(&_value);
    }

    // A text as it is, a flag as "True" or "False", null as nothing, all else as JSON.
    std::string ToText() const;
    void AppendJson(std::string& json) const;

private:
    std::variant<std::monostate, bool, int64_t, double, std::string, List, AnalyticsParameters> _value;
};

struct AnalyticsParameter {
    std::string key;
    AnalyticsValue value;
};

}  // namespace Zelk
