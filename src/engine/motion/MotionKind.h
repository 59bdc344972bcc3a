#pragma once

#include "base/Json.h"
#include "engine/assets/Assets.h"

#include <nlohmann/json.hpp>

namespace engine {

// Assets that are described records in content/motion, with a method Prepare to call after reading. All sorts of them
// lie there side by side, so a file tells by its fields which it is: one that has none of `signs` is another sort, and
// reads as null. `wrap` may turn what was read into what is needed.
template <class T>
AssetKind MotionKind(std::vector<const char*> signs, void (*wrap)(base::Json&, const std::string& name) = nullptr) {
    AssetKind kind;
    kind.name = "motion";
    kind.placeholder = [](const std::string&) -> AssetKind::Value { return std::make_shared<T>(); };
    kind.load = [signs = std::move(signs), wrap](const AssetEntry& entry) -> AssetKind::Finish {
        base::Json json = base::ReadJson(entry.file);
        const bool isThis = std::any_of(signs.begin(), signs.end(), [&](auto* sign) { return json.contains(sign); });
        if (!isThis) return [] { return AssetKind::Value(); };
        if (wrap) wrap(json, entry.name);
        return [json = std::move(json), name = entry.name]() -> AssetKind::Value {
            auto value = std::make_shared<T>();
            base::JsonReader reader;
            reader.Read(json, *value);
            for (const auto& error : reader.Errors()) base::LogError("{}: {}", name, error);
            value->Prepare(name);
            return value;
        };
    };
    return kind;
}

// For those who use one: false, and a line in the log, if the name leads to another sort.
template <class T>
bool CheckMotion(const Asset<T>& motion, std::string_view user) {
    if (motion && !motion.Get()) base::LogError("{}: the motion '{}' is of another sort", user, motion.Name());
    return motion.Get();
}

}  // namespace engine
