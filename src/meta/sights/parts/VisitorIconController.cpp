/*
 * Shows a visitor's speech bubble, and registers ShowVisitor as an addition to the level's success
 * window, where it puts up a visitor for a newly opened sight.
 */
#include "meta/sights/parts/VisitorIconController.h"

#include "config/tables/Map.h"
#include "engine/scene/Template.h"
#include "level/Level.h"
#include "level/hooks/LevelAdditions.h"
#include "logic/locks/ILockManager.h"
#include "meta/sights/POIManager.h"

namespace Zelk {

DESCRIBE(VisitorSpeechItem, FIELD(TileValue), FIELD(LocKey));
DESCRIBE(VisitorIconController, BASE(engine::Component), FIELD(speech), FIELD(_visitorSpeechBubbleRoot),
         FIELD(_visitorSpeechBubbleText));

void VisitorIconController::ShowSpeechBubbleWithText(const std::string& locKey) {
    // Lets the result of FindSpeechLocKeyForTile be passed straight in, even if no line was found.
    if (locKey.empty()) return;
    _visitorSpeechBubbleText->SetTextId(locKey);
    _visitorSpeechBubbleRoot->SetActive(true);
}

std::string VisitorIconController::FindSpeechLocKeyForTile(uint64_t tile) const {
    for (const VisitorSpeechItem& item : speech) {
        // A TileValue of 5 stands for the state 32; a state of 33 has two bits set and matches
        // nothing. The mask keeps the shift below 64, beyond which it is undefined.
        if (uint64_t(1) << (item.TileValue & 63) == tile) return item.LocKey;
    }
    return "";
}

// The visitor tells of the sight that this level has opened.
static bool ShowVisitor(const LevelSlotVisit& visit) {
    const auto sights = visit.services.Resolve<POIManager>();
    const auto locks = visit.services.Resolve<ILockManager>();
    if (!sights->IsPOIScreenMetaEnabled()) return false;
    for (const auto& [uid, sight] : visit.services.Resolve<IConfig>()->Get<POIEntityConfig>()) {
        // Asks for a sight locked by this very level and not yet visited. The first match ends the
        // search, so one visitor comes even if the level opens several.
        if (locks->GetLockingLevel(uid, LockItemType::POI) != visit.level.LevelUid() || sights->WasVisited(sight->Uid))
            continue;
        auto& visitor = engine::Asset<engine::Template>("sights/Visitor")->Instantiate(&visit.holder);
        visitor.GetComponent<VisitorIconController>()->ShowSpeechBubbleWithText("SIGHTS_VISITOR_NEW");
        return true;
    }
    return false;
}
LEVEL_ADDITION(SuccessBadges, 50, ShowVisitor);

}  // namespace Zelk
