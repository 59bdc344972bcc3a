/*
 * Implements the interfaces through which looks, countdowns, dialogs and the HUD learn about
 * events. Each service derives from EventsReader, which resolves the GameEventManager, and is
 * registered after that manager. They translate events into plain descriptions, so callers never
 * receive a GameEventBase. Countdowns are handed out as functions that look the event up again at
 * each call. HudEvents also passes news of launches, expiries and claims on through Changed, and
 * forwards a few actions to the flows.
 */
#include "core/context/Services.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "hud/dialogs/Dialog.h"
#include "hud/frame/IHudEvents.h"
#include "ui/themes/IEventLooks.h"
#include "ui/widgets/clocks/ClockCountdownTextInitializer.h"

// What the rooms below the events ask of them.
namespace Zelk {

class EventsReader : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _events = context.Resolve<GameEventManager>(); }

protected:
    // The function captures the uid and not the event, because it may be kept longer than the
    // event exists. Once the event or the manager is gone it returns 0.
    std::function<double()> CountdownOf(const GameEventBase& event) const {
        return [events = _events, uid = event.Uid()] {
            const GameEventBase* counted = events ? events->FindGameEventByUid(uid) : nullptr;
            return counted ? counted->GetTimeLeft() : 0;
        };
    }

    base::Ref<GameEventManager> _events;
};

class EventLooks : public EventsReader, public IEventLooks {
public:
    std::optional<EventLook> GetEvent(const std::string& uid) const override {
        return LookOf(_events ? _events->FindGameEventByUid(uid) : nullptr);
    }
    std::optional<EventLook> GetCurrentSideMapEvent() const override {
        return LookOf(_events ? _events->GetCurrentSideMapEvent() : nullptr);
    }
    std::optional<EventLook> GetAvailableSideMapEvent() const override {
        return LookOf(_events ? _events->GetAvailableSideMapEvent() : nullptr);
    }

private:
    std::optional<EventLook> LookOf(const GameEventBase* event) const {
        if (!event) return {};
        const auto settings = _events->Resources().GetSettings(event->Uid());
        // Without settings, as when the event has no resource pack, the look still carries uid and
        // name, and its transition and theme stay empty.
        if (!settings) return EventLook{event->Uid(), event->ShortNameText(), {}, {}};
        return EventLook{event->Uid(), event->ShortNameText(), settings->TransitionPrefab, settings->Theme};
    }
};
SERVICE(EventLooks, IEventLooks).After("GameEventManager");

class CountdownEvents : public EventsReader, public ICountdownEvents {
public:
    std::vector<CountdownEvent> ByPriority(ScreenType screen) override {
        // Here GetOfferedEvent serves as a test: an event is kept if its uid yields an offer. The
        // order comes from the sort below.
        auto offered = _events->GetEvents([this](const auto& event) { return _events->GetOfferedEvent(event.Uid()); });
        std::ranges::sort(offered, [](const auto& a, const auto& b) { return GameEventManager::Precedes(*a, *b); });
        std::vector<CountdownEvent> countdowns;
        for (const auto& event : offered) {
            // Events that cannot be shown on this screen are listed too, with the flag false; the
            // caller has to filter.
            countdowns.push_back({PhaseOf(event->Status()), event->CanShowInScreen(screen), CountdownOf(*event)});
        }
        return countdowns;
    }

private:
    static CountdownEvent::Phase PhaseOf(GameEventStatus status) {
        using Phase = CountdownEvent::Phase;
        if (status == GameEventStatus::Active) return Phase::Active;
        if (status == GameEventStatus::FailureRewardCollected) return Phase::FailurePaid;
        // The range relies on the order of the enum and covers Accomplished, Failed,
        // AccomplishedZereruvorevViewed and AccomplishmentRewardCollected. GameEventStatus::Ended
        // lies outside it and becomes Phase::Other.
        const bool hasEnded =
            status >= GameEventStatus::Accomplished && status <= GameEventStatus::AccomplishmentRewardCollected;
        return hasEnded ? Phase::Ended : Phase::Other;
    }
};
SERVICE(CountdownEvents, ICountdownEvents).After("GameEventManager");

class EventDialogHeaders : public EventsReader, public IDialogHeaders {
public:
    std::optional<DialogHeader> GetDialogHeader(const std::string& eventUid) override {
        const GameEventBase* event = _events->FindGameEventByUid(eventUid);
        if (!event) return {};
        const auto [title, subtitle] = event->GetDialogueHeader();
        // FindSprite does not log, so a header may come without a picture while the bundles are
        // not loaded.
        return DialogHeader{_events->Resources().FindSprite(eventUid, event->GetDialogueHeaderSpriteName()), title,
                            subtitle};
    }
};
SERVICE(EventDialogHeaders, IDialogHeaders).After("GameEventManager");

