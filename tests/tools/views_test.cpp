#include "engine/assets/Assets.h"
#include "engine/assets/ContentCheck.h"

#include <gtest/gtest.h>

// The views and motions that the game really has, as they were last compiled.
TEST(Views, HaveOnlyKnownComponentsFieldsAndPlaces) {
    engine::Assets::Open("build/data");
    for (const std::string& mistake : engine::ContentCheck::Run().mistakes) ADD_FAILURE() << mistake;
    engine::Assets::Close();
}
