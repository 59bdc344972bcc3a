#pragma once

#include "app/Playing.h"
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
#include "ui/modals/ModalsManager.h"

namespace Zelk {

// The game from its first picture on, played by fingers alone.
class LevelFixture : public Playing {
protected:
    // A few players of different luck.
    void Start(int seed = 1) {
        base::Random::Shared() = base::Random(seed);
        launcher.emplace();
        ASSERT_TRUE(Arrive());
    }
    ~LevelFixture() override { launcher.reset(); }

    template <class T>
    base::Ref<T> Service() {
        return LevelHand::Services().Resolve<T>();
    }
    template <class T>
    base::Ref<T> LevelService() {
        return static_cast<LevelController*>(Screens().GetCurrentController())->LevelContext()->Resolve<T>();
    }
    // For the levels to come; once, before the first.
    template <class Key, class T>
    void Provide(std::shared_ptr<T> service) {
        _provided.AddServiceToRegister<Key>(std::move(service));
        _provided.RegisterContext(&LevelHand::Services());
        Screens().SetDefaultContext(_provided);
    }
    // All of that kind from now on.
    template <class Message>
    const std::vector<Message>& Hear() {
        auto heard = std::make_shared<std::vector<Message>>();
        const auto messages = Service<MessageDispatcher>();
        messages->template AddListener<Message>(messages.Get(), [heard](const Message& one) { heard->push_back(one); });
        return *heard;
    }
    void SetCoins(int64_t coins) {
        Service<IWalletManager>()->MakeTransaction(
            Transaction().Earn("regular", coins - Coins()).AddTag(TransactionTag::Debug));
    }
    std::shared_ptr<Location> Road() { return Service<IPlayerManager>()->CurrentLocation(); }
    Inventory& Things() { return Service<IPlayerManager>()->Player()->Inventory(); }
    int Lives() { return Service<ILivesManager>()->NumberOfLives(); }
    int64_t Coins() { return Service<IWalletManager>()->Balance().GetCurrencyDelta("regular"); }

    void Wait(double seconds) { Step(int(seconds * 60)); }
    bool WaitUntil(const std::function<bool()>& test, double seconds = 60) {
        for (int frames = int(seconds * 60); frames > 0 && !test(); frames--) Step();
        return test();
    }
    // The button with that path, once it is there and reacts.
    bool Tap(const std::string& path) {
        engine::Button* button = nullptr;
        const auto find = [&] {
            button = nullptr;
            engine::Scene::Current().Visit([&](engine::SceneObject& object) {
                auto* found = object.IsActive() ? object.GetComponent<engine::Button>() : nullptr;
                if (found && found->Reacts() && object.WorldScale().x > 0.5f && object.Path().ends_with("/" + path))
                    button = found;
            });
            return button != nullptr;
        };
        if (!WaitUntil(find, 20)) return false;
        Wait(0.6);  // what comes in has come in
        Touch(button->Owner().Rect()->WorldCentre().Xy());
        return true;
    }
    void Touch(engine::Vec2 place, double seconds = 0.05) {
        engine::Touches::Press(0, place);
        Wait(seconds);
        engine::Touches::Release(0, place);
        Step(2);
    }
    void Touch(Coords cell, double seconds = 0.05) {
        Touch(LevelService<GridController>()->ToWorldPosition(TileMotionController::ToPoint(cell)), seconds);
    }
    // What the label with that path says, if it is to be seen.
    std::string TextOf(const std::string& path) {
        std::string text;
        engine::Scene::Current().Visit([&](engine::SceneObject& object) {
            auto* label = object.IsActive() ? object.GetComponent<engine::Label>() : nullptr;
            if (label && object.Path().ends_with("/" + path)) text = label->text;
        });
        return text;
    }

    bool IsModalOpen(ModalsType type) {
        return engine::Scene::Current().FindComponent<ModalsManager>()->IsShowingModal(type, false);
    }
    bool IsOnMap() { return Screens().GetCurrentScreenType() == ScreenType::EpisodeScreen && Arrive(); }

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
