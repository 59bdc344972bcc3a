/*
 * Runs the album window: events of the view become calls to the collection, or coroutines that
 * open further windows and wait for them. In the other direction, a change in the collection makes
 * Refresh hand new view models to the view. Run keeps the coroutines in _flows so that OnHide can
 * stop them; a flow started without it would outlast the album. The token bar and the wild card
 * button share _wildCardsOnTheirWay: ShowTokenGain sets it, each arriving card lowers it and
 * CountWildCards subtracts it.
 */
#include "collection/CollectionResourceManager.h"
#include "collection/album/AlbumModalController.h"
#include "collection/album/CollectionCompleteModalController.h"
#include "collection/album/CollectionContentModalController.h"
#include "collection/album/CollectionMainModalViewPresenter.h"
#include "collection/wild/WildCardRewardScreenController.h"
#include "collection/wild/WildCardTransformScreenController.h"
#include "collection/wild/WildCardUseModalController.h"
#include "core/analytics/events/InteractionEvents.h"
#include "hud/rewards/IRewardPresenter.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/input/IInputManager.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

// Leads from the album into its windows and back. These flows end when the album closes.
class CollectionMainModalController : public AlbumModalController<CollectionMainModalViewPresenter> {
protected:
    void OnSetView() override;
    void OnShow() override;
    void OnHide() override;

private:
    void Run(base::Async<> flow);
    void Refresh();
    void OnSetChanged(const std::string&) { Refresh(); }
    base::Async<> LoadPictures(std::vector<std::string> setUids);

    // The flows take the set by value: the reference that comes with the event may be gone when
    // they resume after a wait.
    base::Async<> OpenSet(CardSetRow set);
    base::Async<> ClaimSet(CardSetRow set);

    base::Async<> ShowTokenGain();
    void CountWildCards();
    void OnTokenBarTap();
    void OnWildCardTap();
    base::Async<> ExplainWildCards();
    base::Async<> SpendWildCard();
    std::vector<std::string> SetsWithMissingCards() const;
    std::string WhyWildCardsWait() const;

    std::vector<base::Async<>> _flows;
    int _wildCardsOnTheirWay = 0;  // the player has them, but the button does not count them yet
};
MODAL(CollectionMainModal, CollectionMainModalController);

void CollectionMainModalController::OnSetView() {
    auto& view = View();
    view.InfoModalButtonPressed.Add(this, [this] {
        ModalsBuilder->Open<ModalsController>({},
                                              {.tag = ModalsTags::Collection, .type = ModalsType::CollectionInfoModal});
    });
    view.CardsModalButtonPressed.Add(this, [this](const CardSetRow& set) { Run(OpenSet(set)); });
    view.ClaimSetButtonPressed.Add(this, [this](const CardSetRow& set) { Run(ClaimSet(set)); });
    view.StateSeen.Add(this, [this](const std::string& setUid) { _collection->MarkSetStateAsSeen(setUid); });
    view.TokenProgress().Clicked().Add(this, &CollectionMainModalController::OnTokenBarTap);
    view.WildCardButton().Clicked().Add(this, &CollectionMainModalController::OnWildCardTap);
}

void CollectionMainModalController::OnShow() {
    ModalsController::OnShow();
    _collection->CollectionSetChanged.Add(this, &CollectionMainModalController::OnSetChanged);
    Refresh();
    if (!_collection->NoteVisit()) {
        View().ScrollToNewCards();
        return Run(ShowTokenGain());
    }
    // New tokens wait until the tutorial has led into a set and back.
    const int price = _collection->Catalog().TokensPerWildCard();
    // The bar shows the state before the gain, and the delta is not reset, so that OpenSet finds
    // it later. With a price of 10, 23 tokens and a delta of 16, shown is 7 and the bar stands at
    // 7 of 10. The wild cards beyond shown / price, here all of them, count as still on their way.
    const int shown = _collection->WildCardTokenAmount() - _collection->WildCardTokenAmountDelta();
    _wildCardsOnTheirWay = _collection->WildCards() - shown / price;
    View().TokenProgress().SetProgress(shown % price, price);
    CountWildCards();
    View().PlayTutorial();
}

void CollectionMainModalController::OnHide() {
    _collection->CollectionSetChanged.RemoveAll(this);
    // The exchange empties _flows first, so the loop runs over a vector of its own, whatever
    // happens to _flows meanwhile.
    for (auto& flow : std::exchange(_flows, {})) flow.Stop();
}

