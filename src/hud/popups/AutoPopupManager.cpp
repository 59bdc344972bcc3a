/*
 * Picks the windows that open by themselves on the current screen and runs them one after another.
 * The config table gives each screen a row of handler names with priorities and conditions;
 * ShowForCurrentScreen goes through that row twice, first for handlers that have a prize to tell
 * of, then for the rest. ShowPopup runs one handler, waits until all it led to is over, and
 * decides whether the next may follow. The limit is kept with FlowController's WindowsInARow,
 * which code outside this class can also change, and with _prizesInARow for passes that show
 * prizes alone.
 */
#include "hud/popups/AutoPopupManager.h"

#include "config/tables/Store.h"
#include "core/context/Services.h"
#include "core/device/Unasked.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowController.h"
#include "hud/flow/FlowMessages.h"
#include "logic/bindings/LuaManager.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/modals/ModalSequences.h"
#include "ui/modals/ModalsController.h"
#include "ui/screens/IScreensManager.h"

#include <algorithm>

namespace Zelk {

SERVICE(AutoPopupManager);

namespace {

// What comes of a pop-up until the player is at rest again.
struct Sequence : base::Object {
    // Listens from its construction on, so it has to exist before the handler's Show is called, or
    // a window pushed at once would be missed.
    explicit Sequence(IContext& context) {
        const auto modals = context.Resolve<IModalsManager>();
        modals->ModalPushed.Add(this, [this](ModalsController&) { hasAsked = true; });
        modals->ModalShown.Add(this, [this](ModalsController&) { windows++; });
        const auto messages = context.Resolve<MessageDispatcher>();
        messages->AddListener<LevelFlowRequestedEvent>(this, [this](auto&) { leadsToLevel = true; });
        messages->AddListener<EventFlowRequestedEvent>(this, [this](auto&) { leadsToLevel = true; });
    }
    // Being pushed and being shown are counted apart: a window can be asked for and yet be gone
    // before it is seen, which leaves hasAsked true and windows at 0.
    bool hasAsked = false, leadsToLevel = false;
    int windows = 0;
};

// Compares names without regard to case, over the single bits 0 to 30, which keeps the shifted
// value a positive int. What matches none of them is left to the general parser.
std::optional<ScreenType> ScreenNamed(const std::string& name) {
    const auto same = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    for (int bit = 0; bit < 31; bit++) {
        if (std::ranges::equal(base::ToText(ScreenType(1 << bit)), name, same)) return ScreenType(1 << bit);
    }
    return base::Parse<ScreenType>(name);
}

}  // namespace

void AutoPopupManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _screens = context.Resolve<IScreensManager>();
    _modals = context.Resolve<IModalsManager>();
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        if (update.Has<AutoPopupPriorityConfig>()) InitScreenHandlers();
    });
    InitScreenHandlers();
}

void AutoPopupManager::InitScreenHandlers() {
    const auto rows = _config->Get<AutoPopupPriorityConfig>();
    // An empty table leaves the rows from before in force, since the map is cleared after this
    // check.
    if (rows.empty()) return base::LogError("AutoPopupPriorityConfig is missing");
    _rowByScreenType.clear();
    for (const auto& [uid, row] : rows) {
        if (row->Screens.empty()) BDebug::LogError(LogCat::Flow, "AutoPopupPriorityConfig {} has empty Screens", uid);
        if (row->Priorities.empty()) base::LogError("AutoPopupPriorityConfig {} has empty Priorities", uid);
        // The first row to name a screen keeps it. If a second row names it too, that is logged
        // and the second row does not apply there, though its other screens still count.
        for (const std::string& name : row->Screens) {
            const auto screen = ScreenNamed(name);
            if (!screen) {
                BDebug::LogError(LogCat::Flow, "AutoPopupPriorityConfig {} has non parseable screen: {}", uid, name);
            } else if (const auto [held, isNew] = _rowByScreenType.try_emplace(int(*screen), row); !isNew) {
                BDebug::LogError(LogCat::Flow, "Attempt to configure {} to already defined screen type: {} by {}", uid,
                                 base::ToText(*screen), held->second->Uid);
            }
        }
    }
}