class HudEvents : public EventsReader, public IHudEvents {
public:
    void InitializeByContext(IContext& context) override {
        // The base must run first: it sets _events, whose signals are subscribed to below.
        EventsReader::InitializeByContext(context);
        _flows = context.Resolve<GameEventFlows>();
        for (auto* news : {&_events->OnGameEventLaunched, &_events->OnGameEventExpired,
                           &_events->OnGameEventClaimedAfterAccomplish}) {
            news->Add(this, [this](GameEventBase&) { Changed.Guarded(); });
        }
    }

    std::optional<HudMapEvent> GetCurrentSideMapEvent() override { return Describe(_events->GetCurrentSideMapEvent()); }

    std::optional<HudMapEvent> GetEndOfContentEvent() override {
        GameEventBase* event = EndOfContentEvent();
        // Unlike GetCurrentSideMapEvent, reading this event also lets it refresh its remote data.
        if (event) event->UpdateRemoteDataIfNeeded();
        return Describe(event);
    }

    void ClearLastAddedScoreToShow(const std::string& eventUid) override {
        // Resets only the number that Describe passes on as scoreToShow; the score itself is not
        // written.
        if (auto* event = _events->FindGameEventByUid(eventUid)) event->LastAddedScoreToShow = 0;
    }

    engine::Asset<engine::Sprite> GetScoreSprite(const std::string& currencyUid, const std::string& eventUid) override {
        // Score uids belong to a kind of event, so several launched events may collect the same
        // currency.
        const auto collects = [&](const GameEventBase& event) {
            return event.IsLaunched() && InventoryItems::GetGameEventScoreUid(event.GameplayType()) == currencyUid;
        };
        const GameEventBase* collector = _events->FindGameEventByUid(eventUid);
        // The named event wins if it is launched and collects this currency. Otherwise the one of
        // highest priority that does lends its sprite, and with none the result is null.
        if (!collector || !collects(*collector)) collector = _events->GetHighestPriorityEvent(collects);
        if (!collector) return nullptr;
        return _events->Resources().GetSprite(collector->Uid(), collector->GetFlyingScoreSpriteName());
    }

    void ShowLeaderboardModal(const std::string& eventUid) override {
        if (auto* flow = _flows->FlowOf(eventUid)) flow->ShowLeaderboardModal(eventUid, ShowMode::Delayed);
    }

    void EnterEndOfContentEvent() override {
        const GameEventBase* event = EndOfContentEvent();
        // Without such an event, or without a flow for it, nothing happens.
        if (auto* flow = event ? _flows->FlowOf(event->Uid()) : nullptr) flow->EnterMap(event->Uid());
    }

private:
    GameEventBase* EndOfContentEvent() const {
        // The filter looks at the kind alone and not at the status, so callers must not take the
        // result for an active event.
        return _events->GetHighestPriorityEvent(
            [](const GameEventBase& event) { return event.GameplayType() == GameEventGameplayType::EndOfContent; });
    }

    std::optional<HudMapEvent> Describe(GameEventBase* event) const {
        if (!event) return {};
        HudMapEvent shown;
        shown.uid = event->Uid();
        shown.name = event->NameText();
        shown.gameplayType = event->GameplayType();
        // Only Active and Ended are translated; with another status the field keeps the default of
        // HudMapEvent.
        if (event->IsActive()) shown.status = HudMapEvent::Status::Active;
        if (event->Status() == GameEventStatus::Ended) shown.status = HudMapEvent::Status::Ended;
        shown.takesScore = event->TakesScore();
        shown.score = event->CurrentScore();
        shown.scoreToShow = event->LastAddedScoreToShow;
        shown.secondsLeft = CountdownOf(*event);
        shown.scoreIcon = _events->Resources().FindSprite(shown.uid, "score_icon");
        if (const auto settings = _events->Resources().GetSettings(shown.uid)) shown.palette = settings->Palette;
        // Comes last, so that the event finds the common fields already filled in.
        event->DescribeForHud(shown);
        return shown;
    }

    base::Ref<GameEventFlows> _flows;
};
SERVICE(HudEvents, IHudEvents).After("GameEventManager");

}  // namespace Zelk
