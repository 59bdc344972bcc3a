#include "collection/CollectionWindows.h"

#include "collection/CollectionManager.h"
#include "collection/CollectionResourceManager.h"
#include "collection/packs/CardsRewardScreenController.h"
#include "core/context/Services.h"
#include "hud/bottom/HudTab.h"
#include "hud/downloads/AwaitDownload.h"
#include "hud/flow/FlowAction.h"
#include "hud/popups/AutoPopupManager.h"
#include "ui/input/IInputManager.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

SERVICE(CollectionWindows, ICardRewards).After("CollectionManager");

static base::Async<> OpenCardsTab(IContext& context) {
    return context.Resolve<CollectionWindows>()->ShowCollectionsModal();
}
HUD_TAB(Collection, {.open = OpenCardsTab});

// For the intro, if no tutorial has brought it, and for the packs that no reward window has shown, such as a level's.
static base::Async<FlowNext> RevealWonCards(Flow& flow) {
    const auto collection = flow.Context.Resolve<CollectionManager>();
    const bool isIntroDue = collection->ShouldShowIntro() && !AutoPopupManager::IsMuted;
    const bool isDue = isIntroDue || collection->HasUnrevealedPack();
    if (!isDue || flow.WindowsShown > 0) co_return FlowNext::GoOn;
    const auto windows = flow.Context.Resolve<CollectionWindows>();
    co_await windows->ShowIntroModal();
    co_await windows->ShowCardsRewardScreen();
    co_return FlowNext::GoOn;
}
FLOW_ACTION(RevealWonCards, ScreenType::Map, FlowOrder::Tutorial + 50);

bool CollectionWindows::IsCollectionReward(const std::string& currencyUid) const {
    return CollectionManager::IsCollectionItem(currencyUid);
}

base::Async<> CollectionWindows::ShowIntroModal() {
    const auto collection = _context->Resolve<CollectionManager>();
    if (!collection->ShouldShowIntro()) co_return;
    const base::Hold pictures = _context->Resolve<CollectionResourceManager>()->Use();
    const ModalEnd end = co_await _context->Resolve<IModalsBuilder>()->Open(ModalsType::CollectionIntroModal);
    if (!_context || end == ModalEnd::Dropped || end == ModalEnd::Merged) co_return;
    collection->OnIntroModalClosed();
    if (end == ModalEnd::Closed) co_await ShowCardsRewardScreen();
}

base::Async<> CollectionWindows::ShowCollectionsModal() {
    const auto resources = _context->Resolve<CollectionResourceManager>();
    if (!resources->IsLoaded()) {
        const auto arrival = AwaitBundles(*this, _context, {CollectionResourceManager::CardsBundle});
        const bool goesOn = co_await arrival;
        if (!goesOn || !_context) co_return;
    }
    const auto collection = _context->Resolve<CollectionManager>();
    if (collection->ShouldShowIntro()) co_return co_await ShowIntroModal();
    if (collection->HasUnrevealedPack()) co_return co_await ShowCardsRewardScreen();

    const base::Hold pictures = resources->Use();
    const auto album = _context->Resolve<IModalsBuilder>()->Open<ModalsController>(
        {}, {.tag = ModalsTags::Collection, .type = ModalsType::CollectionMainModal});
    co_await album;
}

base::Async<> CollectionWindows::ShowCardsRewardScreen() {
    const auto collection = _context->Resolve<CollectionManager>();
    const auto resources = _context->Resolve<CollectionResourceManager>();
    while (_context && collection->HasUnrevealedPack()) {
        const base::Hold pictures = resources->Use();
        const CardPack pack = collection->TakeUnrevealedPack();
        std::vector<std::string> sets;
        for (const AwardedCard& awarded : pack) sets.push_back(awarded.card->SetUid);
        {
            const base::Hold fingersOff = _context->Resolve<IInputManager>()->Block();
            co_await resources->LoadCardsAtlases(sets);
        }
        if (!_context) co_return;
        const auto screen = _context->Resolve<IModalsBuilder>()->Open<CardsRewardScreenController>(
            [pack](auto& modal) { modal.SetRewards(pack); });
        const ModalEnd end = co_await screen;
        if (end != ModalEnd::Closed) co_return;
    }
}

}  // namespace Zelk
