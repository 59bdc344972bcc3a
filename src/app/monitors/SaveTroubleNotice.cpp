#include "base/Frame.h"
#include "core/context/Services.h"
#include "core/text/ILocalizationManager.h"
#include "engine/assets/Folders.h"
#include "hud/flow/FlowAction.h"
#include "hud/flow/FlowController.h"
#include "player/LocalGameSave.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

namespace {

// Tells the player that progress cannot be stored, and that a save was damaged: either would look like a game that
// forgets. Each is told until he has answered it once. It comes first when he is back at home, or when he rests there.
class SaveTroubleNotice : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        _save = context.Resolve<LocalGameSave>();
        _screens = context.Resolve<IScreensManager>();
        _modals = context.Resolve<IModalsManager>();
        _messages = context.Resolve<GenericModalFactory>();
        _localization = context.Resolve<ILocalizationManager>();
        base::Frame::Update.Add(this, &SaveTroubleNotice::Look);
    }

    // Whether there was anything to tell.
    bool Tell() {
        if (_save->WasSaveSetAside() && !_hasToldOfDamage) return Show("SAVE_DAMAGED", &_hasToldOfDamage);
        const bool isStored = !_save->HasStoreFailed() && !engine::Folders::IsTemporary();
        return !isStored && !_hasToldOfStoring && Show("SAVE_NOT_STORED", &_hasToldOfStoring);
    }

private:
    void Look() {
        const auto* home = IFlowActionsScreenController::Current(*_context);
        if (home && !home->IsFlowInProgress() && !_screens->IsTransitionInProgress() && !_modals->IsShowingAModal(true))
            Tell();
    }

    bool Show(const std::string& textId, bool* hasTold) {
        const auto onAnswer = [self = base::Ref(this), hasTold](GenericModalButton) {
            if (self) *hasTold = true;
        };
        _messages->ShowWithOkButton(_localization->getLocalizedText(textId + "_TITLE"),
                                    _localization->getLocalizedText(textId), onAnswer, true, MessageMood::Serious);
        return true;
    }

    base::Ref<IContext> _context;
    base::Ref<LocalGameSave> _save;
    base::Ref<IScreensManager> _screens;
    base::Ref<IModalsManager> _modals;
    base::Ref<GenericModalFactory> _messages;
    base::Ref<ILocalizationManager> _localization;
    bool _hasToldOfDamage = false, _hasToldOfStoring = false;
};

SERVICE(SaveTroubleNotice).After("PlayerSaveGameMonitor");

base::Async<FlowNext> TellOfSaveTrouble(Flow& flow) {
    const auto notice = flow.Context.Resolve<SaveTroubleNotice>();
    const auto modals = flow.Context.Resolve<IModalsManager>();
    while (notice->Tell()) {
        do {
            co_await base::NextFrame();
        } while (modals->IsShowingAModal(true));
    }
    co_return FlowNext::GoOn;
}

FLOW_ACTION(TellOfSaveTrouble, ScreenType::Map, 0);

}  // namespace

}  // namespace Zelk
