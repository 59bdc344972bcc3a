#pragma once

#include "core/context/IContext.h"
#include "ui/screens/ISpecializedResourceManager.h"

namespace Zelk {

// Follows the player's location at each change of screens. The game ships no edited entries, as all of them have become
// tables, so there is nothing to wait for and nothing that could fail.
class LocalConfig : public base::Service, public ISpecializedResourceManager {
public:
    void Init(IContext& playerContext);
    base::Async<> TryReload(std::string screenName, ScreenType screen) override;
    bool IsRequired() const override { return true; }
    const std::string& LoadedLocationUid() const { return _loadedLocationUid; }

private:
    base::Ref<IContext> _context;
    std::string _loadedLocationUid;
};

}  // namespace Zelk
