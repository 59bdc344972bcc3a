#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "base/OrderedMap.h"
#include "core/context/IContext.h"

namespace Zelk {

class Preferences;
class RPCService;

struct LikeInfo {
    int Count = 0;
    bool Liked = false;
};

// Who likes which post. The device remembers what it last knew, so that a heart answers at once; the player's changes
// go to the server with each save, when a feed closes and when the connection returns, if need be in the next run.
class POILikesManager : public base::Service, public IContextInitializable {
public:
    base::Event<const std::string&> OnLikeEvent;  // not when one is taken back
    base::Event<> Updated;                        // by the server

    void InitializeByContext(IContext& context) override;

    LikeInfo ReadLikeInfoFromLocalStorage(const std::string& contentUid) const;
    // Likes it, or takes the like back.
    LikeInfo Like(const std::string& contentUid);
    // Asks for those that the server has not told of in this run. False if that has failed.
    base::Async<bool> GetAllLikeInfo(std::vector<std::string> contentUids);
    base::Async<> StoreLikeState();

private:
    struct Change {
        bool liked = false;
        bool wasSent = false;  // the server may have it, so it can only be overruled, not withdrawn
    };

    void TakeFromServer(const std::string& contentUid, LikeInfo told);
    void SetLocal(const std::string& contentUid, LikeInfo info);
    void RestorePending();
    void KeepPending();

    base::Ref<IContext> _context;
    base::Ref<Preferences> _preferences;
    base::OrderedMap<std::string, Change> _pending;
    base::OrderedSet<std::string> _changedThisSession, _likesRequestedThisSession;
    bool _isStoring = false;
};

}  // namespace Zelk
