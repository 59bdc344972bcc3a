/*
 * Describes the views of places; the one with a camera drops its loaded asset on destruction,
 * after the base's cleanup.
 */
#include "ui/screens/NavigationViewPresenter.h"

namespace Zelk {

DESCRIBE(BaseTopNavigationViewPresenter, BASE(ScreensViewPresenter));
DESCRIBE(BaseNavigationViewPresenter, BASE(BaseTopNavigationViewPresenter));

void BaseNavigationViewPresenter::OnDestroy() {
    ScreensViewPresenter::OnDestroy();
    ReleaseAsset();
}

}  // namespace Zelk
