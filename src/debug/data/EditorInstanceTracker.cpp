/*
 * Writes the noted objects of one class, derived ones included, to the log as indented JSON.
 */
#include "debug/data/EditorInstanceTracker.h"

#include "base/Json.h"
#include "base/Log.h"

#include <nlohmann/json.hpp>

namespace Zelk {

void EditorInstanceTracker::LogObjectsOfType(const std::string& baseTypeName) {
    const base::Class* wanted = base::FindClass(std::string_view(baseTypeName));
    if (!wanted) return base::LogError("Type {} not found", baseTypeName);
    base::OrderedMap<const base::Class*, int> counts;
    for (const auto& [object, type] : _objects) {
        if (!type->Is(*wanted)) continue;
        // The running number is kept per actual class, so objects of two derived classes are
        // counted separately.
        base::LogInfo("Event dump: {} {} : {}", type->Name(), counts[type]++, base::ToJson(type->type, object).dump(2));
    }
}

}  // namespace Zelk
