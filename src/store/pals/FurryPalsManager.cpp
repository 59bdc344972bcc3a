/*
 * Delivers pals by the number of days since a certain level was passed, and greets the new ones.
 * LevelPassedHandler or Preprocess sets the start time, ProcessFurryPals opens the pals whose day
 * has come whenever the map is shown, and the window methods present them. All of it lives in the
 * save record: a pal is opened once and stays dirty until MarkClean. The badge carries the number
 * of newcomers from the processing to the greeting.
 */
#include "store/pals/FurryPalsManager.h"

#include "backend/connectivity/TimeManager.h"
#include "config/IConfig.h"
#include "config/tables/City.h"
#include "core/context/Services.h"
#include "core/text/LetterCase.h"
#include "core/time/TimeText.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/popups/PopupLog.h"
#include "level/LevelHelper.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "store/pals/AnimalRewardModalController.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalSequences.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(FurryPalsManager);

constexpr int secondsOfPalDay = 86400;

AnimalSkin FurryPal::GetAnimalSkin() const {
    // The letter case of the uid does not matter here. The loop ends at Squirrel, so a skin added
    // after it would not be found and its pal would appear as the cat.
    for (int skin = 0; skin <= int(AnimalSkin::Squirrel); skin++) {
        if (ToUpperInvariant(base::ToText(AnimalSkin(skin))) == ToUpperInvariant(Uid())) return AnimalSkin(skin);
    }
    base::LogError("Was not able to parse AnimalSkin from FurryPalConfig uid {}", Uid());
    return AnimalSkin::Cat;
}

std::string FurryPal::GetPrefabName() const { return "Animals/" + base::ToText(GetAnimalSkin()); }
std::string FurryPal::GetSpriteName() const {
    return "pal_" + ToLowerInvariant(base::ToText(GetAnimalSkin())) + "_head";
}

void FurryPalsManager::InitializeByContext(IContext& context) {
    _context = &context;
    context.Resolve<ILocationManager>()->LevelPassed.Add(this, &FurryPalsManager::LevelPassedHandler);
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this, [this](ScreenType screen, ScreensController*) {
        if (HasAny(ScreenType::Map, screen)) ProcessFurryPals();
    });
}

PBGame::PBFurryPalsPersistentData& FurryPalsManager::Record() const {
    auto& record = _context->Resolve<IPlayerManager>()->Player()->PlayerDO().FurryPalsData;
    // The record is created at first use, even by a method that only reads. The result is a
    // reference into the save, so writing to it changes the player's data.
    return record ? *record : record.emplace();
}

std::shared_ptr<const FurryPalsMetaConfig> FurryPalsManager::Settings() const {
    return _context->Resolve<IConfig>()->TryGetDefaultFromDictionary<FurryPalsMetaConfig>();
}

// --- The pals ---

std::vector<FurryPal> FurryPalsManager::Pals() const {
    std::vector<FurryPal> pals;
    for (const auto& [uid, row] : _context->Resolve<IConfig>()->Get<FurryPalsConfig>()) {
        const auto* saved = Record().FurryPalsStates.Find(uid);
        const PBGame::FurryPalsState state = saved && *saved ? **saved : PBGame::FurryPalsState();
        pals.push_back({row, state.Opened, state.Dirty});
    }
    // The order matters beyond display: the last newcomer becomes the waiting one in
    // ProcessFurryPals and the one that GreetNewcomer presents.
    std::ranges::stable_sort(pals, {}, [](const FurryPal& pal) { return pal.Config->Index; });
    return pals;
}

std::optional<FurryPal> FurryPalsManager::GetSimplifiedAnimaForLevel(const std::string& levelUid) const {
    const auto row = _context->Resolve<IConfig>()->Get<AnimalsOnMapConfig>(levelUid);
    if (!row) return std::nullopt;
    for (const FurryPal& pal : Pals()) {
        // Only the uid from the map table is put in lower case, so the pal's own uid must already
        // be in lower case to match.
        if (pal.Uid() == ToLowerInvariant(row->AnimalUid)) return pal;
    }
    return std::nullopt;
}

