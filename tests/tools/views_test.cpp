#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

// The views that the game really has, as they were last compiled.
TEST(Views, HaveOnlyKnownComponentsFieldsAndPlaces) {
    const std::filesystem::path data = "build/data";
    engine::Assets::Open(data);
    const base::Json index = base::ReadJson(data / "assets.json");
    if (!index.contains("view")) GTEST_SKIP() << "there are no views yet";
    for (const auto& [name, entry] : index["view"].items()) {
        const std::string file = entry["file"];
        const engine::Template view(base::ReadJson(data / file), name, "content/" + file);
        for (const std::string& error : view.Errors()) ADD_FAILURE() << error;
    }
}
