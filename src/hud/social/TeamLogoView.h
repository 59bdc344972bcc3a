#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace Zelk {

struct TeamLogoConfig {
    DESCRIBED;
    std::string Uid;
    engine::Asset<engine::Sprite> Logo, Background;  // either may be missing
};

// content/settings/TeamLogos.json
struct TeamsLogoConfig {
    DESCRIBED;
    std::vector<TeamLogoConfig> TeamLogoConfigs;  // in the order of the picker
    TeamLogoConfig FallbackTeamLogoConfig;

    static engine::Asset<TeamsLogoConfig> Load() { return engine::Asset<TeamsLogoConfig>("TeamLogos"); }
    // Both give the fallback where there is no such logo.
    const TeamLogoConfig& GetTeamLogoConfig(std::string_view uid) const;
    const TeamLogoConfig& GetTeamLogConfigByIndex(int index) const;
    void Validate() const;
};

// A team's logo in any size: the template teams/Logo, then  _logo->Setup(team.Icon.View());
class TeamLogoView : public engine::Component {
public:
    DESCRIBED;

    void Setup(std::string_view uid);
    void Setup(const TeamLogoConfig& logo);
    // For a template that gives it an _actionButton.
    void SetClickCallback(base::Delegate<> clickCallback) { _clickCallback = std::move(clickCallback); }

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Button> _actionButton;
    base::Ref<engine::Image> _background, _logo;
    engine::Asset<TeamsLogoConfig> _teamsLogoConfig = TeamsLogoConfig::Load();
    base::Delegate<> _clickCallback;
};

}  // namespace Zelk
