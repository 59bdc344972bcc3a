/*
 * Calls a described method by its name, with an argument given as text. Run() goes through the
 * object's components in order, looks up methods of that name in each one's class and stops at the
 * first that accepts the argument. If none does, it logs an error and returns false.
 */
#include "engine/scene/NamedCall.h"

#include "base/JsonOrNull.h"
#include "base/Log.h"

#include <nlohmann/json.hpp>

namespace engine {

DESCRIBE(NamedCall, FIELD(target), FIELD(method), FIELD(argument));

namespace {

// The parameter's type decides: for a string, 2 stays the text "2"; for other types it is parsed
// as the number 2. What does not parse, and a JSON null, is passed on as plain text.
base::Json ReadArgument(std::string_view text, const base::Type& type) {
    base::Json json = type.kind == base::Kind::String ? base::Json() : base::ParseJsonOrNull(text);
    return json.is_null() ? base::Json(text) : json;
}

// Whether the method takes what is given.
bool Call(Component& component, const base::Member& method, std::string_view argument) {
    if (method.parameters.size() > 1) return false;
    // The cast to void* gives the start of the most derived object, which can differ from the
    // address of its Component part.
    void* whole = dynamic_cast<void*>(&component);
    std::optional<base::Value> result;
    if (method.type) result.emplace(*method.type);
    void* into = result ? result->At() : nullptr;
    if (method.parameters.empty()) {
        method.Call(whole, nullptr, into);
        return true;
    }
    const base::Type& type = *method.parameters[0];
    base::Value value(type);
    base::JsonReader reader;
    // An empty argument leaves the value as it was constructed.
    if (!argument.empty()) reader.Read(ReadArgument(argument, type), type, value.At());
    if (!reader.Errors().empty()) return false;
    void* arguments[] = {value.At()};
    method.Call(whole, arguments, into);
    return true;
}

}  // namespace

bool NamedCall::Run(SceneObject& target, std::string_view method, std::string_view argument) {
    size_t dot = method.find('.');
    auto owner = dot == method.npos ? std::string_view() : method.substr(0, dot);
    auto name = dot == method.npos ? method : method.substr(dot + 1);
    for (size_t i = 0; i < target.Components().size(); i++) {
        Component& component = *target.Components()[i];
        const base::Class* type = base::FindClass(typeid(component));
        if (!type || (!owner.empty() && type->Name() != owner)) continue;
        for (const auto* found : type->FindMethods(name)) {
            if (Call(component, *found, argument)) return true;
        }
    }
    base::LogError("{}: no component has a method '{}' that takes '{}'", target.Path(), method, argument);
    return false;
}

bool NamedCall::operator()() const { return target && Run(*target, method, argument); }

}  // namespace engine
