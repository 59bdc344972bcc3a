#pragma once

#include "base/Log.h"

#include <string>
#include <typeinfo>

namespace Zelk {

// The name of a class as people write it: "RestartCommand", without its namespace.
inline std::string ClassName(const std::type_info& type) {
    std::string name = base::TypeName(type);
    size_t end = std::min(name.find('<'), name.size());
    size_t colon = name.rfind("::", end);
    return colon == std::string::npos ? name : name.substr(colon + 2);
}

}  // namespace Zelk