void CollectionMainModalController::Run(base::Async<> flow) {
    // Finished flows are dropped here, so the list does not grow while the album stays open. A
    // flow may call Run itself, as OpenSet does: it is not done yet and therefore stays in the
    // list.
    std::erase_if(_flows, [](const auto& earlier) { return earlier.IsDone(); });
    _flows.push_back(std::move(flow));
}

void CollectionMainModalController::Refresh() {
    std::vector<CollectionSetViewModel> sets;
    for (const CardSetRow& set : _collection->Catalog().Sets()) sets.emplace_back(set, *_collection);
    View().Setup(std::move(sets));
}

base::Async<> CollectionMainModalController::LoadPictures(std::vector<std::string> setUids) {
    // The hold is a local of the coroutine, so the block lasts until the atlases are loaded and
    // then ends by itself.
    const base::Hold fingersOff = _services->Resolve<IInputManager>()->Block();
    co_await _services->Resolve<CollectionResourceManager>()->LoadCardsAtlases(std::move(setUids));
}

// --- Sets ---

base::Async<> CollectionMainModalController::OpenSet(CardSetRow set) {
    if (!CollectionSetViewModel(set, *_collection).IsOpen()) co_return;
    const auto pictures = LoadPictures({set->Uid});
    co_await pictures;
    const auto content = ModalsBuilder->Open<CollectionContentModalController>(
        [set](auto& modal) { modal.SetupData(set); }, {.tag = ModalsTags::Collection});
    co_await content;
    if (!_collection) co_return;  // the game has ended meanwhile
    _collection->MarkSetAsSeen(set->Uid);
    // A delta above zero is a gain not yet played, such as the one that OnShow holds back on the
    // first visit.
    if (_collection->WildCardTokenAmountDelta() > 0) Run(ShowTokenGain());
}

base::Async<> CollectionMainModalController::ClaimSet(CardSetRow set) {
    const auto pictures = LoadPictures({set->Uid});
    co_await pictures;
    // The claim comes before the celebration: closing the album in between stops the windows but
    // does not take the claim back. Without a reward the flow ends and opens nothing.
    const Granted reward = _collection->Claim(set->Uid);
    if (!reward) co_return;
    const auto complete = ModalsBuilder->Open<CollectionCompleteModalController>(
        [set](auto& modal) { modal.Setup(set); }, {.tag = ModalsTags::Collection});
    co_await complete;
    if (!_services) co_return;
    _services->Resolve<IRewardPresenter>()->Show(
        reward, {.SubtitleText = "ENDLESS_TREASURE_REWARD_SUBTITLE", .Mode = ShowMode::Immediate});
}

// --- Wild cards ---

void CollectionMainModalController::CountWildCards() {
    // The player can spend a card that is still on its way, so the difference could fall below
    // zero.
    View().WildCardButton().SetCount(std::max(0, _collection->WildCards() - _wildCardsOnTheirWay));
}

// The bar fills with what was won since the last visit. Each time that it is full, a wild card leaves it.
base::Async<> CollectionMainModalController::ShowTokenGain() {
    const base::Ref bar = &View().TokenProgress();
    const int price = _collection->Catalog().TokensPerWildCard();
    int gain = _collection->WildCardTokenAmountDelta();
    int shown = (_collection->WildCardTokenAmount() - gain) % price;
    // Cleared before the first wait, so that a later call does not play the same tokens again. The
    // gain has to be read before this.
    _collection->ResetWildCardTokenDelta();
    // With a price of 10, 7 tokens shown and a gain of 16, (7 + 16) / 10 puts two cards on their
    // way. The loop fills 7 to 10 and leaves a gain of 13, then fills 0 to 10 and leaves 3. The
    // last Fill goes from 0 to 3.
    _wildCardsOnTheirWay = (shown + gain) / price;
    CountWildCards();
    bar->SetProgress(shown, price);

    while (shown + gain >= price) {
        co_await bar->Fill(shown, price, price).Done();
        gain -= price - shown;
        // The next round starts from an empty bar. Before the reward screen opens, the flow waits
        // until the album is on top and no modal is queued, so that the screen does not cut in on
        // another window.
        shown = 0;
        while (!View().IsOnTop() || _services->Resolve<IModalsManager>()->HasModalInQueue()) co_await base::NextFrame();
        const std::string whyItWaits = WhyWildCardsWait();
        const WildCardArrival arrival{.textId = whyItWaits.empty() ? "COLLECTION_WILD_WON_TEXT" : whyItWaits,
                                      .from = &bar->WildCard(),
                                      .to = &View().WildCardButton().Owner(),
                                      .onShown = {bar.Get(), [bar, price] { bar->SetProgress(0, price); }},
                                      .onHitIcon = {this, [this] {
                                                        _wildCardsOnTheirWay--;
                                                        CountWildCards();
                                                    }}};
        const auto screen =
            ModalsBuilder->Open<WildCardRewardScreenController>([arrival](auto& modal) { modal.SetWildCard(arrival); });
        co_await screen;
        // The bar can be destroyed while the screen is open, and the Ref is tested for that before
        // the next use.
        if (!bar) co_return;
    }
    if (gain > 0) bar->Fill(shown, shown + gain, price);
}

