/*
 * Keeps chains of free and paid steps that are taken strictly in order, and runs the window that
 * offers them. The chains are built from the config, while the player's data holds only the uid of
 * the last step taken in each; where a chain stands is worked out from the two. TakeFree records a
 * free step and OnPurchased a paid one, so the purchase flow itself writes no progress. ShowModal
 * alternates between the window and Take until the chain ends, the player closes the window or he
 * has gone elsewhere.
 */
#include "store/treasure/EndlessTreasureManager.h"

#include "config/tables/Shop.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "core/text/LetterCase.h"
#include "hud/frame/HudDoors.h"
#include "logic/actions/SimpleAction.h"
#include "logic/bindings/BoundMember.h"
#include "player/IPlayerManager.h"
#include "player/IapPurchasedEvent.h"
#include "player/Player.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "store/treasure/EndlessTreasureController.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsTags.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(EndlessTreasureManager);

void EndlessTreasureManager::InitializeByContext(IContext& context) {
    _context = &context;
    BuildChains();
    context.Resolve<IConfig>()->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        // Progress is kept by uid apart from the chains, so they can be rebuilt at any time.
        if (update.Has<EndlessTreasureConfig>()) BuildChains();
    });
    context.Resolve<MessageDispatcher>()->AddListener(this, &EndlessTreasureManager::OnPurchased);
}

// --- The chains ---

static VisualType VisualTypeNamed(const std::string& name) {
    // Walks the enumerators by number, so they must stay without gaps and Purple must stay last; a
    // type added after it would not be found by name. Letter case does not matter, and an empty
    // name gives None without an error.
    for (int type = 0; type <= int(VisualType::Purple); type++) {
        if (ToUpperInvariant(base::ToText(VisualType(type))) == ToUpperInvariant(name)) return VisualType(type);
    }
    if (!name.empty()) BDebug::LogError(LogCat::Iap, "Unknown visual of an endless treasure item: {}", name);
    return VisualType::None;
}

static EndlessTreasure MakeTreasureStep(const std::string& chainUid, const PBConfig::EndlessTreasureConfigItem& item) {
    EndlessTreasure step{chainUid, item.Uid, item.SortOrder, item.Discount, VisualTypeNamed(item.Visual), {}, {}};
    if (!item.Reward.empty()) step.Reward = RewardsUtility::RewardStringToDict(item.Reward);
    // A step is either free or paid: when the row has both a reward and a product, the reward wins
    // and the product is dropped. Other methods rely on this and tell the two apart by Reward
    // alone.
    if (!step.Reward) step.StoreItemUid = item.StoreItemUid;
    if (!step.Reward && step.StoreItemUid.empty()) {
        BDebug::LogError(LogCat::Iap, "Reward is missing for endless treasure item: {}, fallback reward will be used",
                         item.Uid);
        // A row with neither would block its chain for good, so it becomes a free step.
        step.Reward = RewardDict{{"regular", 100}};
    }
    return step;
}

void EndlessTreasureManager::BuildChains() {
    _endlessTreasures.clear();
    for (const auto& [uid, row] : _context->Resolve<IConfig>()->Get<EndlessTreasureConfig>()) {
        Chain& chain = _endlessTreasures[uid];
        for (const auto& item : row->TreasuresList) chain.push_back(MakeTreasureStep(uid, item));
        // The steps are taken in this order; those with equal SortOrder keep the order of the
        // table.
        std::ranges::stable_sort(chain, {}, &EndlessTreasure::SortOrder);
    }
}

// --- Where a chain stands ---

base::OrderedMap<std::string, std::string>& EndlessTreasureManager::Progress() const {
    return _context->Resolve<IPlayerManager>()->Player()->PlayerDO().EndlessTreasureProgress;
}

std::string EndlessTreasureManager::GetLastClaimed(const std::string& chainUid) const {
    const std::string* stepUid = Progress().Find(chainUid);
    return stepUid ? *stepUid : "";
}

size_t EndlessTreasureManager::StepsTaken(const Chain& chain) const {
    const std::string last = chain.empty() ? "" : GetLastClaimed(chain.front().EndlessTreasureUid);
    if (last.empty()) return 0;
    const auto found = std::ranges::find(chain, last, &EndlessTreasure::Uid);
    // In a chain a, b, c with b taken last, b has index 1, so 2 steps are taken and c is next. A
    // step later added to the config ahead of b counts as taken as well.
    if (found != chain.end()) return size_t(found - chain.begin()) + 1;
    base::LogError("Couldn't find {} in endless treasure list of {}, uids should not be removed", last,
                   chain.front().EndlessTreasureUid);
    // With the last uid gone from the config the chain begins again at its first step.
    return 0;
}

