#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/Event.h"
#include "base/OrderedMap.h"
#include "core/context/IContext.h"

namespace Zelk {

// A post has been shared.
struct POIShareClickEvent {};

ENUM(POIGiftKind, Likes, Shares);

// So many likes, or so many shares, earn a gift. After one is collected, its kind rests for a while.
class POIGifts : public base::Service, public IContextInitializable {
public:
    struct State {
        int count = 0, target = 5;
        int64_t secondsOfRest = 0;
        base::OrderedMap<std::string, int> reward = {};

        bool IsComplete() const { return count >= target; }
    };
    base::Event<POIGiftKind> Counted;  // towards its gift

    void InitializeByContext(IContext& context) override;

    State StateOf(POIGiftKind kind) const;
    // Pays a gift that is complete, and shows it.
    base::Async<> Collect(POIGiftKind kind);

private:
    void OnLikeTriggered(const std::string& contentUid);
    void OnPOIShareTriggered(const POIShareClickEvent&);
    void MarkCollected(POIGiftKind kind);

    base::Ref<IContext> _context;
    base::OrderedSet<std::string> _likedContentThisSession;  // taking a like back and giving it again counts once
};

}  // namespace Zelk
