#pragma once

#include "app/Playing.h"
#include "base/Random.h"
#include "engine/ui/Button.h"
#include "level/LevelHand.h"
#include "level/LevelStarter.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "ui/core/ContextedUiBehaviour.h"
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
    template <class T>
    base::Ref<T> Service() {
        struct Asker : ContextedUiBehaviour {
            base::Ref<IContext> context;
            void InitWithContextInternal(IContext& given) override { context = &given; }
        };
        auto& asker = engine::SceneObject::Create("Asker").AddComponent<Asker>();
        auto found = asker.context->template Resolve<T>();
        asker.Owner().DestroyNow();
        return found;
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
        const engine::Vec2 place = button->Owner().Rect()->WorldCentre().Xy();
        engine::Touches::Press(0, place);
        Step(3);
        engine::Touches::Release(0, place);
        Step(2);
        return true;
    }

    bool IsModalOpen(ModalsType type) {
        return engine::Scene::Current().FindComponent<ModalsManager>()->IsShowingModal(type, false);
    }
    bool IsOnMap() { return Screens().GetCurrentScreenType() == ScreenType::EpisodeScreen && Arrive(); }

    GameController* Game() { return LevelHand::Game(); }
    bool IsOpen() { return Game() && !Game()->IsInputLocked(); }
    // Starts a level that the player may not have reached yet.
    void GoToLevel(int number) {
        auto road = Road();
        const auto states = road->GetLevelStates();
        for (int i = 0; i + 1 < number; i++) road->SetLevelStateStage(*states[i], 1);
        Service<LevelStarter>()->StartLevel("level" + std::to_string(number));
        ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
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
};

}  // namespace Zelk
