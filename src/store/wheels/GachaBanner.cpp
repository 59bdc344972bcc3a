/*
 * Keeps the card of the out-of-moves wheel up to date and opens the wheel on a tap. OnUpdate asks
 * the GachaManager about the free spin, so the look changes by itself when the wait ends. The
 * visit runs through the detour given to Setup, without which a tap does nothing.
 */
#include "store/wheels/GachaBanner.h"

#include "engine/scene/Template.h"
#include "level/Level.h"
#include "store/wheels/GachaManager.h"
#include "store/wheels/PrizeViews.h"

namespace Zelk {

DESCRIBE(GachaBanner, BASE(ContextedUiBehaviour), FIELD(_button), FIELD(_ribbon), FIELD(_gachaThemeableView));

void GachaBanner::InitWithContextInternal(IContext& context) {
    _services = &context;
    _gachaManager = context.Resolve<GachaManager>();
}

void GachaBanner::OnCreate() {
    ContextedUiBehaviour::OnCreate();
    _button->Clicked.Add(this, &GachaBanner::OpenWheel);
}

void GachaBanner::Setup(std::string levelUid, LevelSlotVisit::Detour detour) {
    _levelUid = std::move(levelUid);
    _detour = std::move(detour);
}

void GachaBanner::OnUpdate() {
    const bool isFree = _gachaManager && _gachaManager->GetTimeLeftUntilFreeRoll(GachaType::OutOfMoves) <= 0;
    _ribbon->SetActive(isFree);
    isFree ? _gachaThemeableView->ApplyFree() : _gachaThemeableView->ApplyPaid();
}

void GachaBanner::OpenWheel() {
    if (!_detour) return;
    // Both are copied, so the visit does not depend on the banner staying alive.
    _detour([services = _services, levelUid = _levelUid] { return VisitOutOfMovesWheel(*services, levelUid); });
}

}  // namespace Zelk
