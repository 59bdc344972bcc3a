/*
 * Finds the dialog that the config ties to a level and a place, plays it, and may then run the
 * action named in its row. ShowNarrative is the flow step that takes the level from the player's
 * last level data, marks its narrative as shown and calls Tell. The set of shown dialogs lives in
 * the service and is not saved.
 */
#include "hud/dialogs/LevelNarrativeController.h"

#include "config/IConfig.h"
#include "config/tables/Levels.h"
#include "core/context/Services.h"
#include "core/device/Unasked.h"
#include "hud/dialogs/Dialog.h"
#include "hud/flow/FlowAction.h"
#include "logic/actions/SimpleActionController.h"
#include "player/PlayerProfileLocal.h"

namespace Zelk {

SERVICE(LevelNarrativeController);

static std::optional<LevelNarrativeConfig> FindNarrative(const IConfig& config, const std::string& levelUid,
                                                         NarrativeDialogsPlaces place) {
    // The first matching row wins, and is returned as a copy.
    for (const auto& [uid, row] : config.Get<LevelNarrativeConfig>()) {
        if (row->LevelUid == levelUid && row->Case == base::NameOf(place)) return *row;
    }
    return std::nullopt;
}

base::Async<> LevelNarrativeController::Tell(std::string levelUid, NarrativeDialogsPlaces place) {
    const auto row = FindNarrative(*_context->Resolve<IConfig>(), levelUid, place);
    if (!_context->Resolve<PlayerProfileLocal>()->IsNarrativeEnabled()) co_return;
    // The insert comes last, so a dialog is marked as shown only if stories are allowed and a row
    // was found. The key is the dialog, so two levels that share one play it once.
    if (!Unasked::Of(*_context).stories || !row || !_shownDialogsWithinASession.insert(row->Dialog).second) co_return;
    const auto dialog = DialogUtility::Show(*_context, DialogModalSetupParams(row->Dialog));
    const ModalEnd end = co_await dialog;
    // A player who has gone elsewhere meanwhile is not taken anywhere.
    if (end != ModalEnd::Closed || row->TakeMeUid.empty() || !_context) co_return;
    _context->Resolve<SimpleActionController>()->ExecuteAction(row->TakeMeUid, row->TakeMeParams);
}

static base::Async<FlowNext> ShowNarrative(Flow& flow) {
    const auto profile = flow.Context.Resolve<PlayerProfileLocal>();
    LastLevelPlayedData last = profile->GetLastLevelPlayedData();
    const std::string levelUid = last.LevelForCheckingNarrative();
    if (levelUid.empty()) co_return FlowNext::GoOn;
    // The mark is saved before the dialog starts, so it stands even if nothing is told.
    last.NarrativeShown = true;
    profile->SetLastLevelPlayedData(last);
    const auto narrative = flow.Context.Resolve<LevelNarrativeController>();
    co_await narrative->Tell(levelUid, NarrativeDialogsPlaces::LevelFinishedCityMap);
    co_return FlowNext::GoOn;
}
FLOW_ACTION(ShowNarrative, ScreenType::PopupCityScreen | ScreenType::EpisodeScreen, FlowOrder::Location + 90);

}  // namespace Zelk
