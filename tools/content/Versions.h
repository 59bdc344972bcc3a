#pragma once

#include <string>

namespace content {

// A hash of the code that makes this kind of content, written by the build.
std::string VersionOf(const std::string& step);

}  // namespace content
