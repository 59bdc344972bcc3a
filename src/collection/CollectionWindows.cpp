/*
 * Opens the collection's windows in the order intro, waiting packs, album, and ties them to the
 * map flow, the popup queue and the album's door. Introduce and RevealPacks answer whether the
 * player went through to the end; false stops what would have followed, so the album is not pushed
 * on someone who was led away. A co_await may outlast the player's context, which is why _context
 * is tested again before its next use.
 */
#include "collection/CollectionWindows.h"

#include "collection/CollectionManager.h"
#include "collection/CollectionResourceManager.h"
#include "collection/packs/CardsRewardScreenController.h"
#include "core/context/Services.h"
#include "core/device/Unasked.h"
#include "hud/downloads/AwaitDownload.h"
#include "hud/flow/FlowAction.h"
#include "hud/frame/WindowDoor.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "ui/input/IInputManager.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsTags.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(CollectionWindows, ICardRewards).After("CollectionManager");

static base::Async<> OpenAlbum(IContext& context) {
    return context.Resolve<CollectionWindows>()->ShowCollectionsModal();
}
static std::string AlbumLockReason(IContext& context) {
    return context.Resolve<CollectionManager>()->IsLocked() ? WindowDoor::OpensLater : "";
}
WINDOW_DOOR(CollectionMainModal, {.lockReason = AlbumLockReason, .open = OpenAlbum});

// If no tutorial has brought it.
static base::Async<FlowNext> IntroduceCards(Flow& flow) {
    const bool isDue = flow.Context.Resolve<CollectionManager>()->ShouldShowIntro() && Unasked::Of(flow.Context).popups;
    if (isDue) co_await flow.Context.Resolve<CollectionWindows>()->ShowIntroModal();
    // The step does not stop the flow, whether the intro was due or not.
    co_return FlowNext::GoOn;
}
FLOW_ACTION(IntroduceCards, ScreenType::Map, FlowOrder::Tutorial + 50);

// The packs that no reward window has shown, such as a level's.
class WonCardsPriorityHandler : public PrizePriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    bool ShouldShow(ScreenType) override { return _context->Resolve<CollectionManager>()->HasUnrevealedPack(); }
    base::Async<bool> Show() override {
        // Asked again because the packs may have been revealed since the queue last asked. The
        // result tells whether there was something to reveal.
        const bool isDue = ShouldShow({});
        if (isDue) co_await _context->Resolve<CollectionWindows>()->ShowCardsRewardScreen();
        co_return isDue;
    }

private:
    base::Ref<IContext> _context;
};
POPUP_HANDLER(WonCardsPriorityHandler);

bool CollectionWindows::IsCollectionReward(const std::string& currencyUid) const {
    return CollectionManager::IsCollectionItem(currencyUid);
}

base::Async<> CollectionWindows::ShowIntroModal() { co_await Introduce(); }

base::Async<bool> CollectionWindows::Introduce() {
    const auto collection = _context->Resolve<CollectionManager>();
    if (!collection->ShouldShowIntro()) co_return true;
    const base::Hold pictures = _context->Resolve<CollectionResourceManager>()->Use();
    const ModalEnd end = co_await _context->Resolve<IModalsBuilder>()->Open(ModalsType::CollectionIntroModal);
    // A dropped or merged intro is not reported to the collection as closed. Every other end is
    // reported, yet only ModalEnd::Closed goes on to the packs.
    if (!_context || end == ModalEnd::Dropped || end == ModalEnd::Merged) co_return false;
    collection->OnIntroModalClosed();
    if (end != ModalEnd::Closed) co_return false;
    co_return co_await RevealPacks();
}

base::Async<> CollectionWindows::ShowCollectionsModal() {
    const auto resources = _context->Resolve<CollectionResourceManager>();
    if (!resources->IsLoaded()) {
        const auto arrival = AwaitBundles(*this, _context, {CollectionResourceManager::CardsBundle});
        const bool goesOn = co_await arrival;
        if (!goesOn || !_context) co_return;
    }
    // What is new comes first, and then what was asked for.
    const base::Hold pictures = resources->Use();
    const bool hasSeenIntro = co_await Introduce();
    if (!hasSeenIntro || !_context) co_return;
    // If the intro was shown, it has gone through the waiting packs already, and with an empty
    // queue this returns true at once. It does its work when no intro was due.
    const bool hasSeenPacks = co_await RevealPacks();
    if (!hasSeenPacks || !_context) co_return;
    const auto album = _context->Resolve<IModalsBuilder>()->Open<ModalsController>(
        {}, {.tag = ModalsTags::Collection, .type = ModalsType::CollectionMainModal});
    co_await album;
}

base::Async<> CollectionWindows::ShowCardsRewardScreen() { co_await RevealPacks(); }

base::Async<bool> CollectionWindows::RevealPacks() {
    const auto collection = _context->Resolve<CollectionManager>();
    const auto resources = _context->Resolve<CollectionResourceManager>();
    while (_context && collection->HasUnrevealedPack()) {
        // Taken before the loading below, because GetCardIcon keeps a picture only while there is
        // a user. It lasts until this pack's screen has gone.
        const base::Hold pictures = resources->Use();
        // The pack leaves the queue before its screen opens, so a player who is led away does not
        // see it again. Its cards have been his since they were drawn, and the packs behind it
        // keep waiting.
        const CardPack pack = collection->TakeUnrevealedPack();
        std::vector<std::string> sets;
        for (const AwardedCard& awarded : pack) sets.push_back(awarded.card->SetUid);
        {
            // Input is blocked for this scope only, so for about as long as LoadCardsAtlases is
            // willing to wait.
            const base::Hold fingersOff = _context->Resolve<IInputManager>()->Block();
            co_await resources->LoadCardsAtlases(sets);
        }
        // The player may be on his way to another screen by now, and would see them over its curtain.
        while (_context && _context->Resolve<IScreensManager>()->IsTransitionInProgress()) co_await base::NextFrame();
        if (!_context) co_return false;
        const auto screen = _context->Resolve<IModalsBuilder>()->Open<CardsRewardScreenController>(
            [pack](auto& modal) { modal.SetRewards(pack); });
        const ModalEnd end = co_await screen;
        if (end != ModalEnd::Closed) co_return false;
    }
    co_return true;
}

}  // namespace Zelk
