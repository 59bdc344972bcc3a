#pragma once

#include "base/Type.h"

// Any described value as one line that a developer can read and change.
namespace Zelk::ConfigViewUtil {

// A text as it is, an enumeration by its name, "null" for nothing; all else as JSON.
std::string ToViewString(const base::Type& type, const void* value);
// False, with the reason in the log, for what is no such value. "null" and blanks leave the value as it is.
bool FromViewString(std::string_view text, const base::Type& type, void* value);

// Whether it is a well-formed object or list. What looks like one and is none is logged.
bool IsValidJson(std::string_view text);

}  // namespace Zelk::ConfigViewUtil
