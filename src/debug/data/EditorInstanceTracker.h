#pragma once

#include "base/Describe.h"

namespace Zelk {

// For a hunt: note the described objects that you suspect, and have those of one class written into the log.
class EditorInstanceTracker {
public:
    template <class T>
    static void AddInstance(const T& object) {
        _objects[&object] = &base::ClassOf<T>();
    }
    static void RemoveInstance(const void* object) { _objects.erase(object); }  // before it goes
    static void LogObjectsOfType(const std::string& baseTypeName);

private:
    static inline base::OrderedMap<const void*, const base::Class*> _objects;
};

}  // namespace Zelk
