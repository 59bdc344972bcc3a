#pragma once

#include "base/Json.h"

#include <string>

// Reads JSON objects from servers and other players, who write 5 at one time and "5" at another. What is missing or
// null reads as empty, false or 0; so does what cannot be understood, which is logged.
namespace Zelk {

bool HasStringProperty(const base::Json& properties, const std::string& property);
std::string GetStringProperty(const base::Json& properties, const std::string& property);
bool GetBoolProperty(const base::Json& properties, const std::string& property);
int GetIntProperty(const base::Json& properties, const std::string& property);

// For those who refuse a null; also in the objects inside it.
void ConvertNullsToEmptyStrings(base::Json& properties);

}  // namespace Zelk
