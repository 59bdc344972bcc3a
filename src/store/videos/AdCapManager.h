#pragma once

#include "base/Async.h"
#include "config/tables/Store.h"
#include "core/context/IContext.h"

namespace Zelk {

class IPlayerManager;

// Counts, in the save, how many videos of each placement were watched and how many of them the server did not know.
// Each count runs for a window of time that begins with its first video.
class AdCapManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    bool IsWatchCapReached(const AdPlacementConfig& placement) const;
    int GetWatchCapCooldownEnd(const AdPlacementConfig& placement) const;  // Unix seconds; 0 below the cap
    void RecordWatchedAd(const AdPlacementConfig& placement);

    bool IsValidationCapReached(const AdPlacementConfig& placement) const;
    void RecordValidationFail(const AdPlacementConfig& placement);
    // Asks the server, unless the placement does without. Nothing if there is no answer; to ask again about the same
    // film, name it alike.
    base::Async<std::optional<bool>> IsAdRewardValidated(const AdPlacementConfig& placement, std::string film);

private:
    int CapOf(const AdPlacementConfig& placement) const;
    int EndOfFullWindow(const std::string& key, int cap) const;
    void Count(const std::string& key, int windowSeconds);

    base::Ref<IContext> _context;
    base::Ref<IPlayerManager> _playerManager;
};

}  // namespace Zelk
