#pragma once

#include "base/Random.h"
#include "engine/ui/Button.h"
#include "level/LevelController.h"
#include "level/LevelHand.h"
#include "level/LevelStarter.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "support/game/Playing.h"
#include "ui/modals/ModalsManager.h"

namespace Zelk {

// The game from its first picture on, played by fingers alone.
class LevelFixture : public Playing {
protected:
    ~LevelFixture() override { launcher.reset(); }

    template <class T>
    base::Ref<T> LevelService() {
        return static_cast<LevelController*>(Screens().ShownController())->LevelContext()->Resolve<T>();
    }
    // For the levels to come; once, before the first.
    template <class Key, class T>
    void Provide(std::shared_ptr<T> service) {
        _provided.AddServiceToRegister<Key>(std::move(service));
        _provided.RegisterContext(&LevelHand::Services());
        Screens().SetDefaultContext(_provided);
    }
    std::shared_ptr<Location> Road() { return Service<IPlayerManager>()->CurrentLocation(); }

    using Playing::Touch;
    void Touch(Coords cell, double seconds = 0.05) {
        Touch(LevelService<GridController>()->ToWorldPosition(TileMotionController::ToPoint(cell)), seconds);
    }
    bool IsOnMap() { return Screens().TargetScreen() == ScreenType::EpisodeScreen && Arrive(); }

    GameController* Game() { return LevelHand::Game(); }
    bool IsOpen() { return Game() && !Game()->IsInputLocked(); }
    bool Rest() {
        return Wait(0.4), WaitUntil([&] { return !Game()->Player().IsPlaying(); });
    }
    const Grid& Board() { return Game()->Player().Level().grid; }
    int CountSpecials() {
        return Board().CountAllTiles([](const Tile& tile) { return tile.IsBoost(); });
    }

    void PassLevelsBefore(int number) {
        auto road = Road();
        const auto states = road->GetLevelStates();
        for (int i = 0; i + 1 < number; i++) road->SetLevelStateStage(*states[i], 1);
    }
    // Starts a level that the player may not have reached yet.
    void GoToLevel(int number) {
        PassLevelsBefore(number);
        Service<LevelStarter>()->StartLevel("level" + std::to_string(number));
        ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    }
    // A board of the test's own, as the twelfth level: all boosters are open. Unless the test says otherwise it has
    // twenty moves, and asks for more than they can bring.
    void GoToBoard(const std::string& board, const std::function<void(ProgressionLevelConfig&)>& change = {}) {
        PassLevelsBefore(12);
        auto row = std::make_shared<ProgressionLevelConfig>();
        row->Uid = "level12";
        row->GoodTurns = 20;
        row->GoodTileKindGoalsFb = {{"Red", 900}};
        row->GoodReward = "regular=70";
        if (change) change(*row);
        const auto files = ReadLevelText("colors r b g y\n\n" + board, "test");
        Service<IPlayerManager>()->SetCurrentLevel(
            std::make_shared<Level>(files[0], LevelRemoteData{row, Road()->GetLevelState(row->Uid)},
                                    Service<ILevelLoader>()->Settings()->Spawners));
        Screens().ShowScreen(ScreenType::LevelScreen);
        ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    }
    // Swapping 2,1 with 2,0 makes three red ones.
    static constexpr const char* Plain = "g^ b^ y^ g^ b^ y^\n"
                                         "b  y  g  b  y  g\n"
                                         "y  g  b  y  g  b\n"
                                         "g  b  y  g  b  b\n"
                                         "b  y  r  b  y  g\n"
                                         "r  r  b  y  g  b\n";
    void MatchTheRedOnes() {
        hand.Swipe({2, 1}, {2, 0});
        ASSERT_TRUE(Rest());
    }

    // Says no to more moves, to each warning and to the last offer, until that window offers another try.
    bool DeclineUntil(ModalsType retry = ModalsType::LevelStart) {
        for (int refusals = 0; refusals < 8; refusals++) {
            Wait(1);
            if (IsModalOpen(retry)) return true;
            Play("back");
        }
        return false;
    }

    // Where the screen shows something else than the rules say; empty if it does not.
    std::string Difference() {
        const Match3SimulationPlayer& player = Game()->Player();
        const Grid& grid = player.Level().grid;
        if (auto text = player.ShownGrid().FirstDifference(grid); !text.empty()) return text;
        auto& tiles = engine::Scene::Current().FindComponent<GridController>()->Tiles();
        size_t count = 0;
        for (const Cell& cell : grid.Cells()) {
            if (!cell.HasTile()) continue;
            count++;
            const TileView* view = tiles.GetTileViewById(cell.Tile.Id);
            if (!view || !view->ShownTile().IsSameAs(cell.Tile) ||
                view->Motion.Position() != TileMotionController::ToPoint(cell.Coords())) {
                return "the screen shows another tile at " + cell.Coords().ToString();
            }
        }
        return tiles.GetAllTileViews().size() == count ? "" : "tiles show that are gone";
    }

    LevelHand hand{[this] { Step(); }};

private:
    RigwellContext _provided;
};

}  // namespace Zelk
