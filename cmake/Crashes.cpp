// Part of every program: one that crashes says where.
#include "base/Stack.h"

static const bool areTold = (base::TellCrashes(), true);
