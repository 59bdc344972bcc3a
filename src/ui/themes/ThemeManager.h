#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "core/device/MultiDevice.h"
#include "ui/screens/IScreensManager.h"
#include "ui/themes/IEventLooks.h"
#include "ui/themes/IThemeManager.h"

namespace Zelk {

// Loads the themes that run now, and remembers which of them the player has unlocked. They are chosen when the tables
// come or change, so none ends in the middle of a game.
class ThemeManager : public base::Service, public IThemeManager, public IContextInitializable {
public:
    using LockTest = std::function<bool(const std::string& themeUid)>;

    void InitializeByContext(IContext& context) override;
    // Once the tables are there. Done when the themes are loaded.
    base::Async<> Initialize();
    // Once the player is there. Until then, what was unlocked in an earlier game counts.
    void Setup(LockTest isLocked, IEventLooks* events = nullptr);
    // Asks the locks anew: after each level that is won.
    void SaveLockStatusLocally();
    bool IsLocked(const std::string& themeUid) const;

    std::string GetThemedTransition(const std::string& name) const override;
    engine::Vec4 GetHSVAdjust(const std::string& eventUid, bool forceEventTheme) const override;

protected:
    std::string GetThemedName(ThemePlacementId placementId, const std::string& additionalFilter,
                              const std::string& eventUid, bool forceEventTheme) const override;

private:
    base::Async<> LoadThemes();
    void OnConfigUpdated(const ConfigUpdate& update);
    engine::Asset<ThemeDefinition> GetEventTheme(const std::string& requiredEventUid, bool onAnyScreen) const;
    std::string LockKey(const std::string& themeUid) const;
    template <class Ask>
    auto FirstAnswer(Ask ask) const;

    base::Ref<IConfig> _config;
    base::Ref<Preferences> _preferences;
    base::Ref<MultiDevice> _user;
    base::Ref<IScreensManager> _screens;
    base::Ref<IEventLooks> _events;
    LockTest _isLocked;
    base::OrderedMap<std::string, engine::Asset<ThemeDefinition>> _themeDefinitions;
    base::Async<> _loading;
};

}  // namespace Zelk