void CollectionMainModalController::OnTokenBarTap() {
    LogInteraction("tap_on_hud", "collections", "use_wild_card");
    ModalsBuilder->Open(ModalsType::WildCardTokenModal);
}

// The button stays in front of the window that it has opened, and closes it again.
void CollectionMainModalController::OnWildCardTap() {
    for (const ModalsType type : {ModalsType::WildCardModal, ModalsType::WildCardUseModal}) {
        if (_services->Resolve<IModalsManager>()->IsShowingModal(type, true))
            return ModalsBuilder->CreateModalView(type).Hide();
    }
    Run(_collection->WildCards() > 0 ? SpendWildCard() : ExplainWildCards());
}

base::Async<> CollectionMainModalController::ExplainWildCards() {
    const base::Hold lifted = View().WildCardButton().Lift();
    co_await ModalsBuilder->Open(ModalsType::WildCardModal);
}

std::vector<std::string> CollectionMainModalController::SetsWithMissingCards() const {
    std::vector<std::string> incomplete;
    for (const CardSetRow& set : _collection->Catalog().Sets()) {
        if (!_collection->MissingCardsOf(set->Uid).empty()) incomplete.push_back(set->Uid);
    }
    return incomplete;
}

// The id of a text; empty while there is a card to choose.
std::string CollectionMainModalController::WhyWildCardsWait() const {
    // Missing cards are checked first, so the hint to unlock a set does not appear while there is
    // still a card to choose.
    if (!SetsWithMissingCards().empty()) return "";
    const bool canOpenMore = std::ranges::any_of(_collection->Catalog().Sets(), [this](const CardSetRow& set) {
        return CollectionSetViewModel(set, *_collection).State == CardSetState::Locked;
    });
    return canOpenMore ? "COLLECTION_UNLOCK_SET_HINT" : "COLLECTION_ALBUM_FULL";
}

base::Async<> CollectionMainModalController::SpendWildCard() {
    if (const std::string why = WhyWildCardsWait(); !why.empty()) {
        _services->Resolve<IFloatingTextManager>()->ShowFloatingText(why);
        co_return;
    }
    co_await LoadPictures(SetsWithMissingCards());

    // Shared with the window, which gets it through Setup to put the choice there; the shared
    // pointer keeps it alive on both sides. If the card is still null after the wait, nothing was
    // chosen and the flow ends.
    const auto chosen = std::make_shared<CardRow>();
    {
        // The inner block ends the lift as soon as the window has closed, before the
        // transformation starts from the button.
        const base::Hold lifted = View().WildCardButton().Lift();
        const auto choice =
            ModalsBuilder->Open<WildCardUseModalController>([chosen](auto& modal) { modal.Setup(chosen); });
        co_await choice;
    }
    if (!*chosen) co_return;
    CountWildCards();
    // The row is brought into view first, because its centre is where the card flies to. A set
    // that is not listed gives null, and the change then goes without a target.
    const CollectionSetItem* row = View().FocusOnSet((*chosen)->SetUid);
    const WildCardChange change{.card = *chosen,
                                .from = &View().WildCardButton().Owner(),
                                .to = row ? &row->CenterPoint() : nullptr,
                                .onCardHitSetItem = {this, &CollectionMainModalController::Refresh}};
    ModalsBuilder->Open<WildCardTransformScreenController>([change](auto& modal) { modal.SetData(change); });
}

}  // namespace Zelk
