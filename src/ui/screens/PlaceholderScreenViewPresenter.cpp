/*
 * Holds only the description of the placeholder view, whose methods are inline in its class.
 */
#include "ui/screens/PlaceholderScreenViewPresenter.h"

namespace Zelk {

DESCRIBE(PlaceholderScreenViewPresenter, BASE(ScreensViewPresenter));

}  // namespace Zelk
