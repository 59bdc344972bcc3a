/*
 * Runs the player's side of stealing, from gathering points to collecting the loot. Points fill a
 * bar whose target is drawn per city; a win with a full bar activates the offer and stores the
 * level's coins as the amount. The offer then leads through the windows to Steal, which grants the
 * coins, or to Decline, which gives them up; both start the gathering over. During a level the
 * points at stake can be held outside the save, so the total is always the saved part plus the
 * held part. SetupForCity has to run before points are added, and OnLevelStart before a level's
 * points are reckoned.
 */
#include "social/stealing/StealingManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "base/Random.h"
#include "config/IConfig.h"
#include "config/tables/City.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/Preferences.h"
#include "core/log/BDebug.h"
#include "hud/dialogs/Dialog.h"
#include "hud/flow/FlowAction.h"
#include "hud/flow/FlowController.h"
#include "hud/social/FakeUsersManager.h"
#include "hud/social/ISocialManager.h"
#include "hud/wallet/IUIWalletManager.h"
#include "level/Level.h"
#include "logic/locks/ILockManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"
#include "protocol/backend/OrdinaryRefusals.h"
#include "social/stealing/windows/StealWindows.h"
#include "ui/audio/AudioProxy.h"
#include "ui/connection/CheckConnection.h"

