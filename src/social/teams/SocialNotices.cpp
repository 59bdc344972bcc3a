/*
 * Puts the team's refusals, errors and news before the player, as a floating text or as a message
 * with an OK button. ShowError and ShowLostTeam both end in ShowInfo, which translates the keys.
 */
#include "social/teams/SocialNotices.h"

#include "core/device/Connectivity.h"
#include "core/text/ILocalizationManager.h"
#include "engine/ui/Label.h"
#include "player/IAccountManager.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

bool SocialNotices::RefuseIfOffline(const IContext& context, engine::SceneObject* target) {
    if (Connectivity::Reachable) return false;
    context.Resolve<IFloatingTextManager>()->ShowFloatingText(target, "OFFLINE_CONNECTION_PROBLEM");
    return true;
}

void SocialNotices::ShowError(const IContext& context, const std::string& errorKey,
                              const std::vector<base::FormatArgument>& args) {
    // Success carries no key, so callers can pass on a result without checking it first.
    if (!errorKey.empty()) ShowInfo(context, "TEAM_ERROR_TITLE", errorKey, args);
}

void SocialNotices::ShowInfo(const IContext& context, const std::string& titleKey, const std::string& textKey,
                             const std::vector<base::FormatArgument>& args) {
    const auto texts = context.Resolve<ILocalizationManager>();
    context.Resolve<GenericModalFactory>()->ShowWithOkCloseButton(texts->getLocalizedText(titleKey),
                                                                  texts->getLocalizedTextWithArgs(textKey, args));
}

void SocialNotices::ShowLostTeam(const IContext& context) {
    const auto account = context.Resolve<IAccountManager>();
    // The name is free text typed by a player, so it goes in as a literal.
    ShowInfo(context, "TEAM_LOST_TITLE", "TEAM_LOST_TEXT", {engine::Label::Literal(account->LostTeam())});
    // Forgotten once shown, so the next opening of the window does not tell it again.
    account->ForgetLostTeam();
}

}  // namespace Zelk
