#pragma once

namespace engine {

// How often this program has taken memory so far.
long Allocations();

}  // namespace engine