std::string FurryPalsManager::GetNextAnimalLevelUid(const FurryPal& pal) const {
    const auto config = _context->Resolve<IConfig>();
    const auto orderOf = [&](const std::string& uid) { return LevelHelper::GetLevelSortOrder(*config, uid); };
    std::string next;
    for (const auto& [levelUid, row] : config->Get<AnimalsOnMapConfig>()) {
        if (ToLowerInvariant(row->AnimalUid) != pal.Uid()) continue;
        // A level with a stage above 0 has been passed, so its animal no longer hides there. If
        // that is true of all the pal's levels, the result is empty.
        if (_context->Resolve<ILocationManager>()->GetLevelStage(levelUid) > 0) continue;
        if (next.empty() || orderOf(levelUid) < orderOf(next)) next = levelUid;
    }
    return next;
}

std::string FurryPalsManager::GetLastDeliveredPals() const {
    std::string uids;
    for (const FurryPal& pal : Pals()) {
        if (pal.IsDirty) uids += (uids.empty() ? "" : ",") + pal.Uid();
    }
    return uids;
}

// --- The days ---

bool FurryPalsManager::TimerNotStarted() const { return Record().AnimalDeliveryStartTimeUtc < 0; }

base::Day FurryPalsManager::StartDayTime() const {
    return base::LocalDay(FromUnixTimeSeconds(Record().AnimalDeliveryStartTimeUtc));
}

int FurryPalsManager::DebugDayInSeconds() const {
    const auto settings = Settings();
    // 0 means real days: without settings, with debug mode off or with a negative length.
    return settings && settings->DebugMode ? std::max(0, settings->DebugDayInSeconds) : 0;
}

int FurryPalsManager::TodaysDayNumber() const {
    // The first day is 1. With debug days of 60 seconds, 130 seconds after the start is day 3.
    if (const int day = DebugDayInSeconds())
        return int((ServerSeconds() - Record().AnimalDeliveryStartTimeUtc) / day) + 1;
    // Calendar days are counted, not spans of 24 hours: a start at 23:50 makes it day 2 ten
    // minutes later.
    return int((base::LocalDay(base::Clock::ServerNow()) - StartDayTime()).count()) + 1;
}

int FurryPalsManager::SecondsUntilReminder(const FurryPal& pal) const {
    const int daysAhead = pal.Config->OpeningDayNumber - TodaysDayNumber();
    const int sinceMidnight = int(base::LocalTimeOfDay(base::Clock::Now()).count() / 1000);
    if (const int day = DebugDayInSeconds()) return daysAhead * day - sinceMidnight % day;
    // This aims at noon of the opening day. At 18:00 on the day before it gives 86400 - 64800 +
    // 43200 = 64800 seconds, which is 18 hours. Once that noon has passed the result is negative.
    return daysAhead * secondsOfPalDay - sinceMidnight + secondsOfPalDay / 2;
}

// It is saved together with the win.
void FurryPalsManager::LevelPassedHandler(std::shared_ptr<PBGame::LevelState> state, bool) {
    const auto settings = Settings();
    if (!state || !settings) return;
    const std::string levelUid = state->SourceUid.value_or("");
    if (const auto pal = GetSimplifiedAnimaForLevel(levelUid)) {
        // Winning a level of the waiting pal ends its wait. Another pal's level leaves the mark
        // alone.
        if (Record().WaitingAnimalUid.value_or("") == pal->Uid()) Record().WaitingAnimalUid = "";
        state->FixedAnimalIndex = pal->Config->Index;
    }
    // Only the first win of the start level counts; with the timer running, a replay does not move
    // the first day.
    if (TimerNotStarted() && levelUid == settings->StartAfterLevelUid)
        Record().AnimalDeliveryStartTimeUtc = int(ServerSeconds());
}

void FurryPalsManager::Preprocess() {
    const auto settings = Settings();
    if (!settings || !TimerNotStarted()) return;
    // This is for a player who passed the start level while no start time was recorded. Before
    // that win there is nothing to make up for.
    if (_context->Resolve<ILocationManager>()->GetLevelStage(settings->StartAfterLevelUid) == 0) return;
    const int64_t days = _context->Resolve<TimeManager>()->DaysSinceInstall();
    // The start is moved back to the install: ten days after it, today is about day 11, and the
    // pals up to that day arrive with the next processing.
    Record().AnimalDeliveryStartTimeUtc = int(ServerSeconds() - days * secondsOfPalDay);
    _context->Resolve<IPlayerManager>()->Save();
}

