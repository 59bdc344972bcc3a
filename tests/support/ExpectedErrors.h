#pragma once

#include <string>

namespace support {

// An error line in the log fails the test that runs. One that provokes errors says so first, until it ends:
//
//     support::ExpectError("cannot open");   // at least one line holds this
void ExpectError(std::string part);
// For what may or may not happen, as in a test of random faults.
void AllowError(std::string part);

}  // namespace support
