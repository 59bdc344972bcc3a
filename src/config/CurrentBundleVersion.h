#pragma once

#include <string>

namespace Zelk {

// Which build of the game this is, as the build system has stamped it.
class CurrentBundleVersion {
public:
    static std::string GetVersion();     // "1.25.2"
    static std::string GetBuildCode();   // "273"
    static std::string GetCommitHash();  // may be empty
};

}  // namespace Zelk
