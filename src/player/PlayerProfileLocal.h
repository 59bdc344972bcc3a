#pragma once

#include "core/context/IContext.h"
#include "core/device/Preferences.h"
#include "player/IPlayerManager.h"
#include "player/LastLevelPlayedData.h"

namespace Zelk {

// Two switches of this device, and the level that was played last, which travels with the save.
class PlayerProfileLocal : public base::Service, public IContextInitializable {
public:
    explicit PlayerProfileLocal(std::shared_ptr<Preferences> preferences) : _preferences(std::move(preferences)) {}
    void InitializeByContext(IContext& context) override;

    bool IsTutorialEnabled() const;
    void SetTutorialEnabled(bool isEnabled) { Set("TutorialEnabled", isEnabled); }
    bool IsNarrativeEnabled() const { return _preferences->GetInt("NarrativeEnabled", 1) == 1; }
    void SetNarrativeEnabled(bool isEnabled) { Set("NarrativeEnabled", isEnabled); }

    // What the save holds; nothing was played yet where that cannot be read. Give it back changed to keep the change,
    // which the next save of the player takes along.
    LastLevelPlayedData GetLastLevelPlayedData() const;
    void SetLastLevelPlayedData(const LastLevelPlayedData& data);
    void MarkDataUsed();  // the map has dealt with it

private:
    void Set(const char* key, bool value);

    std::shared_ptr<Preferences> _preferences;
    base::Ref<IContext> _context;
    base::Ref<IPlayerManager> _playerManager;
};

}  // namespace Zelk
