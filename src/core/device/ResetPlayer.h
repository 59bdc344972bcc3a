#pragma once

#include "base/Event.h"
#include "core/device/Preferences.h"

namespace Zelk {

// Wipes the player from this device. Whoever keeps local data of the player adds a step that deletes it; one that
// fails does not save the others' data.
class ResetPlayer : public base::Service {
public:
    class Steps {
    public:
        template <class... Handler>
        void Add(Handler... handler) {
            _steps.emplace_back(std::move(handler)...);
        }

    private:
        friend class ResetPlayer;
        std::vector<base::Delegate<>> _steps;
    };

    // The settings are whole numbers, and stay: whoever plays next sees and hears the game on the same device.
    explicit ResetPlayer(std::shared_ptr<Preferences> preferences, std::vector<std::string> settings = {})
        : _preferences(std::move(preferences)), _settings(std::move(settings)) {}

    void ResetLocalPlayer();

    Steps DeleteLocalData;

    // Both until the game has restarted.
    bool IsPlayerResetInThisSession = false;  // nothing of the player is saved
    bool ShouldNotRestart = false;            // the account was deleted: signing out does not load another one

private:
    std::shared_ptr<Preferences> _preferences;
    std::vector<std::string> _settings;
};

}  // namespace Zelk
