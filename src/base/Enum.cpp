#include "base/Enum.h"

#include <utility>

namespace base {

namespace {

// The values of the enumeration that is being described on this thread.
thread_local std::vector<int64_t>* noting = nullptr;

constexpr int64_t DenseLimit = 4096;

std::string_view Trim(std::string_view text) {
    auto from = text.find_first_not_of(" \t\n");
    if (from == std::string_view::npos) return {};
    return text.substr(from, text.find_last_not_of(" \t\n") - from + 1);
}

// "A, B = f(1, 2), C" -> A, B, C
std::vector<std::string_view> NamesIn(std::string_view list) {
    std::vector<std::string_view> names;
    int depth = 0;
    size_t start = 0;
    auto add = [&](size_t end) {
        auto item = list.substr(start, end - start);
        item = Trim(item.substr(0, item.find('=')));
        if (!item.empty()) names.push_back(item);
        start = end + 1;
    };
    for (size_t i = 0; i < list.size(); i++) {
        if (list[i] == '(') depth++;
        if (list[i] == ')') depth--;
        if (list[i] == ',' && depth == 0) add(i);
    }
    add(list.size());
    return names;
}

}  // namespace

Enumeration::Enumeration(std::string_view name, std::string_view list, void (*declare)()) : _name(name) {
    std::vector<int64_t> values;
    auto* outer = std::exchange(noting, &values);
    declare();
    noting = outer;

    auto names = NamesIn(list);
    for (size_t i = 0; i < names.size(); i++) {
        _items.push_back({names[i], values[i]});
        int64_t value = values[i];
        if (value < 0 || value >= DenseLimit) continue;
        if (_byValue.size() <= size_t(value)) _byValue.resize(value + 1, -1);
        if (_byValue[value] < 0) _byValue[value] = int32_t(i);
    }
}

std::string_view Enumeration::NameOf(int64_t value) const {
    if (value >= 0 && value < DenseLimit) {
        if (size_t(value) >= _byValue.size() || _byValue[value] < 0) return {};
        return _items[_byValue[value]].name;
    }
    for (const auto& item : _items) {
        if (item.value == value) return item.name;
    }
    return {};
}

std::optional<int64_t> Enumeration::ValueOf(std::string_view name) const {
    for (const auto& item : _items) {
        if (item.name == name) return item.value;
    }
    return std::nullopt;
}

EnumValue::EnumValue() : _value(Note(noting && !noting->empty() ? noting->back() + 1 : 0)) {}

int64_t EnumValue::Note(int64_t value) {
    if (noting) noting->push_back(value);
    return value;
}

}  // namespace base
