#pragma once

#include "base/Async.h"

namespace Zelk {

// For whoever has got no answer from a server: ends when it is worth asking again. That is when the network is back; if
// it has never been away, after a pause that grows with the failures in a row.
base::Async<> UntilWorthAskingAgain(int failures);

}  // namespace Zelk