bool EndlessTreasureManager::IsCompleted(const std::string& chainUid) const {
    const Chain* chain = _endlessTreasures.Find(chainUid);
    // An empty chain has 0 of 0 steps taken and so counts as completed, which keeps CanBeShown
    // from offering it. An unknown chain is not completed.
    return chain && StepsTaken(*chain) == chain->size();
}

bool EndlessTreasureManager::CanBeShown(const std::string& chainUid) const {
    return _endlessTreasures.contains(chainUid) && !IsCompleted(chainUid);
}

EndlessTreasureManager::Chain EndlessTreasureManager::GetWindow(const std::string& chainUid, bool withLastTaken) const {
    const Chain* chain = _endlessTreasures.Find(chainUid);
    if (!chain) {
        base::LogError("Couldn't find endless treasure with uid{}", chainUid);
        return {};
    }
    const auto next = chain->begin() + ptrdiff_t(StepsTaken(*chain));
    // With b taken last in a, b, c, d the window starts at c, or at b when the taken step is
    // wanted. The step back is left out at the very beginning, and the end is cut off at the end
    // of the chain, so the last windows are shorter.
    return Chain(next - (withLastTaken && next != chain->begin()),
                 std::ranges::next(next, NumberOfTreasuresAtATime, chain->end()));
}

std::optional<EndlessTreasure>
EndlessTreasureManager::GetCurrentEndlessTreasureItem(const std::string& chainUid) const {
    const Chain window = GetWindow(chainUid, false);
    // The window is empty for a completed chain as well as for an unknown one, for which GetWindow
    // also logs an error.
    return window.empty() ? std::nullopt : std::optional(window.front());
}

bool EndlessTreasureManager::Sells(std::string_view productUid) const {
    // Steps already taken are included, so a product counts as sold here whatever the player's
    // progress.
    const auto isStep = [&](const EndlessTreasure& step) { return step.StoreItemUid == productUid; };
    return std::ranges::any_of(_endlessTreasures,
                               [&](const auto& chain) { return std::ranges::any_of(chain.second, isStep); });
}

std::function<bool()> EndlessTreasureManager::WhileNext(const EndlessTreasure& step) const {
    // The test runs later, so it keeps copies of the uids instead of the step, and looks whether
    // the manager still exists.
    return [self = base::Ref(this), chainUid = step.EndlessTreasureUid, uid = step.Uid] {
        const auto next = self ? self->GetCurrentEndlessTreasureItem(chainUid) : std::nullopt;
        return next && next->Uid == uid;
    };
}

void EndlessTreasureManager::Reset(const std::string& chainUid) {
    // Without an entry StepsTaken gives 0, so the first step is open again.
    Progress().erase(chainUid);
    _context->Resolve<IPlayerManager>()->Save();
}

// --- Taking a step ---

Granted EndlessTreasureManager::TakeFree(const EndlessTreasure& step) {
    Transaction reward;
    // Only for steps with a reward: value() throws for a paid one.
    reward.Earn(step.Reward.value()).AddTag(TransactionTag::EndlessTreasure);
    reward.SetAnalyticsData("endless_treasure", step.EndlessTreasureUid, step.Uid);
    return _context->Resolve<Rewards>()->Grant(std::move(reward), [&] {
        const auto next = GetCurrentEndlessTreasureItem(step.EndlessTreasureUid);
        // The card may show an older state than the record. Checking here that the step is still
        // next keeps a second claim of the same step from being recorded.
        if (!next || next->Uid != step.Uid) return false;
        Progress()[step.EndlessTreasureUid] = step.Uid;
        return true;
    });
}

// One payment is one step. Of several chains that wait for the product, the one that the player has seen last gets it.
void EndlessTreasureManager::OnPurchased(const IapPurchasedEvent& purchase) {
    std::optional<EndlessTreasure> bought;
    for (const auto& [chainUid, chain] : _endlessTreasures) {
        const auto next = GetCurrentEndlessTreasureItem(chainUid);
        const bool isWaiting = next && !next->Reward && next->StoreItemUid == purchase.ProductUid;
        // If chains A and B both wait for the product, A is taken first and B replaces it only if
        // B was shown last. If neither was, the first one found keeps it.
        if (isWaiting && (!bought || chainUid == _lastShownChain)) bought = next;
    }
    // Purchases that no chain is waiting for end here.
    if (!bought) return;
    Progress()[bought->EndlessTreasureUid] = bought->Uid;
    // Told only after the progress is written, because the open window reads it at once to draw
    // the column.
    MovedOn.Guarded();
}

