#pragma once

#include "core/IContext.h"
#include "ui/screens/IScreensBuilder.h"

namespace Zelk {

// The way into a level, from wherever the player is.
class LevelStarter : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _screens = context.Resolve<IScreensBuilder>(); }
    void StartLevel(const std::string& levelUid);

private:
    base::Ref<IScreensBuilder> _screens;
};

}  // namespace Zelk