std::shared_ptr<ModalPriorityHandlerBase>
AutoPopupManager::GetModalPriorityHandlerBaseByName(const std::string& handlerName) {
    // A name without a handler is stored as null, so this also finds earlier misses, and the
    // registry is searched and the miss logged just once per name.
    if (const auto* known = _modalHandlerByName.Find(handlerName)) return *known;
    std::shared_ptr<ModalPriorityHandlerBase> handler;
    if (const auto* maker = base::Registry<PopupHandlerMaker>::Find(handlerName)) {
        handler = maker->make();
        handler->InitializeByContext(*_context);
    } else {
        // No error: the table may be newer than the game. The content check knows the names that are meant.
        BDebug::Log(LogCat::General, "Couldn't find handler with name: {}", handlerName);
    }
    return _modalHandlerByName[handlerName] = handler;
}

std::string AutoPopupManager::PrizeOf(const std::string& handlerName) {
    const auto handler = GetModalPriorityHandlerBaseByName(handlerName);
    return handler ? handler->Prize() : "";
}

// Both parameters are taken by value because the coroutine goes on using them after its caller's
// temporaries are gone.
base::Async<FlowNext> AutoPopupManager::ShowForCurrentScreen(std::function<bool()> isCalledAway, bool onlyPrizes) {
    if (!Unasked::Of(*_context).popups) co_return FlowNext::GoOn;
    const ScreenType screen = _screens->TargetScreen();
    const auto* row = _rowByScreenType.Find(int(screen));
    if (!row) {
        BDebug::LogError(LogCat::General, "ScreenType {} doesn't have any AutoPopupScreenHandler",
                         base::ToText(screen));
        co_return FlowNext::GoOn;
    }
    // The present visit is taken off: with MinimumScreenVisits at 2, a count of 2 gives 1 and is
    // too early, while a count of 3 gives 2 and passes.
    const int earlierVisits = _screens->GetVisitsCountPerSession(screen) - 1;
    const int most = (*row)->MaxAutoPopupsInARow;  // below 0: any number
    const auto flow = _context->Resolve<FlowController>();
    // A copy, because a config update during one of the waits below may clear the map that the row
    // came from. Lower priorities come first, and equal ones keep their order in the table.
    auto entries = (*row)->Priorities;
    std::ranges::stable_sort(entries, {}, [](const auto& entry) { return entry.Priority; });
    // Asked again before each window, because the one before may have used up the limit or changed
    // the answer. With a limit of 2, counts of 0 and 1 pass and 2 does not. The script and the
    // handler come last, so they are not asked when a number already rules the entry out.
    const auto isDue = [&](const auto& entry) {
        const std::string& condition = entry.AutoPopupCondition;
        if (most >= 0 && (onlyPrizes ? _prizesInARow : flow->WindowsInARow) >= most) return false;
        if (earlierVisits < entry.MinimumScreenVisits) return false;
        if (!condition.empty() && !_context->Resolve<LuaManager>()->CachedEvaluateExpression(condition)) return false;
        const auto handler = GetModalPriorityHandlerBaseByName(entry.HandlerName);
        return handler && handler->ShouldShow(screen);
    };
    const auto isAway = [&] { return _screens->TargetScreen() != screen || (isCalledAway && isCalledAway()); };
    const bool hasPrize =
        std::ranges::any_of(entries, [this](const auto& entry) { return !PrizeOf(entry.HandlerName).empty(); });
    // A full pass offers again what was left; a pass for prizes alone still skips it.
    if (!onlyPrizes) _leftForLater.clear();
    if (flow->WindowsInARow == 0) _prizesInARow = 0;
    // A prize that still flies leads on to the next window.
    const bool isBusy = _context->Resolve<IGenericModalsBlocker>()->IsBlocked();
    if (onlyPrizes && (isBusy || (hasPrize && _modals->IsShowingAModal(true))))
        co_await _context->Resolve<IModalSequences>()->AtRest();

    for (const auto& entry : entries) {
        while (true) {  // one handler may have several prizes
            // The prize is read before and after the window. If it is still the same, it was not
            // taken and is set aside, or this loop would offer it again; if there is a new one,
            // the next round offers that.
            const std::string prize = PrizeOf(entry.HandlerName);
            if (prize.empty() || _leftForLater.contains(prize) || !isDue(entry)) break;
            if (isAway()) co_return FlowNext::Stop;
            const FlowNext next = co_await ShowPopup(entry.HandlerName, true);
            if (PrizeOf(entry.HandlerName) == prize) _leftForLater.insert(prize);
            if (next == FlowNext::Stop) co_return FlowNext::Stop;
        }
    }
    if (onlyPrizes) co_return FlowNext::GoOn;
    for (const auto& entry : entries) {
        if (isAway()) co_return FlowNext::Stop;
        // An entry that still has a prize belongs to the loop above, even if it was set aside
        // there, and gets no second turn here.
        if (!PrizeOf(entry.HandlerName).empty() || !isDue(entry)) continue;
        if (co_await ShowPopup(entry.HandlerName, false) == FlowNext::Stop) co_return FlowNext::Stop;
    }
    co_return FlowNext::GoOn;
}

