#pragma once

#include "Stage.h"
#include "engine/scene/Screen.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "support/CalmFinger.h"
#include "ui/views/IPlayerFacts.h"

#include <list>

namespace Zelk {

// Constructing it installs it as the sound player of AudioProxy. Only PlaySound leaves a trace;
// random sounds and stops are swallowed.
struct NotedSounds : base::Object, ISoundsPlayer {
    NotedSounds() { AudioProxy::SetInstances(nullptr, nullptr, this); }
    void PlaySound(const std::string& soundId, bool, bool) override { played.push_back(soundId); }
    void PlayRandomSound(const std::string&, bool) override {}
    void StopSound(const std::string&) override {}
    void StopAllSounds() override {}
    std::vector<std::string> played;
};

// Every text is its id, with its arguments behind it.
struct IdsAsTexts : base::Service, ILocalizationManager {
    std::string getLocalizedText(const std::string& textId, bool) override { return textId; }
    // The pattern depends on the number of arguments: one gives "id {0}", two or more give "id {0}
    // {1}", so a third is not shown.
    std::string getLocalizedTextWithArgs(const std::string& id,
                                         const std::vector<base::FormatArgument>& args) override {
        return base::FormatText(id + (args.size() > 1 ? " {0} {1}" : " {0}"), args);
    }
};

struct MadeUpPlayer : base::Service, IPlayerFacts {
    int64_t Balance(const std::string& uid) const override { return uid == "regular" ? coins : 0; }
    std::string RewardText(const std::string&, int64_t amount) const override { return "x" + std::to_string(amount); }
    std::string CurrentLocationUid() const override { return "paris"; }
    // The current scene is the last opened one, so a test that changes the list must leave at
    // least one entry.
    std::string CurrentEpisodeScene() const override { return scenes.back(); }
    std::vector<std::string> OpenedEpisodeScenes() const override { return scenes; }
    bool HasVisitedNewScene() const override { return hasVisited; }
    int64_t coins = 1000;
    std::vector<std::string> scenes{"airport", "new_york"};
    bool hasVisited = true;
};

// The stage after the login: widgets have their services.
class WidgetStage : public Stage {
protected:
    void SetUp() override {
        Stage::SetUp();
        context.AddServiceToRegister<ILocalizationManager>(std::make_shared<IdsAsTexts>());
        // The fixture shares this object with the context, so a test can change coins or scenes
        // after the registration.
        context.AddServiceToRegister<IPlayerFacts>(player);
        context.RegisterContext();
        ContextedUiBehaviour::SetupRootContext(&context);
    }
    void TearDown() override {
        // The root context is a bare pointer, so it is cleared before the stage is torn down.
        ContextedUiBehaviour::SetupRootContext(nullptr);
        Stage::TearDown();
        engine::Screen::SetPixels({1080, 1920});
    }

    // One of content/views/widgets, or a view written out.
    engine::SceneObject& Add(const std::string& view) {
        if (!view.starts_with('{'))
            return engine::Asset<engine::Template>("widgets/" + view)->Instantiate(View("Screens"));
        // A list keeps each template at its address while later views are added.
        const auto& made = written.emplace_back(base::Json::parse(view), "Written");
        EXPECT_THAT(made.Errors(), testing::IsEmpty());
        return made.Instantiate(View("Screens"));
    }
    template <class T>
    T& Add(const std::string& view) {
        return *base::Ref<T>(Add(view).GetComponentInChildren<T>(true));
    }
    static std::string TextOf(const engine::Component& widget, const std::string& path) {
        return widget.Owner().Find(path)->GetComponent<engine::Label>()->text;
    }
    // The frames before the touch let a new view settle. A test that must touch during a movement
    // uses PressAtOnce.
    void Press(engine::Vec2 place, double seconds = 0.05) {
        Play(0.02);
        support::LookFirst(place, [this] { Play(0.02); });
        PressAtOnce(place, seconds);
    }
    void PressAtOnce(engine::Vec2 place, double seconds = 0.05) {
        engine::Touches::Press(0, place);
        Play(seconds);
        engine::Touches::Release(0, place);
        Play(0.05);
    }

    static constexpr engine::Vec2 middle{540, 960};
    std::shared_ptr<MadeUpPlayer> player = std::make_shared<MadeUpPlayer>();
    std::list<engine::Template> written;
    NotedSounds sounds;
};

// Compares x and y with a tolerance of 0.05 and ignores any z, so it takes flat and spatial points
// alike.
MATCHER_P2(IsAt, x, y, "") {
    *result_listener << arg.x << ", " << arg.y;
    return std::abs(arg.x - float(x)) < 0.05f && std::abs(arg.y - float(y)) < 0.05f;
}

}  // namespace Zelk
