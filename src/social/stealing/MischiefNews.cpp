/*
 * Fetches thefts from the backend, charges the wallet for them and keeps them as news until the
 * player has read them. Replies land in the waiting list, which is worked off when the player is
 * on a map, the list of news is closed and the save has arrived. Two lists of hashes in the save
 * carry the state over a restart: one of thefts already dealt with by Charge, one of thefts that
 * are read or were never news. An entity is deleted from the backend only when its theft is in the
 * second list.
 */
#include "social/stealing/MischiefNews.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "config/IConfig.h"
#include "config/tables/City.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/text/StringHash.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/ISaveArrival.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "social/stealing/StealingManager.h"
#include "social/stealing/windows/StealWindows.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(MischiefNews).After("StealingManager");

// Thefts come with the reply to a changed profile, and after a pause the profile has not changed.
static void LookForThefts(IContext& context) {
    if (const auto news = context.Find<MischiefNews>()) news->AskBackend();
}
GAME_HOOK(CameBack, Last, LookForThefts);
GAME_HOOK(FirstScreenShown, Last, LookForThefts);

static Theft TheftOf(const BCEntity& entity) {
    BCStealEntityData data;
    try {
        data = JsonConvertExtensions::DeserializeObject<BCStealEntityData>(entity.Data.text);
    } catch (const base::BadData&) {  // it takes nothing, and is deleted like the others
    }
    const auto& summary = data.Thief.SummaryFriendData;
    const StealPerson thief{data.ThiefUid, data.Thief.Name, data.Thief.PictureUrl,
                            summary ? summary->Country.Or("US") : "US"};
    // The hash comes from the theft's own id where there is one, so two entities with the same
    // TheftId count as one theft, yet each is deleted by its own EntityId.
    const std::string& id = data.TheftId.empty() ? entity.EntityId : data.TheftId;
    return {entity.EntityId, StringHash(id), thief, std::max(data.Amount, 0), entity.CreatedAt};
}

static bool IsAmong(const Theft& theft, const std::vector<int>& hashes) {
    return std::ranges::find(hashes, theft.hash) != hashes.end();
}

// Far more are remembered than the backend lets wait.
static void Note(const Theft& theft, std::vector<int>& hashes) {
    constexpr size_t mostHashes = 100;
    if (IsAmong(theft, hashes)) return;
    // New hashes go to the back, so the front is the oldest: the 101st pushes out the first.
    hashes.push_back(theft.hash);
    if (hashes.size() > mostHashes) hashes.erase(hashes.begin());
}

void MischiefNews::InitializeByContext(IContext& context) {
    _context = &context;
    context.Resolve<IAccountManager>()->StealFetchUpdate.Add(this, &MischiefNews::FetchRecentSteals);
    context.Resolve<BrainCloudManager>()->OnAuthenticationFinished.Add(this, [this] { AskBackend(); });
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(
        this, [this](ScreenType, ScreensController*) { HandleWaitingSteals(); });
}

// Looked up anew at each call, so it follows the current player. There must be a player with a
// StealState by then.
PBGame::PBStealState& MischiefNews::State() const {
    return *_context->Resolve<IPlayerManager>()->Player()->PlayerDO().StealState;
}

base::Async<> MischiefNews::AskBackend() {
    const auto backend = _context->Resolve<BrainCloudManager>();
    if (!backend->IsAuthenticated() || !_context->Resolve<StealingManager>()->IsEnvironmentReady()) co_return;
    try {
        const std::vector<BCEntity> entities = co_await backend->Send(Backend::GetEntities, BCEntityTypes::Steal);
        // The service may have lost its context during the wait.
        if (_context) FetchRecentSteals(entities);
    } catch (const BackendError&) {  // they come with the next profile
    }
}

// The backend tells of each until it is told to forget it, which is done once the player has read of it.
void MischiefNews::FetchRecentSteals(const std::vector<BCEntity>& entities) {
    // An empty reply leaves alone what is still waiting. Any other replaces it, since unforgotten
    // thefts come again with each reply and would pile up.
    if (entities.empty()) return;
    _waiting.clear();
    for (const BCEntity& entity : entities) _waiting.push_back(TheftOf(entity));
    HandleWaitingSteals();
}

bool MischiefNews::MayHandleSteals() const {
    // The lock keeps the recent thefts from changing under a list that is open.
    const bool isOnMap = HasAny(ScreenType::Map, _context->Resolve<IScreensManager>()->TargetScreen());
    return !_waiting.empty() && !_isInboxLocked && isOnMap;
}

