/*
 * Describes the swapper's two set-up fields; the stored originals are left out.
 */
#include "ui/components/PropertySwapper.h"

namespace Zelk {

DESCRIBE(MaterialSwapper, FIELD(_newValue), FIELD(_components));

}  // namespace Zelk
