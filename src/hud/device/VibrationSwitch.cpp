/*
 * Works out anew whether vibrations are on, at start and whenever the settings, the config or the
 * passed levels change, and passes the result to IVibrationsWrapper.
 */
#include "config/IConfig.h"
#include "config/tables/System.h"
#include "core/context/Services.h"
#include "core/device/IVibrationsWrapper.h"
#include "logic/locks/ILockManager.h"
#include "player/ILocationManager.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {

// Vibrations are on while the player's switch, the table and the lock "vibration" all allow it.
class VibrationSwitch : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        // Takes whatever arguments the three events carry and ignores them, since Refresh reads
        // its inputs afresh.
        const auto refresh = [this](const auto&...) { Refresh(); };
        context.Resolve<UserSettings>()->VibrationsSettingsChanged.Add(this, refresh);
        context.Resolve<IConfig>()->OnConfigUpdated.Add(this, refresh);
        context.Resolve<ILocationManager>()->LevelPassed.Add(this, refresh);
        Refresh();
    }

private:
    void Refresh() {
        const bool isOffered = _context->Resolve<IConfig>()->GetDefault<SystemConfig>()->VibrationsEnabled &&
                               !_context->Resolve<ILockManager>()->IsLocked("vibration", LockItemType::Other);
        // Holds the offer alone, without the player's switch. When vibrations are offered but
        // switched off, this is true while the wrapper gets false.
        _context->Resolve<UserSettings>()->VibrationsGlobalyON = isOffered;
        const bool isWanted = _context->Resolve<UserSettings>()->VibrationsON();
        _context->Resolve<IVibrationsWrapper>()->SetEnabled(isOffered && isWanted);
    }

    base::Ref<IContext> _context;
};
SERVICE(VibrationSwitch).After("IEpisodicScenesManager");

}  // namespace Zelk