// The step is taken by value, as it is needed after the waits, when the caller's own may have
// gone. A free step is granted before its reward window opens, so the wait is only for the
// showing.
base::Async<> EndlessTreasureManager::Take(EndlessTreasure step, RewardViewOverride chest) {
    if (step.Reward) {
        auto showing = _context->Resolve<IRewardPresenter>()->Show(TakeFree(step),
                                                                   {.TitleText = "ENDLESS_TREASURE_REWARD_TITLE",
                                                                    .SubtitleText = "ENDLESS_TREASURE_REWARD_SUBTITLE",
                                                                    .ViewOverride = chest});
        co_await showing;
        co_return;
    }
    auto purchase = _context->Resolve<IapPurchaseProcessor>()->Purchase(
        step.StoreItemUid, {.PurchaseSource = "endless_treasure",
                            .IsOffered = WhileNext(step),
                            .ShowGenericRewardScreen = step.VisualType != VisualType::None,
                            .Tag = ModalsTags::EndlessTreasure,
                            .TransactionTag = TransactionTag::EndlessTreasure,
                            .RewardViewOverride = chest});
    const bool isBought = co_await purchase;
    if (isBought) co_return;
    BDebug::LogWarning(LogCat::Iap, "Couldn't purchase product {} for endless treasure {}", step.StoreItemUid,
                       step.Uid);
}

base::Async<> EndlessTreasureManager::ShowModal(std::string chainUid) {
    if (!_endlessTreasures.contains(chainUid))
        co_return base::LogError("Couldn't find treasure id of {} in config", chainUid);
    const auto screens = _context->Resolve<IScreensManager>();
    const ScreenType screen = screens->TargetScreen();
    // Set before the window opens, so that a payment arriving meanwhile goes to this chain first.
    _lastShownChain = chainUid;

    // Each round opens a new window, since a chosen step closes the old one. CanBeShown is asked
    // again every time and ends the loop after the last step.
    for (bool hasMovedOn = false; CanBeShown(chainUid);) {
        const auto visit = std::make_shared<TreasureVisit>(TreasureVisit{chainUid, hasMovedOn});
        auto window = _context->Resolve<IModalsBuilder>()->Open<EndlessTreasureController>(
            [visit](auto& modal) { modal.Setup(visit); },
            {.mode = ShowMode::Delayed, .tag = ModalsTags::EndlessTreasure});
        co_await window;
        // Nothing chosen means that the window was closed without a step to take.
        if (!visit->chosen || !_context) break;

        auto taking = Take(*visit->chosen, visit->chest);
        co_await taking;
        // The window comes back only on the screen where it was first asked for, not over one the
        // player has moved to during the payment or reward.
        if (!_context || screens->TargetScreen() != screen || screens->IsTransitionInProgress()) break;
        // True only if the step was really recorded. After a failed purchase the window returns
        // with the same column and nothing moves up.
        hasMovedOn = GetLastClaimed(chainUid) == visit->chosen->Uid;
    }
}

// --- For the tables ---

BOUND_MEMBER("endless_treasure:CanBeShown", &EndlessTreasureManager::CanBeShown);
BOUND_MEMBER("endless_treasure:IsCompleted", &EndlessTreasureManager::IsCompleted);
BOUND_MEMBER("endless_treasure:GetLastClaimed", &EndlessTreasureManager::GetLastClaimed);
BOUND_MEMBER("endless_treasure:Reset", &EndlessTreasureManager::Reset);
// The wrapper drops the result of ShowModal, so the caller does not wait for the window.
BOUND_MEMBER("endless_treasure:ShowModal",
             [](EndlessTreasureManager& treasures, const std::string& chainUid) { treasures.ShowModal(chainUid); });

static base::Async<> OpenEndlessTreasureModal(IContext& context, ActionParams params) {
    context.Resolve<IStoreOpener>()->AppendToPurchasePath("action");
    // Without a uid the chain named default is opened. The action is done at once and does not
    // wait until the window closes.
    context.Resolve<EndlessTreasureManager>()->ShowModal(params.Or("uid", "default"));
    co_return;
}
// Its first steps are free, so a typed link must not open a trail that is not on offer.
NAMED_ACTION("open_treasure", OpenEndlessTreasureModal, .NeverFromLinks = true);

}  // namespace Zelk
