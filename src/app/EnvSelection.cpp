/*
 * Each of the three buttons stores its environment in Selected, which Launcher::OnFrameEnd() reads
 * to begin the game with it.
 */
#include "app/EnvSelection.h"

namespace Zelk {

DESCRIBE(EnvSelection, BASE(engine::Component), FIELD(_devButton), FIELD(_stagingButton), FIELD(_prodButton));

void EnvSelection::OnCreate() {
    _devButton->Clicked.Add(this, [this] { Selected = EnvType::Dev; });
    _stagingButton->Clicked.Add(this, [this] { Selected = EnvType::Staging; });
    _prodButton->Clicked.Add(this, [this] { Selected = EnvType::Prod; });
}

}  // namespace Zelk
