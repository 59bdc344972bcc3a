#pragma once

#include "core/context/ContextBase.h"

#include <filesystem>

namespace Zelk {

// What measures the start must be there before its first step.
void AddMeasuringServices(ContextBase& game, const std::filesystem::path& writableFolder);

}  // namespace Zelk
