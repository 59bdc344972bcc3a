#pragma once

#include "base/Json.h"

#include <filesystem>

// What the operators of the stand-in service have set up; content/settings/LiveOps.json tells the form.
namespace Zelk::Dashboard {

// What that user gets: {"variables": {…}, "variants": […], "messages": […]}. A user's variant of a test follows from
// the two names alone, so it is the same at every start. Throws BadData.
base::Json ContentFor(const base::Json& dashboard, const std::string& userId);

// Whether it has the form that ContentFor gives.
bool IsContent(const base::Json& content);

}  // namespace Zelk::Dashboard
