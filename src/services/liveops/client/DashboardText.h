#pragma once

#include "base/Json.h"

// People type what the service sends into a dashboard, with blanks wherever they fall.
namespace Zelk::DashboardText {

std::string Trimmed(std::string_view text);
// Empty pieces count; an empty text has none.
std::vector<std::string> Split(std::string_view text, char separator);
std::optional<int> ToInteger(std::string_view text);
// Trimmed; empty unless it is a text.
std::string Of(const base::Json& value);

}  // namespace Zelk::DashboardText
