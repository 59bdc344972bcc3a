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

static Theft TheftOf(const BCEntity& entity) {
    BCStealEntityData data;
    try {
        data = JsonConvertExtensions::DeserializeObject<BCStealEntityData>(entity.Data.text);
    } catch (const base::BadData&) {  // it takes nothing, and is deleted like the others
    }
    const auto& summary = data.Thief.SummaryFriendData;
    const StealPerson thief{data.ThiefUid, data.Thief.Name, data.Thief.PictureUrl,
                            summary ? summary->Country.Or("US") : "US"};
    return {entity.EntityId, StringHash(entity.EntityId), thief, std::max(data.Amount, 0), entity.CreatedAt};
}

static bool IsAmong(const Theft& theft, const std::vector<int>& hashes) {
    return std::ranges::find(hashes, theft.hash) != hashes.end();
}

static std::vector<int> HashesOf(const std::vector<Theft>& thefts) {
    std::vector<int> hashes;
    for (const Theft& theft : thefts) hashes.push_back(theft.hash);
    return hashes;
}

void MischiefNews::InitializeByContext(IContext& context) {
    _context = &context;
    context.Resolve<IAccountManager>()->StealFetchUpdate.Add(this, &MischiefNews::FetchRecentSteals);
    context.Resolve<BrainCloudManager>()->OnAuthenticationFinished.Add(this, [this] { AskBackend(); });
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(
        this, [this](ScreenType, ScreensController*) { HandleWaitingSteals(); });
}

PBGame::PBStealState& MischiefNews::State() const {
    return *_context->Resolve<IPlayerManager>()->Player()->PlayerDO().StealState;
}

base::Async<> MischiefNews::AskBackend() {
    const auto backend = _context->Resolve<BrainCloudManager>();
    if (!backend->IsAuthenticated() || !_context->Resolve<StealingManager>()->IsEnvironmentReady()) co_return;
    try {
        const std::vector<BCEntity> entities = co_await backend->Send(Backend::GetEntities, BCEntityTypes::Steal);
        if (_context) FetchRecentSteals(entities);
    } catch (const BackendError&) {  // they come with the next profile
    }
}

void MischiefNews::FetchRecentSteals(const std::vector<BCEntity>& entities) {
    if (entities.empty()) return;
    _waiting.clear();
    for (const BCEntity& entity : entities) _waiting.push_back(TheftOf(entity));
    HandleWaitingSteals();
}

void MischiefNews::HandleWaitingSteals() {
    const bool isOnMap = HasAny(ScreenType::Map, _context->Resolve<IScreensManager>()->TargetScreen());
    if (_waiting.empty() || _isInboxLocked || !isOnMap) return;
    std::vector<Theft> thefts = std::exchange(_waiting, {});
    // Those that are still unread are gone from the backend by now, and must stay known as charged.
    for (const Theft& known : _recent) {
        if (_pendingCount > 0 && !IsAmong(known, HashesOf(thefts))) thefts.push_back(known);
    }
    std::ranges::stable_sort(thefts, std::greater(), &Theft::createdAt);
    Announce(thefts);
    Charge(std::move(thefts));
}

void MischiefNews::Announce(const std::vector<Theft>& thefts) {
    std::vector<Theft> news = thefts;
    std::erase_if(news, [](const Theft& theft) { return theft.amount < 1; });
    const auto unread =
        std::ranges::count_if(news, [&](const Theft& theft) { return !IsAmong(theft, State().LastStealNewsHashes); });
    if (unread == 0) return;
    _recent = std::move(news);
    _pendingCount = int(unread);
    _context->Resolve<GameNotificationManager>()->Leaf(NotifierType::VizoNotifier).SetNotifier(1);
    if (const auto hud = _context->Resolve<GenericHudManager>(); hud->IsHudVisible()) hud->RefreshHud();
    PendingStealsIncreased.Guarded();
}

// The backend may forget a theft only when the save has it. A wallet that cannot cover them all loses nothing.
base::Async<> MischiefNews::Charge(std::vector<Theft> thefts) {
    const auto playerManager = _context->Resolve<IPlayerManager>();
    int64_t total = 0;
    for (const Theft& theft : thefts) total += IsAmong(theft, State().LastStealNewsHashesApplied) ? 0 : theft.amount;
    {
        const base::Hold oneSave = playerManager->HoldSaves();
        State().LastStealNewsHashesApplied = HashesOf(thefts);
        Transaction loss;
        loss.Spend(_context->Resolve<IConfig>()->GetDefault<StealsConfig>()->CurrencyToSteal, total);
        loss.AddTag(TransactionTag::Stolen).SetAnalyticsData("vizo", "money_stolen", "");
        if (total > 0) _context->Resolve<IWalletManager>()->TryToMakeTransaction(loss);
    }
    const bool isSaved = co_await playerManager->ForceSave();
    if (!isSaved || !_context) co_return;
    for (const Theft& theft : thefts)
        _context->Resolve<BrainCloudManager>()->Tell(Backend::DeleteEntity, theft.entityId);
}

base::Async<> MischiefNews::Show() {
    if (std::exchange(_isInboxLocked, true)) co_return;
    _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Stolen);
    const ModalEnd end = co_await ShowMischiefNewsModal(*_context);
    _isInboxLocked = false;
    if (!_context) co_return;
    if (end != ModalEnd::Dropped && !_recent.empty()) {
        _pendingCount = 0;
        State().LastStealNewsHashes = HashesOf(_recent);
        _context->Resolve<IPlayerManager>()->Save();
        _context->Resolve<GameNotificationManager>()->Leaf(NotifierType::VizoNotifier).ResetNotifier();
    }
    HandleWaitingSteals();
}

}  // namespace Zelk
