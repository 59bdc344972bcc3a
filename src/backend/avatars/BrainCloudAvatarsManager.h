#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

namespace Zelk {

class BrainCloudManager;
class IConfig;

// Pictures of other players, for screens that show a crowd. The server is asked once in a run.
class BrainCloudAvatarsManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Exactly so many, for AsyncAvatar. Where the server has too few or cannot be reached, the game's own fill up.
    base::Async<std::vector<std::string>> GetNumberOfAvatars(int number);

private:
    base::Async<> FetchUserAvatars();

    base::Ref<BrainCloudManager> _backend;
    base::Ref<IConfig> _config;
    std::optional<std::vector<std::string>> _cachedResult;
};

}  // namespace Zelk
