/*
 * Stores one number for each consequence and can measure how far two such sets are apart. Add
 * takes only a new type, Replace only a known one, and FillMissingWith leaves known ones alone, so
 * an existing value changes through Replace and nothing else. AiConfigObject holds the same pairs
 * as a plain list and converts both ways.
 */
#include "match3/rules/balance/ConsequenceState.h"

#include "base/Error.h"

#include <fmt/format.h>

namespace Zelk {

void ConsequenceState::Add(ConsequenceType type, float value) {
    if (HasKey(type)) throw base::BadCall("The consequence " + base::ToText(type) + " has a value already");
    _values[type] = value;
}

float ConsequenceState::Get(ConsequenceType type) const {
    const float* value = _values.Find(type);
    return value ? *value : 0;
}

void ConsequenceState::Replace(ConsequenceType type, float value) {
    if (HasKey(type)) _values[type] = value;
}

void ConsequenceState::FillMissingWith(float value) {
    for (const ConsequenceType type : base::ValuesOf<ConsequenceType>())
        if (!HasKey(type)) _values[type] = value;
}

// Runs over the whole enum, so a value that one side lacks is compared with 0: 3 against nothing
// adds 9. The result stays squared, which keeps the order of distances.
float ConsequenceState::SqrDistanceBetween(const ConsequenceState& a, const ConsequenceState& b) {
    float sum = 0;
    for (const ConsequenceType type : base::ValuesOf<ConsequenceType>()) {
        const float apart = a.Get(type) - b.Get(type);
        sum += apart * apart;
    }
    return sum;
}

std::string ConsequenceState::ToString() const {
    std::string text;
    for (const auto& [type, value] : _values) text += fmt::format("{} : {}\n", base::ToText(type), value);
    return text;
}

ConsequenceState AiConfigObject::ToConsequenceState() const {
    ConsequenceState state;
    // A type that is listed twice makes Add throw.
    for (const auto& [type, value] : DataList) state.Add(type, value);
    return state;
}

void AiConfigObject::Replace(const ConsequenceState& state) {
    DataList.clear();
    for (const auto& [type, value] : state.TuplesEnum()) DataList.push_back({type, value});
}

}  // namespace Zelk
