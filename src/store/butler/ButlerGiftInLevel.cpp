/*
 * Carries the perks through one attempt at a level. Setup copies the streaks and gifts and adds
 * the extra moves, BeforePlay shows the gifts under the globe, and GiftBoosters names the boosters
 * to place. The later callbacks write the streaks back according to the result. They work from the
 * copies, because the save is set to 0 while the level runs, so Setup has to come before all of
 * them. The functions at the end join this to a level and put the globe into its HUD.
 */
#include "engine/scene/Scene.h"
#include "level/GameController.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "level/hooks/LevelAdditions.h"
#include "player/IPlayerManager.h"
#include "player/InventoryIds.h"
#include "player/Player.h"
#include "store/butler/ButlerGiftGlobeController.h"
#include "store/butler/ButlerGiftManager.h"

namespace Zelk {
namespace {

// The streak in one level. From the first move on the save shows it as broken, so closing the game counts as a loss.
class ButlerGiftInLevel : public IGameEventMatch3Manager {
public:
    ButlerGiftInLevel(IContext& context, ScreenType screen)
        : _butler(context.Resolve<ButlerGiftManager>()), _players(context.Resolve<IPlayerManager>()), _screen(screen) {}

    void Setup(BoardSetup& board) override {
        _isAvailable = _butler->IsUnlockedAndAvailable(board.level, _screen);
        _initialStreak = _butler->CurrentStreak();
        _initialWinStreak = _butler->ButlerWinStreak();
        _gifts = _isAvailable ? _butler->GiftsOf(_initialStreak) : RewardDict();
        // The moves are granted here. The globe only shows them, so the player has them even if
        // there is no globe in the scene.
        if (const int* moves = _gifts.Find(InventoryBoosters::ExtraMovesButler)) board.state.remainingMoves += *moves;
    }

    base::Async<> BeforePlay(bool) override {
        // A missing globe is a normal case, as AddButlerGlobe makes none for a streak below 1.
        // Play then starts without the show.
        auto* globe = _gifts.empty() ? nullptr : engine::Scene::Current().FindComponent<ButlerGiftGlobeController>();
        if (globe) co_await globe->Play(_gifts, _initialStreak);
    }

    std::vector<std::string> GiftBoosters() override {
        std::vector<std::string> boosters;
        for (const auto& [gift, amount] : _gifts) {
            // Setup has already granted the moves, and they are not a booster to place. The
            // amounts of the others are dropped, so each is named once.
            if (gift != InventoryBoosters::ExtraMovesButler) boosters.push_back(gift);
        }
        return boosters;
    }

    void MakeScoresPenalizable() override { SetStreaks(0, 0); }

    void AddLosses(std::vector<LevelLoss>& losses) const override {
        // With a streak of 0 there is nothing to lose, so the player is not warned.
        if (!_isAvailable || _initialStreak < 1) return;
        losses.push_back({OutOfMovesContentTypes::RuveduPerks, ButlerGlobeSprite(_initialStreak), "", "",
                          "RUVEDUS_PERKS_OOM_WARNING_TEXT"});
    }

    void ProcessOnLevelWin() override {
        if (!_isAvailable) return;
        // This counts from the copy, since the save may read 0 by now: an attempt begun at 2 saves
        // 3. The sum is not capped here; with five tiers a win at 5 saves 6, which CurrentStreak
        // reads as 5 again.
        _players->Player()->PlayerDO().Stats->ButlerStreak = _initialStreak + 1;
        _players->Player()->IncrementCurrentButlerWinStreak(_initialWinStreak);
    }
    void ProcessOnLevelLose() override { SetStreaks(0, 0); }
    // A board that cannot be shuffled is not the player's fault.
    void ProcessOnExit(bool wasStarted) override {
        wasStarted ? SetStreaks(_initialStreak, _initialWinStreak) : SetStreaks(0, 0);
    }
    // Leaving before the first move has no result, and breaks the streak all the same.
    void OnLevelEnded(LevelOutcome outcome) override {
        if (outcome == LevelOutcome::ExitWithoutPlaying) SetStreaks(0, 0);
    }

    void Report(LevelEventsReport& report) const override { report.butlerInitialStreak = _initialStreak; }

private:
    // Both streaks are written together, so that a loss or a restored attempt cannot leave one of
    // them behind.
    void SetStreaks(int streak, int winStreak) {
        if (!_isAvailable) return;
        _players->Player()->PlayerDO().Stats->ButlerStreak = streak;
        _players->Player()->PlayerDO().Stats->ButlerWinStreak = winStreak;
    }

    base::Ref<ButlerGiftManager> _butler;
    base::Ref<IPlayerManager> _players;
    ScreenType _screen;

    // As they were when the attempt began. One that began without the feature changes nothing.
    bool _isAvailable = false;
    int _initialStreak = 0, _initialWinStreak = 0;
    RewardDict _gifts;
};

void JoinLevelWithButler(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
    managers.AddManager(std::make_shared<ButlerGiftInLevel>(context, screen));
}

bool AddButlerGlobe(const LevelSlotVisit& visit) {
    // Without a streak there are no gifts to serve, and the HUD goes without the globe.
    if (visit.services.Resolve<ButlerGiftManager>()->CurrentStreak() < 1) return false;
    auto& globe = engine::Asset<engine::Template>("butler/Globe")->Instantiate(&visit.holder);
    // Init follows at once, so the globe is already listening when the level reports its first
    // placed booster.
    globe.GetComponent<ButlerGiftGlobeController>()->Init(visit.services);
    return true;
}

}  // namespace

LEVEL_HOOK("butler", JoinLevelWithButler);
LEVEL_ADDITION(Hud, 90, AddButlerGlobe);

}  // namespace Zelk
