#pragma once

#include "base/JsonLines.h"

namespace content {

using Lines = base::JsonLines;

}  // namespace content
