/*
 * Answers lookups about events: which one belongs to a screen, what a level would score for the
 * active ones, and which one a uid names. The side map questions come down to GetSideMapEventOn,
 * which maps an event's kind to screens through ScreensOfKind and prefers the side map the player
 * chose. Event pointers returned here are null when nothing fits. The score setters go through
 * FindOrComplain, which logs an unknown uid. The lottery is a coroutine of one or two server
 * calls, with _participatedInLottery as its memory.
 */
#include "backend/rpc/RpcCommandManager.h"
#include "core/device/Connectivity.h"
#include "core/device/Preferences.h"
#include "events/core/GameEventManager.h"
#include "level/LevelHelper.h"
#include "logic/bindings/BoundMember.h"
#include "player/ILocationManager.h"
#include "protocol/rpc/Social.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

static constexpr const char* GameEventOverrideKey = "GameEventOverride";

// The specific kinds are tested before the range check of IsSideMap, so a mayor or popup city kind
// inside that range still gets its own screen.
ScreenType GameEventManager::ScreensOfKind(GameEventGameplayType type) {
    if (type == GameEventGameplayType::Mayor) return ScreenType::Mayor;
    if (IsPopupCity(type)) return ScreenType::PopupCity;
    return IsSideMap(type) ? ScreenType::SideMap : ScreenType::None;
}

GameEventBase* GameEventManager::GetHighestPriorityEventByStatus(GameEventStatus status) const {
    return GetHighestPriorityEvent([status](const GameEventBase& event) { return event.Status() == status; });
}

// Several may share a screen, as a trail and the lounge do: then it is that of the one the player has gone to.
GameEventBase* GameEventManager::GetSideMapEventOn(ScreenType screen) const {
    // An event in status Ended still counts as there, unlike in IsActiveSideMap, which wants an
    // active one.
    const auto isThere = [screen](const GameEventBase& event) {
        const bool isOpen = event.IsActive() || event.Status() == GameEventStatus::Ended;
        return isOpen && HasAny(ScreensOfKind(event.GameplayType()), screen);
    };
    // The chosen uid must pass isThere as well, so a choice that has closed or belongs to another
    // screen falls through to plain priority.
    auto* chosen = GetHighestPriorityEvent(
        [&](const GameEventBase& event) { return event.Uid() == _chosenSideMap && isThere(event); });
    return chosen ? chosen : GetHighestPriorityEvent(isThere);
}

GameEventBase* GameEventManager::GetCurrentSideMapEvent() const {
    const IScreensManager& screens = Screens();
    return GetSideMapEventOn(screens.TargetScreen());
}

// True where the target screen has no side map event, and also where its event is of the kind
// EndOfContent.
bool GameEventManager::AreOthersWelcome() const {
    const GameEventBase* host = GetCurrentSideMapEvent();
    return !host || host->GameplayType() == GameEventGameplayType::EndOfContent;
}
BOUND_MEMBER("events.AreOthersWelcome", &GameEventManager::AreOthersWelcome);

GameEventBase* GameEventManager::GetAvailableSideMapEvent() const {
    // The order of this list outranks event priority: an open mayor event is returned even if a
    // popup city event has a higher priority.
    for (const ScreenType screens : {ScreenType::Mayor, ScreenType::SideMap, ScreenType::PopupCity}) {
        if (auto* event = GetSideMapEventOn(screens)) return event;
    }
    return nullptr;
}

bool GameEventManager::IsActiveSideMap(ScreenType screen) const {
    if (!HasAny(ScreenType::Map, screen) || !Connectivity::Reachable) return false;
    return GetHighestPriorityEvent(
        [screen](const GameEventBase& event) { return event.IsActive() && event.IsIntroducedOn(screen); });
}

base::OrderedMap<std::string, int> GameEventManager::GetMatch3DataFor(const std::string& levelUid) const {
    // Offline, or for a uid without a row in ProgressionLevelConfig, the result is empty, so
    // CanLabelsBeGatheredAtLevel answers false.
    if (!Connectivity::Reachable || !Config().Get<ProgressionLevelConfig>(levelUid)) return {};
    const int reachedStage = Context().Resolve<ILocationManager>()->GetLevelStage(levelUid);
    // Once the whole location is complete, scores are generated for Stage::Best, whatever stage
    // this level has reached.
    const Stage stage = _allLevelsOfLocationAreComplete ? Stage::Best : Stage(reachedStage);
    base::OrderedMap<std::string, int> counters;
    for (const auto& event : GetEvents(&GameEventBase::IsActive)) {
        // A level whose stages are all done scores only for side maps other than popup cities;
        // below Level::StageCount it scores for each active event.
        const bool replaysLevels = IsSideMap(event->GameplayType()) && !IsPopupCity(event->GameplayType());
        if (reachedStage < Level::StageCount || replaysLevels) counters[event->Uid()] = event->GenerateScore(stage);
    }
    return counters;
}

bool GameEventManager::CanLabelsBeGatheredAtLevel(const std::string& levelUid) const {
    // An event can have an entry with a score of 0, so a filled map is not enough for a yes.
    for (const auto& [uid, score] : GetMatch3DataFor(levelUid)) {
        if (score >= 1) return true;
    }
    return false;
}

GameEventBase* GameEventManager::FindOrComplain(const std::string& eventUid) const {
    auto* event = FindGameEventByUid(eventUid);
    if (!event) BDebug::LogError(LogCat::General, "Game event {} is not found", eventUid);
    return event;
}

void GameEventManager::IncrementScores(const std::string& eventUid, int score) {
    if (auto* event = FindOrComplain(eventUid)) event->AddScore(score, false);
    OnChangedByTester(eventUid);
}

void GameEventManager::DebugSetScore(const std::string& eventUid, int score) {
    if (auto* event = FindOrComplain(eventUid)) event->DebugSetScore(score);
    OnChangedByTester(eventUid);
}

void GameEventManager::DebugReleaseEvent(const std::string& eventUid) {
    if (auto* event = FindOrComplain(eventUid)) event->DebugForceRelease();
}

std::string GameEventManager::GetOverrideGameEvent() const {
    return Context().Resolve<Preferences>()->GetString(GameEventOverrideKey);
}

void GameEventManager::SetOverrideGameEvent(std::string eventUid) {
    Context().Resolve<Preferences>()->SetString(GameEventOverrideKey, std::move(eventUid));
}

// The uid is taken by value because the coroutine uses it after a suspension, when the caller's
// string may be gone.
base::Async<> GameEventManager::TryParticipateInLottery(std::string eventUid) {
    if (_participatedInLottery || !Connectivity::Reachable) co_return;
    const auto commands = Context().Resolve<RpcCommandManager>();
    RPC::GetLotteryParticipation question;
    question.EventId = eventUid;
    const auto answer = co_await commands->Send(question);
    // The manager of commands is tested again after the wait, before it is used for the second
    // call.
    if (!answer.IsStatus(RPC::ResultType::Success) || !commands) co_return;
    if (!answer.HasParticipated) {
        RPC::ParticipateInLottery entry;
        entry.EventId = eventUid;
        const auto reply = co_await commands->Send(entry);
        if (!reply.IsStatus(RPC::ResultType::Success)) co_return;
    }
    // Reached if the server already knew of the participation or has just accepted it. A failed
    // call returns earlier and leaves the flag unset, so a later call asks again.
    _participatedInLottery = true;
}

}  // namespace Zelk
