/*
 * Picks a team's emblem from a configured list and puts its two sprites on a background and a logo
 * image, with a fallback entry for an unknown uid or index.
 */
#include "hud/social/TeamLogoView.h"

#include "engine/assets/Assets.h"

namespace Zelk {

DESCRIBE(TeamLogoConfig, FIELD(Uid), FIELD(Logo), FIELD(Background));
DESCRIBE(TeamsLogoConfig, FIELD(TeamLogoConfigs), FIELD(FallbackTeamLogoConfig));
DESCRIBE(TeamLogoView, BASE(engine::Component), FIELD(_actionButton), FIELD(_background), FIELD(_logo));

const TeamLogoConfig& TeamsLogoConfig::GetTeamLogoConfig(std::string_view uid) const {
    const auto found = std::ranges::find(TeamLogoConfigs, uid, &TeamLogoConfig::Uid);
    // An empty uid goes to the fallback even if some entry has an empty Uid too.
    return uid.empty() || found == TeamLogoConfigs.end() ? FallbackTeamLogoConfig : *found;
}

const TeamLogoConfig& TeamsLogoConfig::GetTeamLogConfigByIndex(int index) const {
    return index < 0 || index >= int(TeamLogoConfigs.size()) ? FallbackTeamLogoConfig : TeamLogoConfigs[size_t(index)];
}

void TeamsLogoConfig::Validate() const {
    for (const TeamLogoConfig& logo : TeamLogoConfigs) {
        // One image is enough for a logo, so only an entry that lacks both is logged.
        if (!logo.Logo && !logo.Background) base::LogError("Team Logo Config has missing images: {}", logo.Uid);
    }
}

void TeamLogoView::OnCreate() {
    // The callback is read at the click, so it may be set after OnCreate.
    if (_actionButton) _actionButton->Clicked.Add(this, [this] { _clickCallback(); });
}

void TeamLogoView::Setup(std::string_view uid) { Setup(_teamsLogoConfig->GetTeamLogoConfig(uid)); }

void TeamLogoView::Setup(const TeamLogoConfig& logo) {
    _background->sprite = logo.Background;
    // Without a sprite the image is switched off, which also hides what an earlier Setup left
    // there.
    _background->SetEnabled(bool(logo.Background));
    _logo->sprite = logo.Logo;
    _logo->SetEnabled(bool(logo.Logo));
}

}  // namespace Zelk
