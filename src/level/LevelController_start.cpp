#include "level/LevelController.h"

#include "config/tables/Boosters.h"
#include "level/LevelMessages.h"
#include "player/Inventory.h"
#include "player/InventoryIds.h"
#include "player/Player.h"
#include "ui/audio/AudioContextSettings.h"
#include "ui/audio/AudioProxy.h"

// From the closed curtain to the first move.
namespace Zelk {

SCREEN(LevelScreen, LevelController);

LevelController::~LevelController() = default;

void LevelController::OnContextInitialized() {
    _playerManager = Context->Resolve<IPlayerManager>();
    _livesManager = Context->Resolve<ILivesManager>();
    _boosterManager = Context->Resolve<IBoosterManager>();
    _walletManager = Context->Resolve<IWalletManager>();
    _profile = Context->Resolve<PlayerProfileLocal>();
    _loader = Context->Resolve<ILevelLoader>();
    _localization = Context->Resolve<ILocalizationManager>();
    _config = Context->Resolve<IConfig>();
    _messages = Context->Resolve<MessageDispatcher>();
}

// The sounds of the board are there as long as it is.
static void SetSounds(bool on) {
    for (const char* name : {"Audio/Match3SoundsContextSettings", "Audio/Match3VoiceoverContextSettings"}) {
        const engine::Asset<AudioContextSettings> settings(name);
        on ? AudioProxy::AddContext(*settings) : AudioProxy::RemoveContext(*settings);
    }
}

void LevelController::OnShow() {
    ScreensController::OnShow();
    SetSounds(true);
    GameController& game = Game();
    game.Started.Add(this, &LevelController::OnFirstMove);
    game.MovesChanged.Add(this, &LevelController::OnRemainingMovesChanged);
    game.Won.Add(this, &LevelController::OnWon);
    game.Ended.Add(this, &LevelController::OnLevelEnded);
    View().MenuClicked.Add(this, &LevelController::OnControlMenuClicked);
    View().ExitMenu().LeaveClicked.Add(this, &LevelController::OnLeave);
    _level = std::dynamic_pointer_cast<Level>(_playerManager->CurrentLevel());
    PrepareLevel();
}

void LevelController::OnHide() {
    _attempt++;
    Game().Clear();
    View().Boosts().Unselect();
    _playerManager->SetCurrentLevel(nullptr);
    SetSounds(false);
    ScreensController::OnHide();
}

void LevelController::OnTransitionCompleted() {
    AudioProxy::PlayMusic("Match3Music");
    RunGame();
}

void LevelController::PrepareLevel() {
    if (!_level) throw base::BadCall("there is no level to play");
    _attempt++;
    _purchasePlus5Counter = 0;
    _resultReceived = _isLevelEnded = _nextStageReached = false;
    _hasSpentLife = _hadMoreThanMaxLives = false;
    _spentAutoBoostersAtStart.clear();

    Inventory& inventory = _playerManager->Player()->Inventory();
    const int extraMoves = inventory.GetItemCount(InventoryItems::ExtraMoveBooster);
    if (extraMoves > 0) inventory.SpendItem(InventoryItems::ExtraMoveBooster, extraMoves);
    Game().Run(*_level, _loader->Settings(), extraMoves);
    View().Setup(*_level, _localization->getLocalizedTextWithArgs("LEVEL_NUMBER", {_level->Config->Name}));
    View().HideInstant();
}

// The board is open as soon as all stands in its place.
base::Async<> LevelController::RunGame() {
    const int attempt = _attempt;
    _level->IncrementNumPlayed();
    _messages->TriggerEvent(LevelStarted{_level->LevelUid(), _level->State->Stage});
    co_await View().Reveal();
    if (attempt != _attempt) co_return;
    const auto boosters = TakeEquippedBoosters();
    co_await PlaceBoosters(boosters);
    if (attempt == _attempt) Game().LockInput(false);
}

std::vector<std::string> LevelController::TakeEquippedBoosters() {
    _spentAutoBoostersAtStart = _playerManager->Player()->Inventory().EquippedAutoBoosters();
    for (const auto& booster : _spentAutoBoostersAtStart) {
        const bool isFree = _boosterManager->IsInfiniteBoosterActive(booster);
        _boosterManager->SpendEquippedAutoBoosters(booster);
        _messages->TriggerEvent(BoosterSpentEvent{isFree ? booster + "_inf" : booster, _level->LevelUid(), "prelevel"});
    }
    return _spentAutoBoostersAtStart;
}

// The board must be locked meanwhile.
base::Async<> LevelController::PlaceBoosters(std::vector<std::string> boosters) {
    const int attempt = _attempt;
    for (const auto& uid : boosters) {
        const auto row = _config->Get<BoosterConfig>(uid);
        const auto item = row ? base::Parse<BoosterItem>(row->EnumName) : std::nullopt;
        if (!item || attempt != _attempt) continue;
        const bool isPlaced = co_await Game().PlaceBooster(*item);
        if (isPlaced) co_await base::Seconds(0.25);
    }
}

void LevelController::OnRemainingMovesChanged(int moves) { _messages->TriggerEvent(RemainingMovesChanged{moves}); }

// From now on the attempt costs a life, unless it is won.
void LevelController::OnFirstMove() {
    if (!_livesManager->IsInfiniteLivesActive()) {
        _hadMoreThanMaxLives = _livesManager->NumberOfLives() > _livesManager->MaxLives();
        _livesManager->SpendLife(true);
        _hasSpentLife = true;
    }
    _messages->TriggerEvent(FirstLevelMoveEvent{});
    _playerManager->Save();
}

}  // namespace Zelk
