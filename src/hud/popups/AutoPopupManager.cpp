#include "hud/popups/AutoPopupManager.h"

#include "config/tables/Store.h"
#include "core/context/Services.h"
#include "core/device/Unasked.h"
#include "core/log/BDebug.h"
#include "logic/bindings/BoundMember.h"
#include "logic/bindings/LuaManager.h"
#include "ui/modals/ModalsController.h"
#include "ui/screens/IScreensManager.h"

#include <algorithm>

namespace Zelk {

SERVICE(AutoPopupManager);
BOUND_MEMBER("popups.InARow", &AutoPopupManager::InARow);

namespace {

// Notes the first modal that an event tells of.
struct FirstModal : base::Object {
    explicit FirstModal(base::Event<ModalsController&>& event) { event.Add(this, &FirstModal::Hear); }
    void Hear(ModalsController& heard) {
        if (!modal) modal = &heard;
    }
    base::Ref<ModalsController> modal;
};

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
    if (rows.empty()) return base::LogError("AutoPopupPriorityConfig is missing");
    _rowByScreenType.clear();
    for (const auto& [uid, row] : rows) {
        if (row->Screens.empty()) BDebug::LogError(LogCat::Flow, "AutoPopupPriorityConfig {} has empty Screens", uid);
        if (row->Priorities.empty()) base::LogError("AutoPopupPriorityConfig {} has empty Priorities", uid);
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

base::Async<FlowNext> AutoPopupManager::ShowForCurrentScreen(int windowsBefore) {
    if (!Unasked::Of(*_context).popups) co_return FlowNext::GoOn;
    const ScreenType screen = _screens->TargetScreen();
    const auto* row = _rowByScreenType.Find(int(screen));
    if (!row) {
        BDebug::LogError(LogCat::General, "ScreenType {} doesn't have any AutoPopupScreenHandler",
                         base::ToText(screen));
        co_return FlowNext::GoOn;
    }
    const int earlierVisits = _screens->GetVisitsCountPerSession(screen) - 1;
    const int most = (*row)->MaxAutoPopupsInARow;  // below 0: any number
    _inARow = windowsBefore;
    auto entries = (*row)->Priorities;
    std::ranges::stable_sort(entries, {}, [](const auto& entry) { return entry.Priority; });

    for (const auto& entry : entries) {
        if (most >= 0 && _inARow >= most) break;
        if (_screens->TargetScreen() != screen) co_return FlowNext::Stop;  // the player is leaving
        if (earlierVisits < entry.MinimumScreenVisits) continue;
        const std::string& condition = entry.AutoPopupCondition;
        if (!condition.empty() && !_context->Resolve<LuaManager>()->CachedEvaluateExpression(condition)) continue;
        const auto handler = GetModalPriorityHandlerBaseByName(entry.HandlerName);
        if (!handler || !handler->ShouldShow(screen)) continue;
        const Outcome outcome = co_await ShowPopup(entry.HandlerName, handler);
        if (outcome == Outcome::Broken) co_return FlowNext::Stop;
        if (outcome == Outcome::Closed) _inARow++;
    }
    co_return FlowNext::GoOn;
}

base::Async<AutoPopupManager::Outcome> AutoPopupManager::ShowPopup(std::string name,
                                                                   std::shared_ptr<ModalPriorityHandlerBase> handler) {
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
        co_return Outcome::Broken;
    }

    const FirstModal pushed(_modals->ModalPushed);
    const bool isShown = co_await handler->Show();
    if (!_modals) co_return Outcome::Broken;
    if (!isShown) co_return Outcome::NotShown;
    if (!pushed.modal) {
        BDebug::LogError(LogCat::Flow,
                         "Autopopup hasn't led to any popup: {}, please recheck handler stopping other autopopups",
                         name);
        co_return Outcome::Broken;
    }
    const auto isThere = [&] { return _modals && pushed.modal && _modals->IsShowingModal(pushed.modal->Type(), true); };
    if (!isThere()) {
        BDebug::LogError(
            LogCat::Flow,
            "Autopopup: {} pushed modal: {}, but it is not shown or in queue, possibly it was force hidden", name,
            ClassName(typeid(*pushed.modal.Get())));
        co_return Outcome::Broken;
    }

    // A window that is dropped from the queue is never hidden, so the wait also ends when it is no longer there.
    const FirstModal hidden(_modals->ModalHidden);
    while (!hidden.modal && isThere()) co_await base::NextFrame();
    if (!hidden.modal || hidden.modal != pushed.modal) co_return Outcome::Broken;
    co_await base::NextFrame();
    const bool isCalm = _modals && _screens && !_modals->IsShowingAModal(true) && !_screens->IsTransitionInProgress();
    co_return isCalm ? Outcome::Closed : Outcome::Broken;
}

}  // namespace Zelk