void FurryPalsManager::ProcessFurryPals() {
    if (TimerNotStarted()) return;
    const int today = TodaysDayNumber();
    int newcomers = 0;
    // Pals returns copies, so the record can be changed inside the loop without upsetting it.
    for (const FurryPal& pal : Pals()) {
        if (pal.Config->OpeningDayNumber > today) {
            // It came by a clock that ran ahead. Whom the player has met stays.
            if (pal.IsDirty) Record().FurryPalsStates.erase(pal.Uid());
            continue;
        }
        if (!pal.IsOpened) Record().FurryPalsStates[pal.Uid()] = PBGame::FurryPalsState{{}, true, true};
        // The copy still says unopened for a pal that was opened just above, so it counts as a
        // newcomer. On later runs it counts as long as it is dirty, and the badge keeps its number
        // until the pals are marked clean.
        if (pal.IsOpened && !pal.IsDirty) continue;
        // Each newcomer overwrites the one before, so the one with the highest Index is left
        // waiting.
        Record().WaitingAnimalUid = pal.Uid();
        newcomers++;
    }
    _context->Resolve<GameNotificationManager>()->Leaf("FurryPals").SetNotifier(newcomers);
    _processedOn = today;
}

void FurryPalsManager::ProcessOnNewDay() {
    // The day of the last processing is remembered, so repeated calls on one day do nothing.
    if (TodaysDayNumber() != _processedOn) ProcessFurryPals();
}

void FurryPalsManager::MarkClean() {
    for (auto& [uid, state] : Record().FurryPalsStates) {
        // All pals become clean together, including newcomers that had no greeting of their own.
        // An entry without a state is skipped.
        if (state) state->Dirty = false;
    }
    _context->Resolve<IPlayerManager>()->Save();
    Greeted.Guarded();
}

// --- The windows ---

bool FurryPalsManager::ReadyForManualCheck() const {
    return !TimerNotStarted() && std::ranges::any_of(Pals(), &FurryPal::IsDirty);
}

// The session's one showing is used up only when a pal is waiting, because the exchange is not
// reached otherwise.
bool FurryPalsManager::ShouldAutoShow() { return ReadyForManualCheck() && !std::exchange(_shownInSession, true); }

base::Async<> FurryPalsManager::ShowFurryPals() {
    // Not awaited, so the calendar is asked for without waiting until the greeting has been
    // closed.
    GreetNewcomer();
    const auto calendar = _context->Resolve<IModalsBuilder>()->Open(ModalsType::FurryPals, ShowMode::Delayed);
    co_await calendar;
}

base::Async<> FurryPalsManager::IntroduceNewcomer() {
    // Taken before the greeting, as MarkClean empties this list and both log entries must name the
    // same pals.
    const std::string pals = GetLastDeliveredPals();
    LogAutoPopup("furry_pal", pals);
    co_await GreetNewcomer();
    LogAutoPopupTap("furry_pal", true, pals);
    // The window may stay open for long, so the context is checked again after the wait.
    if (_context) MarkClean();
}

base::Async<> FurryPalsManager::GreetNewcomer() {
    BaseNotifier& badge = _context->Resolve<GameNotificationManager>()->Leaf("FurryPals");
    if (badge.GetStatus() < 1) {
        const base::Moment midnight = base::FromLocal(base::LocalDay(base::Clock::ServerNow()));
        Record().LastReminderUtcTime = int(ToUnixTimeSeconds(midnight));
    }
    // Read before the reset, which clears the number. Without news the pal is greeted with no
    // level named.
    const bool isNews = badge.GetStatus() > 0;
    badge.ResetNotifier();

    std::vector<FurryPal> newcomers = Pals();
    std::erase_if(newcomers, [](const FurryPal& pal) { return !pal.IsDirty; });
    if (newcomers.empty()) co_return;
    // Pals are sorted by Index, so of several newcomers the one with the highest is greeted.
    const FurryPal pal = newcomers.back();
    const std::string levelUid = isNews ? GetNextAnimalLevelUid(pal) : "";
    const auto window = _context->Resolve<IModalsBuilder>()->Open<AnimalRewardModalController>(
        [pal, levelUid](auto& modal) { modal.Setup(pal, levelUid); },
        {.mode = ShowMode::Delayed, .params = About(pal.Uid())});
    co_await window;
}

}  // namespace Zelk
