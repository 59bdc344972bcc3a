#pragma once

#include "base/Format.h"
#include "core/context/IContext.h"

namespace engine {
class SceneObject;
}

// How the team window and the chat tell that something cannot be done.
namespace Zelk::SocialNotices {

// True if the device is offline; a floating text says so then, over the target or in the middle.
bool RefuseIfOffline(const IContext& context, engine::SceneObject* target = nullptr);
// A message that must be confirmed. Nothing is shown for an empty key.
void ShowError(const IContext& context, const std::string& errorKey,
               const std::vector<base::FormatArgument>& args = {});
void ShowInfo(const IContext& context, const std::string& titleKey, const std::string& textKey,
              const std::vector<base::FormatArgument>& args = {});
// Of which the account knows the name. Then the player has been told.
void ShowLostTeam(const IContext& context);

}  // namespace Zelk::SocialNotices