// The name is copied into the coroutine, which needs it again after the handler has finished.
base::Async<FlowNext> AutoPopupManager::ShowPopup(std::string name, bool isPrize) {
    if (_modals->IsShowingAModal(true)) {
        const auto* active = _modals->CurrentActiveModal();
        const std::string activeName = active ? ClassName(typeid(*active)) : "";
        BDebug::LogError(LogCat::Flow,
                         "Autopopup: {} can't be invoked because something else pushed uncontrolled popups, stopping "
                         "any other autopopup,\nCurrent active modal: {}\nQueue: {}",
                         name, activeName, _modals->LogQueue());
        if (active && !active->IsVisible()) {
            BDebug::LogError(LogCat::Flow, "Current active modal is not visible: {}", activeName);
        }
        co_return FlowNext::Stop;
    }

    const auto flow = _context->Resolve<FlowController>();
    const int windowsBefore = flow->WindowsInARow;
    // Noted before the handler runs, so that a level already waiting is told apart from one that
    // this window asked for.
    const bool isLevelAwaited = flow->IsLevelAwaited();
    const Sequence sequence(*_context);
    const auto handler = GetModalPriorityHandlerBaseByName(name);
    const bool isShown = co_await handler->Show();
    if (!_modals) co_return FlowNext::Stop;  // the game is restarting
    // A handler that opened nothing does not use up the limit, and the next entry gets its turn.
    if (!isShown) co_return FlowNext::GoOn;
    if (!sequence.hasAsked) {
        BDebug::LogError(LogCat::Flow,
                         "Autopopup hasn't led to any popup: {}, please recheck handler stopping other autopopups",
                         name);
        co_return FlowNext::Stop;
    }
    // What the window leads to is part of it, whoever opens that: a board, a prize, a map.
    co_await _context->Resolve<IModalSequences>()->AtRest();
    // It has been swept away unseen, or the player has something better to do. A level that waits already comes last.
    if (sequence.windows == 0 || (sequence.leadsToLevel && !isLevelAwaited)) co_return FlowNext::Stop;
    if (isPrize) _prizesInARow++;
    // Starting from 1, a prize that brought three windows gives 2, while another pop-up with three
    // windows gives at least 4. The larger value is kept in the second case because the count may
    // have been raised meanwhile.
    flow->WindowsInARow = isPrize ? windowsBefore + 1 : std::max(flow->WindowsInARow, windowsBefore + sequence.windows);
    co_return FlowNext::GoOn;
}

}  // namespace Zelk
