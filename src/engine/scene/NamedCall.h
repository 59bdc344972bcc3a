#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {

// A call that data makes: of a described method of some component on an object. In a template:
//     {"target": "@Panel", "method": "Close"}      {"target": "@", "method": "SetTab", "argument": 2}
// "ShopView.Close" names the component too, where several have that method.
struct NamedCall {
    DESCRIBED;
    base::Ref<SceneObject> target;
    std::string method;
    std::string argument;  // as JSON, or plain text; for methods that take one

    // False if nothing has such a method; that is logged.
    bool operator()() const;
    // The same with a value at hand: clip events and platform answers do this.
    static bool Run(SceneObject& target, std::string_view method, std::string_view argument = {});
};

}  // namespace engine
