#pragma once

#include "content/Output.h"

#include <string>
#include <vector>

namespace content {

// Lays the pictures that are kept as `parts` on as few pages as they need, and publishes pages and sprites.
void MakeAtlas(const std::string& name, const std::vector<std::string>& parts, double scale, Output& output);

// A page for one large picture.
void MakeLonePage(const std::string& atlas, const struct Picture& picture, double scale, Output& output);

}  // namespace content
