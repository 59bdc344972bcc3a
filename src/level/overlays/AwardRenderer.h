#pragma once

#include "config/IConfig.h"
#include "config/tables/Levels.h"
#include "level/GameController.h"
#include "level/overlays/OverlaysRenderer.h"

namespace Zelk {

// What each row of Match3AwardsConfig says and plays: content/settings/AwardsSettings.json.
struct AwardsSettings {
    struct Instance {
        DESCRIBED;
        std::string AwardUid, LocalizedTextId, SoundId, SecondarySoundId;
    };
    DESCRIBED;
    std::vector<Instance> Settings;

    const Instance* FindByUid(std::string_view uid) const;
};

// Praises the player: a sound for a move of many matches, and a banner with its words for a victory.
class AwardRenderer : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;

    void InitializeByContext(IContext& context) override;
    void ForceDefaultValues() override { _lastShownAward.clear(); }
    // Draws among the highest awards that the count reaches, in a level never the same one twice in a row.
    void RenderAwardForCombo(int matchesCount);
    void RenderAward(const std::string& textId, const std::string& soundId, bool victory);

private:
    std::vector<const Match3AwardsConfig*> PickAwards(int matchesCount) const;
    void ShowAward(const std::string& textId, bool victory, std::vector<std::string> soundIds);

    float _secondsToPlaySound = 1;

    base::Ref<IConfig> _config;
    base::Ref<ILocalizationManager> _localization;
    base::Ref<GameController> _game;
    base::Ref<OverlaysRenderer> _overlays;
    std::string _lastShownAward;
    engine::Tween _playSoundTween;
};

}  // namespace Zelk
