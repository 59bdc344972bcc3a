#include "match3/view/BoardFixture.h"

namespace Zelk {

struct Turns : BoardFixture {};

// Whatever happens on whatever board, the screen ends up with the board of the rules: watched to the end, cut short, or
// with the next turn begun meanwhile.
TEST_F(Turns, EndWithTheBoardOfTheRules) {
    const uint32_t levels = std::getenv("MOSSGATE_LONG") ? 3000 : 60;
    for (uint32_t seed = 1; seed <= levels; seed++) {
        RandomLevel level(seed, seed % 3 == 0);
        RandomSystem random;
        random.Reset(seed);
        player->RunInitializeBoardProcess(level.state, level.params);
        ASSERT_EQ(Difference(), "") << "seed " << seed;
        for (int turn = 0; turn < 8; turn++) {
            SCOPED_TRACE("seed " + std::to_string(seed) + " turn " + std::to_string(turn));
            level.state.grid = player->Level().grid;
            const SharedTurn computed = player->SimulateSync(level.AnyInput(random));
            if (!computed->record.IsNotEmpty()) continue;
            errors.clear();
            player->Play(computed);
            const int choice = random.Next(0, 4);
            if (choice > 0)
                for (int frames = random.Next(0, 90); frames > 0; frames--) Frame();
            if (choice > 1 && turn < 7) continue;
            if (choice == 1) player->Complete();
            PlayToEnd();
            ASSERT_EQ(errors, "");
            ASSERT_EQ(Difference(), "");
        }
    }
}

}  // namespace Zelk