namespace Zelk {

SERVICE(StealingManager);

static base::Async<FlowNext> OfferToSendVizo(Flow& flow) {
    const auto stealing = flow.Context.Resolve<StealingManager>();
    // The flag is cleared before the offer is made, so each time it is set leads to one offer,
    // even if that shows nothing.
    if (!std::exchange(stealing->IsOfferDue, false)) co_return FlowNext::GoOn;
    const auto flowController = flow.Context.Resolve<FlowController>();
    // Remembered and put back, so that the windows of this offer do not add to the count.
    const int windowsBefore = flowController->WindowsInARow;
    co_await stealing->TryShowSendVizoModal();
    flowController->WindowsInARow = windowsBefore;  // he has asked for these
    co_return FlowNext::GoOn;
}
FLOW_ACTION(OfferToSendVizo, ScreenType::Map, FlowOrder::Tutorial - 10);

static std::string InUpperCase(std::string text) {
    // std::toupper is undefined for negative values, which a plain char can hold for letters
    // beyond ASCII.
    for (char& letter : text) letter = char(std::toupper(static_cast<unsigned char>(letter)));
    return text;
}

void StealingManager::InitializeByContext(IContext& context) {
    _context = &context;
    _playerManager = context.Resolve<IPlayerManager>();
    _backend = context.Resolve<BrainCloudManager>();
    _preferences = context.Resolve<Preferences>();
}

PBGame::PBStealState& StealingManager::State() const { return *_playerManager->Player()->PlayerDO().StealState; }

std::shared_ptr<const StealsConfig> StealingManager::Settings() const {
    return _context->Resolve<IConfig>()->GetDefault<StealsConfig>();
}

bool StealingManager::IsEnabled() const { return Settings()->Enabled; }

bool StealingManager::IsLogicallyReady() const {
    return IsEnabled() && !_context->Resolve<ILockManager>()->IsLocked(MONKEY_LOCK_UID, LockItemType::Social);
}

bool StealingManager::IsEnvironmentReady() const { return Connectivity::Reachable && IsLogicallyReady(); }

// --- Gathering ---

int StealingManager::ScoreCollected() const { return State().HatsCollected + _heldBack.value_or(0); }

void StealingManager::SetupForCity(const std::string& cityUid) {
    _lastCityPrefsKey = "STEAL_TARGET_" + InUpperCase(cityUid);
    // A city's target is drawn once and survives a restart; only ResetCurrentVizoTarget makes room
    // for a new one.
    if (!_preferences->HasKey(_lastCityPrefsKey)) {
        const auto settings = Settings();
        const auto& ranges = settings->CityStealRanges;
        const auto cityOf = [](const PBConfig::CityStealRange& range) { return InUpperCase(range.City); };
        auto range = std::ranges::find(ranges, InUpperCase(cityUid), cityOf);
        // Both sides are compared in upper case, so the table's 'default' matches here.
        if (range == ranges.end()) range = std::ranges::find(ranges, "DEFAULT", cityOf);
        // Without any range the former target stays in force.
        if (range == ranges.end()) return base::LogError("Cannot find default StealRange");
        // Not the game's shared generator: a seed gives the same boards with and without Vizo.
        _preferences->SetInt(_lastCityPrefsKey, base::Random().Range(range->Min, range->Max));
        _preferences->Save();
    }
    _scoreTarget = int(_preferences->GetInt(_lastCityPrefsKey));
}

void StealingManager::ResetCurrentVizoTarget() {
    // Only the stored value goes. _scoreTarget keeps its number until SetupForCity draws anew.
    _preferences->DeleteKey(_lastCityPrefsKey);
    _preferences->Save();
}

// The points that fill the bar always make him jump.
void StealingManager::AddScore(int score, bool shouldAnimateVizo) {
    // Reckoned in 64 bits so that the difference cannot overflow. With a target of 100 and 90
    // collected the room is 10: a score of 15 adds 10 and makes him jump. At 100 a further 5 is
    // ignored, while a negative score is still taken off in full.
    const int64_t room = int64_t(_scoreTarget) - ScoreCollected();
    if (score > room && room <= 0 && score >= 0) return;
    const bool overflows = score > room && room > 0;
    const int added = overflows ? int(room) : score;
    (_heldBack ? *_heldBack : State().HatsCollected) += added;
    OnAddScore(added, overflows || (shouldAnimateVizo && score <= room));
}

// --- The end of a level ---

void StealingManager::OnLevelStart() {
    // Points still held back are dropped here, not added. This has to precede the snapshot, which
    // would otherwise include them.
    _heldBack.reset();
    _levelScoreSnapshot = ScoreCollected();
}

void StealingManager::HoldBackScoreAtStake() {
    // Leaves in the save just what a defeat would leave. With 30 at the start and 50 now, 30 is
    // saved and 20 held back; if a defeat resets everything, 0 is saved and 50 held back. The
    // total stays 50, so a second call changes nothing.
    const int atStake = ScoreAtStake();
    State().HatsCollected = ScoreCollected() - atStake;
    _heldBack = atStake;
}

void StealingManager::ReleaseScoreAtStake() {
    // The sum has to be written before the held part is cleared, or that part would be lost.
    State().HatsCollected = ScoreCollected();
    _heldBack.reset();
}

int StealingManager::ScoreAtStake() const {
    return ScoreCollected() - (Settings()->HatsResetOnLose ? 0 : _levelScoreSnapshot);
}

void StealingManager::OnLevelFailed() { State().HatsCollected = _levelScoreSnapshot; }

void StealingManager::ProcessOnLevelLose(bool isStartedLevelPlay) {
    // With the snapshot at zero, OnLevelFailed writes zero. If the level was never started, the
    // points from before it are kept.
    if (isStartedLevelPlay && Settings()->HatsResetOnLose) _levelScoreSnapshot = 0;
    OnLevelFailed();
}

bool StealingManager::ProcessOnLevelWin(const Level& level, int stagePlayed) {
    // Stages beyond Best do not earn him, however full the bar is. ActivateOnEveryLevelWin
    // overrides both conditions.
    const bool isEarned = stagePlayed <= int(Stage::Best) && ScoreCollected() >= _scoreTarget;
    if (!isEarned && !Settings()->ActivateOnEveryLevelWin) return false;
    const int* coins = level.RewardsDictionary.Find("regular");
    // Leaves before anything is changed, so the points and the city's target survive.
    if (!coins) {
        BDebug::LogError(LogCat::Match3, "Regular coins not found in the reward for {}", level.LevelUid());
        return false;
    }
    State().Activated = true;
    State().LastWonAmount = *coins;
    ResetCurrentVizoTarget();
    return true;
}

// --- Sending him ---

bool StealingManager::IsStealingActiveAndHasNonZeroScore() const {
    return State().Activated && State().LastWonAmount > 0;
}

// MischiefNews asks this too: until it is true, thefts cost the player nothing.
bool StealingManager::IsIntroduced() const { return State().StealDialogueShown; }

// Does not save; Decline does so itself, and Steal calls this from within the grant.
void StealingManager::StartOver() {
    State().HatsCollected = State().LastWonAmount = 0;
    State().Activated = false;
}

void StealingManager::Decline() {
    StartOver();
    _playerManager->Save();
}

// A window that is swept away decides nothing, nor does a lost connection: the offer comes again after the next win.
base::Async<> StealingManager::TryShowSendVizoModal() {
    if (!IsStealingActiveAndHasNonZeroScore() || !CheckConnection(*_context)) co_return;
    if (!IsIntroduced()) {
        auto introduction =
            DialogUtility::Show(*_context, DialogModalSetupParams("vizo_travel_monkey_introduction_dialog"),
                                ShowMode::Delayed, ModalsTags::Steal);
        const ModalEnd end = co_await introduction;
        // The introduction is not marked as shown when it was swept away, so it comes again with
        // the next offer.
        if (end == ModalEnd::SweptAway || !_context) co_return;
        State().StealDialogueShown = true;
        _playerManager->Save();
    }
    StealChoice choice = co_await ShowStealModal(*_context, "");
    // Goes round between the two windows until the player settles on something. Leaving the choice
    // of a victim ends the offer without declining it, so it stays active.
    while (choice == StealChoice::OtherVictim && _context) {
        const std::optional<std::string> victimUid = co_await ChooseVictim(*_context);
        if (!victimUid || !_context) co_return;
        choice = co_await ShowStealModal(*_context, *victimUid);
    }
    if (choice == StealChoice::None || !_context) co_return;
    if (choice == StealChoice::Declined) Decline();
    AudioProxy::PlaySound("PlayNext");
    // Steal tags its loot as LevelReward, so the coins it granted are shown here as well.
    co_await _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::LevelReward);
}

