#pragma once

#include "engine/motion/GoPool.h"
#include "engine/motion/Particles.h"
#include "match3/rules/TileVocabulary.h"

#include <map>

namespace Zelk {

// The fireworks of the board, in its own points. What is missing among them just does not show.
class FxRenderer {
public:
    explicit FxRenderer(engine::SceneObject& layer) : _layer(&layer) {}

    // Makes ahead what any turn may need, so that the first blast comes without a hitch.
    void Prepare();
    // Particles of a style in content/motion, all at once.
    void Burst(std::string_view style, engine::Vec2 cells, const engine::Color& color = engine::White,
               float amount = 1);
    // A view that stays for so long and then goes by itself; null if there is none of that name.
    engine::SceneObject* Spawn(const std::string& view, engine::Vec2 cells, float seconds);

    // Sends a view along a way: where it is after so many seconds, in cells. It is turned to where it goes.
    using Way = std::function<engine::Vec2(float)>;
    void Fly(const std::string& view, float seconds, Way way, bool isTurned = true);
    // Light that jumps from one place to another.
    void Bolt(engine::Vec2 from, engine::Vec2 to);

    static engine::Color ColourOf(TileKinds kind);

private:
    engine::GoPool* PoolOf(const std::string& view);
    engine::Particles& BurstOf(std::string_view style, const engine::Color& color);

    base::Ref<engine::SceneObject> _layer;
    std::map<std::pair<std::string, uint32_t>, base::Ref<engine::Particles>, std::less<>> _bursts;
    std::map<std::string, std::unique_ptr<engine::GoPool>> _pools;
};

}  // namespace Zelk
