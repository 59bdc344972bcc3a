#pragma once

#include "hud/frame/HudDoors.h"

namespace Zelk {

// The ways into the collection from the rest of the game. Each is done when its windows have gone, however they went.
class CollectionWindows : public base::Service, public ICardRewards, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    // The intro and then the first pack; nothing unless CollectionManager::ShouldShowIntro.
    base::Async<> ShowIntroModal();
    // The album, after what the player has not seen of it yet: the intro, packs that wait. One who has not got its
    // pictures watches them come first.
    base::Async<> ShowCollectionsModal();

    bool IsCollectionReward(const std::string& currencyUid) const override;
    base::Async<> ShowCardsRewardScreen() override;  // each pack that waits, one after the other

private:
    // These end with false if the player was led away from them.
    base::Async<bool> Introduce();
    base::Async<bool> RevealPacks();

    base::Ref<IContext> _context;
};

}  // namespace Zelk
