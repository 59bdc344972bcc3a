#include "base/Frame.h"
#include "core/context/Services.h"
#include "core/text/ILocalizationManager.h"
#include "engine/assets/Folders.h"
#include "player/LocalGameSave.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

namespace {

// Tells the player, once each, that progress cannot be stored and that a save was damaged: either would look like a
// game that forgets. It waits for a quiet moment at home.
class SaveTroubleNotice : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _save = context.Resolve<LocalGameSave>();
        _screens = context.Resolve<IScreensManager>();
        _modals = context.Resolve<IModalsManager>();
        _messages = context.Resolve<GenericModalFactory>();
        _localization = context.Resolve<ILocalizationManager>();
        base::Frame::Update.Add(this, &SaveTroubleNotice::Look);
    }

private:
    void Look() {
        if (_save->WasSaveSetAside()) Tell("SAVE_DAMAGED", _hasToldOfDamage);
        if (_save->HasStoreFailed() || engine::Folders::IsTemporary()) Tell("SAVE_NOT_STORED", _hasToldOfStoring);
    }

    void Tell(const char* textId, bool& hasTold) {
        if (hasTold || _screens->TargetScreen() != ScreenType::EpisodeScreen) return;
        if (_screens->IsTransitionInProgress() || _modals->IsShowingAModal(true)) return;
        hasTold = true;
        _messages->ShowWithOkButton(_localization->getLocalizedText(textId + std::string("_TITLE")),
                                    _localization->getLocalizedText(textId), {}, true, MessageMood::Serious);
    }

    base::Ref<LocalGameSave> _save;
    base::Ref<IScreensManager> _screens;
    base::Ref<IModalsManager> _modals;
    base::Ref<GenericModalFactory> _messages;
    base::Ref<ILocalizationManager> _localization;
    bool _hasToldOfDamage = false, _hasToldOfStoring = false;
};

SERVICE(SaveTroubleNotice).After("PlayerSaveGameMonitor");

}  // namespace

}  // namespace Zelk
