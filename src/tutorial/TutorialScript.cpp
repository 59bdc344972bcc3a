#include "engine/app/App.h"
#include "engine/app/PlayScript.h"
#include "engine/scene/Scene.h"
#include "tutorial/TutorialOverlay.h"

// Steps for "mossgate --do": after "tutorial on", "obey 3" does three times what the hand or the arrow asks for.
namespace Zelk {

static std::optional<TutorialOverlay::Request> Request() {
    const auto* overlay = engine::Scene::Current().FindComponent<TutorialOverlay>();
    return overlay ? overlay->Asked() : std::nullopt;
}

static void Obey(engine::App& app) {
    constexpr int patience = 20 * 60, beforeTouch = 60;
    const auto wait = [&](int frames) {
        for (; frames > 0; frames--) app.Step(1 / 60.0);
    };
    for (int frames = patience; !Request(); frames--) {
        if (frames == 0) throw base::BadData("the tutorial asks for nothing");
        wait(1);
    }
    wait(beforeTouch);  // the guide has come in
    const auto asked = Request();
    if (!asked) return;
    engine::Touches::Press(0, asked->from);
    wait(2);
    engine::Touches::Move(0, (asked->from + asked->to) / 2);
    wait(1);
    engine::Touches::Move(0, asked->to);
    wait(1);
    engine::Touches::Release(0, asked->to);
    wait(2);
}

static const bool hasTutorialSteps = [] {
    engine::PlayScript::Add("obey", [](engine::App& app, const std::string& times) {
        for (int left = times.empty() ? 1 : std::atoi(times.c_str()); left > 0; left--) Obey(app);
    });
    return true;
}();

}  // namespace Zelk
