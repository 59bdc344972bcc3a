/*
 * Passes a mayor's avatar and name on to the two views, or switches its whole object off when none
 * is given.
 */
#include "hud/widgets/CurrentMayorInfoViewPresenter.h"

namespace Zelk {

DESCRIBE(CurrentMayorInfoViewPresenter, BASE(engine::Component), FIELD(_asyncAvatar), FIELD(_name));

void CurrentMayorInfoViewPresenter::Setup(const std::optional<Mayor>& mayor) {
    Owner().SetActive(mayor.has_value());
    if (!mayor) return;
    _asyncAvatar->Setup(mayor->Avatar);
    _name->SetLiteral(mayor->FullName);
}

}  // namespace Zelk