base::Async<std::shared_ptr<const PreparedStealData>> StealingManager::FetchStealsData() {
    // Kept until the next theft, so the windows all see the same people and the same fake user. A
    // failed request is not kept, and the next call asks again.
    if (_lastFetchedData) co_return _lastFetchedData;
    BCFetchStealData answer;
    try {
        answer = co_await _backend->Send(Backend::FetchStealData);
    } catch (const BackendError&) {
        co_return nullptr;
    }
    if (!_context) co_return nullptr;
    const auto fakeUsers = _context->Resolve<FakeUsersManager>();
    std::vector<RPC::TeamMemberData> teamMates;
    if (const auto social = _context->Find<ISocialManager>()) teamMates = social->TeamMates();
    // Fake users among the team mates are taken out, as AddFriends gets the fake ones separately.
    std::erase_if(teamMates, [&](const RPC::TeamMemberData& mate) { return fakeUsers->IsFakeUser(mate.Uid.View()); });
    auto data = std::make_shared<PreparedStealData>(std::move(answer));
    data->AddFriends(teamMates, fakeUsers->GetFakeUsersPublicProfiles());
    co_return _lastFetchedData = data;
}

base::Async<std::optional<StealResultViewModel>> StealingManager::Steal(std::string victimUid, bool isRevenge) {
    // Read before the grant, whose callback sets LastWonAmount to zero.
    const int amount = State().LastWonAmount;
    if (amount < 1) {
        BDebug::LogError(LogCat::General, "Last won amount is not found, probably failed to parse from level reward");
        co_return std::nullopt;
    }
    const char* motive = isRevenge ? "revenge" : "not_revenge";
    LogInteraction("vizo", "steal", motive);
    Transaction loot;
    loot.Earn("regular", amount).AddTag(TransactionTag::LevelReward).SetAnalyticsData("vizo", "money_earned", motive);
    // Granted before the backend is asked, so the player has the full amount even if the request
    // fails or there is no victim.
    _context->Resolve<Rewards>()->Grant(std::move(loot), [this] {
        StartOver();
        return true;
    });
    // The next fetch has to bring the new last victim, which the kept answer does not know.
    _lastFetchedData.reset();

    // Starts with an estimate of the victim's loss. The backend's figure replaces it if the
    // request succeeds.
    StealResultViewModel result{amount, CalculateFactualStolenAmount(amount)};
    if (victimUid.empty()) {
        BDebug::LogError(LogCat::General, "Steal target uid is null or empty");
        co_return result;
    }
    try {
        const BCStealResponseData answer = co_await _backend->Send(Backend::Steal, victimUid, amount);
        result.FactualStolenAmount = answer.FactualStolenAmount;
    } catch (const BackendError& error) {
        // An Overtaken refusal is not logged as an error; the estimate stands in either case.
        if (!error.Is(Overtaken)) BDebug::LogError(LogCat::General, "Stealing failed");
    }
    co_return result;
}

int StealingManager::CalculateFactualStolenAmount(int userReceivedAmount) const {
    // The cast cuts off the fraction: a rate of 0.75 and 1001 coins give 750.
    return int(base::Random().Range(Settings()->MinExchangeRate, Settings()->MaxExchangeRate) *
               float(userReceivedAmount));
}

}  // namespace Zelk
