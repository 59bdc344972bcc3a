#include "base/Random.h"
#include "engine/app/App.h"
#include "engine/app/PlayScript.h"
#include "level/LevelHand.h"
#include "level/LevelStarter.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "ui/core/ContextedUiBehaviour.h"

// Steps for "mossgate --do": "level 7" passes all levels before the seventh and starts it, "play 5" makes five good
// moves, "waste 5" poor ones; after "seed 3" it is the same each time.
namespace Zelk {

namespace {

class Traveller : public ContextedUiBehaviour {
public:
    void Go(int number) {
        auto location = _playerManager->CurrentLocation();
        const auto states = location->GetLevelStates();
        if (number < 1 || size_t(number) > states.size()) throw base::BadData("there is no such level");
        for (int i = 0; i + 1 < number; i++) location->SetLevelStateStage(*states[i], 1);
        _starter->StartLevel(std::string(states[number - 1]->SourceUid.View()));
        Owner().Destroy();
    }

protected:
    void InitWithContextInternal(IContext& context) override {
        _playerManager = context.Resolve<IPlayerManager>();
        _starter = context.Resolve<LevelStarter>();
    }

private:
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<LevelStarter> _starter;
};

void PlayMoves(engine::App& app, const std::string& count, LevelHand::Aim aim) {
    LevelHand hand([&app] { app.Step(1 / 60.0); });
    for (int left = std::atoi(count.c_str()); left > 0 && hand.Move(aim); left--) {
    }
}

const bool steps = [] {
    using engine::PlayScript;
    PlayScript::Add("seed", [](auto&, auto& seed) { base::Random::Shared() = base::Random(std::atoi(seed.c_str())); });
    PlayScript::Add("level", [](auto&, auto& number) {
        engine::SceneObject::Create("Traveller").AddComponent<Traveller>().Go(std::atoi(number.c_str()));
    });
    PlayScript::Add("play", [](auto& app, auto& count) { PlayMoves(app, count, LevelHand::Aim::Win); });
    PlayScript::Add("waste", [](auto& app, auto& count) { PlayMoves(app, count, LevelHand::Aim::Waste); });
    return true;
}();

}  // namespace

}  // namespace Zelk
