#pragma once

#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw_fixture.h"
#include "match3/view/BoardFixture.h"

namespace Zelk {

struct GamesContent {
    GamesContent() {
        engine::TestWindow();
        engine::Assets::Open(engine::Folders::Data());
    }
    ~GamesContent() { engine::Assets::Close(); }
};

// A board with the game's own pictures, clips and effects.
struct RealLooks : GamesContent, BoardFixture {};

}  // namespace Zelk
