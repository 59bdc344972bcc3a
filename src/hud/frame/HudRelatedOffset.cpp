/*
 * Sets the rectangle's offsets again when the HUD or the bottom bar comes or goes, and on each
 * enabling. Each of these ways ends in Refresh, which asks the manager for the present state and
 * ignores the flag that HudShown brings.
 */
#include "hud/frame/HudRelatedOffset.h"

#include "engine/ui/RectTransform.h"
#include "hud/bottom/BottomBarController.h"
#include "hud/frame/GenericHudManager.h"

namespace Zelk {

DESCRIBE(HudRelatedOffset, BASE(ContextedUiBehaviour), FIELD(_hudOffsetMin), FIELD(_hudOffsetMax),
         FIELD(_defaultOffsetMin), FIELD(_defaultOffsetMax));

void HudRelatedOffset::InitWithContextInternal(IContext& context) {
    _genericHudManager = context.Find<GenericHudManager>();
    if (!_genericHudManager) return;
    _genericHudManager->HudShown.Add(this, [this](bool) { Refresh(); });
    _genericHudManager->BottomBar().ShownStateChanged.Add(this, &HudRelatedOffset::Refresh);
    Refresh();
}

void HudRelatedOffset::OnEnable() {
    LazyInit();
    Refresh();
}

void HudRelatedOffset::Refresh() {
    const bool hasTop = _genericHudManager && _genericHudManager->IsHudVisible();
    const bool hasBottom = _genericHudManager && _genericHudManager->BottomBar().IsShown();
    // The two bars count separately: with only the bottom bar there, the panel takes _hudOffsetMin
    // and _defaultOffsetMax.
    Owner().Rect()->SetOffsets(hasBottom ? _hudOffsetMin : _defaultOffsetMin,
                               hasTop ? _hudOffsetMax : _defaultOffsetMax);
}

}  // namespace Zelk
