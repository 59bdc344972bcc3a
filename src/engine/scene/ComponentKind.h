#pragma once

#include "engine/scene/Component.h"

namespace engine {

// What the scene knows about all components of one class. Only for the scene itself.
struct ComponentKind {
    const base::Class* described = nullptr;
    size_t offset = 0;  // of the Component in the object of that class
    // Learned at the first call: the class does not override that hook.
    bool calls[Component::RosterCount] = {true, true, true};
    bool isRect = false, needsRect = false;

    // Fields and settable properties, for copying: plain ones, and those that refer to objects somewhere inside.
    std::vector<const base::Member*> plain, referring;

    static ComponentKind& Of(const Component& component);
};

}  // namespace engine