// They wait on if the player has gone on on another device, until this one has taken that over.
base::Async<> MischiefNews::HandleWaitingSteals() {
    if (!MayHandleSteals()) co_return;
    const bool mayBeBooked = co_await _context->Resolve<ISaveArrival>()->UntilSaveArrived();
    // Asked again because things may have changed during the wait. If two calls were waiting, the
    // first to go on empties the list and the second stops here.
    if (!mayBeBooked || !_context || !MayHandleSteals()) co_return;
    std::vector<Theft> thefts = std::exchange(_waiting, {});
    // Newest first, which is also the order of charging: when the wallet cannot cover them all,
    // the newest have the first claim on it.
    std::ranges::stable_sort(thefts, std::greater(), &Theft::createdAt);
    Charge(thefts);
    Announce(thefts);
    ForgetRead(std::move(thefts));
}

// First it is taken, then told: a theft that the wallet cannot cover takes nothing, and is no news. Nor does Vizo take
// anything from somebody who has not met him.
void MischiefNews::Charge(const std::vector<Theft>& thefts) {
    // Held until the method ends, so that it spans all the charges and the hashes noted for them.
    const base::Hold oneSave = _context->Resolve<IPlayerManager>()->HoldSaves();
    const std::string currency = _context->Resolve<IConfig>()->GetDefault<StealsConfig>()->CurrencyToSteal;
    const bool isKnown = _context->Resolve<StealingManager>()->IsIntroduced();
    for (const Theft& theft : thefts) {
        bool isNews = theft.amount > 0 && !IsAmong(theft, State().LastStealNewsHashes);
        // A theft of 50 that the wallet covers enters only the applied list. If it comes again
        // after a restart, it skips this block and is still news. One that cannot be covered
        // enters both lists, so it is neither charged nor told later.
        if (isNews && !IsAmong(theft, State().LastStealNewsHashesApplied)) {
            Transaction loss;
            loss.Spend(currency, theft.amount).AddTag(TransactionTag::Stolen);
            loss.SetAnalyticsData("vizo", "money_stolen", "");
            isNews = isKnown && _context->Resolve<IWalletManager>()->TryToMakeTransaction(loss);
        }
        Note(theft, State().LastStealNewsHashesApplied);
        if (!isNews) Note(theft, State().LastStealNewsHashes);
    }
}

void MischiefNews::Announce(const std::vector<Theft>& thefts) {
    std::vector<Theft> news = thefts;
    // Relies on Charge having run, which puts thefts that are no news into this list.
    std::erase_if(news, [this](const Theft& theft) { return IsAmong(theft, State().LastStealNewsHashes); });
    if (news.empty()) return;
    _recent = std::move(news);
    _pendingCount = int(_recent.size());
    _context->Resolve<GameNotificationManager>()->Leaf(NotifierType::VizoNotifier).SetNotifier(1);
    if (const auto hud = _context->Resolve<GenericHudManager>(); hud->IsHudVisible()) hud->RefreshHud();
    PendingStealsIncreased.Guarded();
}

// Takes its own copy, as the caller's list may change during the wait. Unread thefts are passed
// over, so the backend tells of them again.
base::Async<> MischiefNews::ForgetRead(std::vector<Theft> thefts) {
    const bool hasArrived = co_await _context->Resolve<ISaveArrival>()->UntilSaveArrived();
    if (!hasArrived || !_context) co_return;
    for (const Theft& theft : thefts) {
        if (!IsAmong(theft, State().LastStealNewsHashes)) continue;
        _context->Resolve<BrainCloudManager>()->Tell(Backend::DeleteEntity, theft.entityId);
    }
}

base::Async<> MischiefNews::Show() {
    // A second call while the list is open returns at once.
    if (std::exchange(_isInboxLocked, true)) co_return;
    _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Stolen);
    const ModalEnd end = co_await ShowMischiefNewsModal(*_context);
    _isInboxLocked = false;
    if (!_context) co_return;
    // A dropped window counts as unread: the badge, the count and the entities stay.
    if (end != ModalEnd::Dropped && _pendingCount > 0) {
        _pendingCount = 0;
        // The hashes must be noted before ForgetRead, which skips any theft that is not among
        // them.
        for (const Theft& theft : _recent) Note(theft, State().LastStealNewsHashes);
        _context->Resolve<GameNotificationManager>()->Leaf(NotifierType::VizoNotifier).ResetNotifier();
        ForgetRead(_recent);
    }
    // Takes up the thefts that came in while the list was open and were held by the lock.
    HandleWaitingSteals();
}

}  // namespace Zelk
