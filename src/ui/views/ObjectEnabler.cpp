/*
 * Makes both switches known by name, so that buttons and clips can call them.
 */
#include "ui/views/ObjectEnabler.h"

namespace Zelk {

DESCRIBE(ObjectEnabler, BASE(engine::Component), METHOD(Enable), METHOD(Disable));

}  // namespace Zelk
