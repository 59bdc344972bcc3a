/*
 * Owns the races built from the config table and carries events to them: a rebuild, data from the
 * account, a change of screen, a finished level. Saved states are processed around each batch of
 * server data, so that the data meets races already in step with the clock and its effects are
 * acted on at once. Joined races that are still undecided are asked about again after a rebuild
 * and on entering the city screen. Score deltas wait in each race until they are shown or cleared.
 */
#include "events/race/RaceEventManager.h"

#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "events/race/DiscoRushEvent.h"
#include "hud/flow/FlowAction.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/StateProxies.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(RaceEventManager);

// Null if no race has this uid.
RaceEvent* FindRace(const IContext& context, std::string_view uid) {
    return context.Resolve<RaceEventManager>()->FindGameEventByUid(uid);
}

std::function<double()> SecondsLeftOfRace(IContext& context, std::string uid) {
    // The uid is moved into the function, which can therefore outlive the caller's string. The
    // race is looked up at each call and a missing one counts as 0 seconds left.
    return [races = context.Resolve<RaceEventManager>(), uid = std::move(uid)] {
        const RaceEvent* race = races ? races->FindGameEventByUid(uid) : nullptr;
        return race ? race->GetTimeLeft() : 0;
    };
}

void RaceEventManager::InitializeByContext(IContext& context) {
    EventFamily::InitializeByContext(context);
    Rebuilt.Add(this, &RaceEventManager::OnRebuilt);
    Account().RemoteRaceEventsDataUpdated.Add(this, &RaceEventManager::RemoteRaceEventsDataUpdatedHandler);
    Screens().OnScreenChanged.Add(this, [this](ScreenType screen, ScreensController*) {
        if (screen == ScreenType::PopupCityScreen) FetchRemoteData();
    });
}

std::shared_ptr<RaceEvent> RaceEventManager::MakeEvent(std::shared_ptr<const RaceGameEventConfig> row,
                                                       RaceEvent* former, RebuildReason reason) {
    const auto race = row->RaceEventType == "Collect" ? std::make_shared<DiscoRushEvent>(*this, row)
                                                      : std::make_shared<RaceEvent>(*this, row);
    // Only a change of tables keeps the player; for other reasons the standings are not carried
    // over.
    const bool isSamePlayer = reason == RebuildReason::TablesChanged;
    if (former) race->MigrateData(*former, isSamePlayer);
    // A streak score still parked at such a rebuild belongs to a level that was never finished, so
    // it is lost here. After a mere change of tables it stays parked, as the level may still be
    // running.
    if (!isSamePlayer) race->ForfeitPenalizableScore();
    return race;
}

void RaceEventManager::ReleaseGarbageStates(const ConfigDict<RaceGameEventConfig>& table) {
    GenericEventStateProxy(Context().Resolve<IPlayerManager>()->Player()->PlayerDO().RaceEventStates)
        .ReleaseGarbageGameEventStates(table);
}

void RaceEventManager::ProcessStates() {
    if (AreWeeklyStoriesLocked()) return;
    for (const auto& race : GetEvents()) race->ProcessState();
}

void RaceEventManager::OnRebuilt() {
    // The account may have got its login data before this listener was added, so the first rebuild
    // reads it directly. The flag keeps later rebuilds from applying it again.
    if (!std::exchange(_hasReadLogin, true)) RemoteRaceEventsDataUpdatedHandler(Account().LastRaceEventData());
    for (const auto& race : GetEvents()) {
        // Undecided means that no standings are loaded, or that the race is finished and its
        // result is not settled.
        const bool isUndecided = !race->RemoteDataLoaded() || (race->IsFinished() && !race->HasFinalStandings());
        if (race->Joined() && (isUndecided || race->ShouldSyncScore())) race->TryFetchDataSilently();
        Context().Resolve<MessageDispatcher>()->TriggerEvent(RaceEventUpdateRequest{race->Uid()});
    }
}

void RaceEventManager::RemoteRaceEventsDataUpdatedHandler(const std::vector<BCUserRaceData>& races) {
    // Launches and releases what is due first, so the data is applied to the current run.
    ProcessEventStates();
    for (const BCUserRaceData& data : races) {
        if (data.uid.empty()) BDebug::LogError(LogCat::General, "raceDto has null Uid");
        // An entry for a race that is not in the table is passed over.
        if (RaceEvent* race = FindGameEventByUid(data.uid)) race->UpdateCachedRemoteDataFromServer(data);
    }
    // The new status may make a race due for release or launch, which this second pass handles.
    ProcessEventStates();
}

void RaceEventManager::FetchRemoteData() {
    for (const auto& race : GetEvents()) {
        // A race that is not joined is still asked about if its last request went unanswered,
        // because the server may have it as joined.
        if (!race->Joined() && !race->IsUnanswered()) continue;
        if (race->IsPrizePaid()) {
            race->LeaveRace();
        } else if (race->IsRacing() || !race->HasFinalStandings()) {
            // A finished race with final standings and an unpaid prize gets no request: it waits
            // for the player to claim.
            race->TryFetchDataSilently();
        }
    }
}

void RaceEventManager::ShowLastDeltaScores() {
    for (const auto& race : GetEvents()) {
        // Taking the delta clears it before the checks below, so one that is skipped, for instance
        // offline, does not turn up later.
        const int delta = race->TakeScoreDeltaToShow();
        if (delta < 1 || !Connectivity::Reachable || !race->IsRacing() || !GetRaceEvent(race->Uid())) continue;
        // The points are already in the race's score; this only lets them fly to the icon, and the
        // stage currency says to which one.
        Context().Resolve<IWalletManager>()->MakeOnlyVisualTransaction(
            Transaction().Earn(race->StageCurrency(), delta).AddTag(TransactionTag::LevelReward));
    }
}

static void ShowRacePoints(IContext& context) { context.Resolve<RaceEventManager>()->ShowLastDeltaScores(); }
REGISTER(LevelRewardExtra, "races", {ShowRacePoints});

void RaceEventManager::ClearLastDeltaScores() {
    // The returned values are dropped on purpose: taking them is what clears them.
    for (const auto& race : GetEvents()) race->TakeScoreDeltaToShow();
}

// --- For testers ---

void RaceEventManager::IncrementScores(const std::string& eventUid, int score) {
    RaceEvent* race = FindGameEventByUid(eventUid);
    if (!race) return;
    // The score is added without the append flag, then submitted at once instead of waiting for
    // the next fetch.
    race->AddScore(score, false);
    race->SubmitScore();
}

void RaceEventManager::DebugSetScore(const std::string& eventUid, int score) {
    RaceEvent* race = FindGameEventByUid(eventUid);
    if (!race) return;
    race->SetScore(score);
    race->SubmitScore();
}

void RaceEventManager::DebugReleaseEvent(const std::string& eventUid) {
    RaceEvent* race = FindGameEventByUid(eventUid);
    if (!race) return;
    race->LeaveRace();
    race->Release();
}

}  // namespace Zelk
