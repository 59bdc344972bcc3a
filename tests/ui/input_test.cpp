/*
 * Plays touches on a stage and checks who hears them: the current input processor, the holders of
 * locks, floating texts and links in a text. Time passes only through Play, so each press, release
 * or timeout needs some of it before its effect can be seen. The last test follows how a component
 * gets its services from the root context. Tests that set the root context clear it again at their
 * end.
 */
#include "Stage.h"
#include "support/CalmFinger.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/effects/TMProHyperlinksClickHandler.h"
#include "ui/input/InputManager.h"

using namespace Zelk;
using engine::Touches;
using testing::ElementsAre;

namespace {

// Writes down each call as a word, so one comparison checks both what was heard and in which
// order.
struct Map : base::Object, IInputProcessor {
    std::string heard;
    void OnTouchStart(const Gesture&) override { heard += "start "; }
    void OnSimpleTap(const Gesture&) override { heard += "tap "; }
    void LockInput() override { heard += "locked "; }
};

struct Browser : base::Service, IUrlOpener {
    std::vector<std::string> pages;
    void OpenWebAddress(const std::string& url) override { pages.push_back(url); }
};

}  // namespace

class Input : public Stage {
protected:
    // The finger stays down for a moment between two stretches of play, so that the press and the
    // release fall into different frames.
    void Tap(engine::Vec2 place) {
        support::LookFirst(place, [this] { Play(0.02); });
        Touches::Press(0, place);
        Play(0.05);
        Touches::Release(0, place);
        Play(0.05);
    }
};

TEST_F(Input, GesturesGoToOneProcessor) {
    auto input = context.Resolve<IInputManager>();
    Map map, other;
    input->SetProcessor(&map);
    // Removing a processor that is not the current one changes nothing: the map still hears the
    // tap that follows.
    input->RemoveProcessor(&other);
    Tap({500, 500});
    input->Lock();
    EXPECT_EQ(map.heard, "start tap locked ");
    input->RemoveProcessor(&map);
    Tap({500, 500});
    // The text has not grown, as nobody is left to hear the second tap.
    EXPECT_EQ(map.heard, "start tap locked ");
}

TEST_F(Input, LocksEndWithTheirHoldersOrAfterTenSeconds) {
    auto input = context.Resolve<IInputManager>();
    base::Object one;
    auto two = std::make_unique<base::Object>();
    input->AddGlobalLock(&one);
    // The same holder locks twice and releases once. Locks go by holder and are not counted, so
    // after that only the second holder keeps the interface locked.
    input->AddGlobalLock(&one);
    input->AddGlobalLock(two.get());
    input->ReleaseGlobalLock(&one);
    EXPECT_FALSE(Touches::IsUiEnabled());
    // The holder dies without releasing its lock, and the lock has to end with it.
    two.reset();  // without a word
    Play(0.05);
    EXPECT_TRUE(Touches::IsUiEnabled());

    // Thirty seconds are asked for, but ten are the most: after 9.5 the lock holds, and after 10.5
    // it is gone.
    input->AddAutoReleaseLock(&one, 30);
    Play(9.5);
    EXPECT_FALSE(Touches::IsUiEnabled());
    Play(1);
    EXPECT_TRUE(Touches::IsUiEnabled());
}

TEST_F(Input, OneTextFloatsOverOneThing) {
    auto texts = context.Resolve<IFloatingTextManager>();
    Go(ScreenType::WorldCityScreen);
    auto* button = View("Screens/CityScreen/Safe/Back");
    auto& text = texts->ShowFloatingText(button, "LATER");
    Play(0.5);
    // While a text is up, asking again for the same button gives back the same object and not a
    // second one on top.
    EXPECT_EQ(&texts->ShowFloatingText(button, "LATER"), &text);
    auto place = text.Owner().Position();
    EXPECT_NEAR(place.x, 540, 1);
    EXPECT_GT(place.y, 200);
    Play(3);
    EXPECT_FALSE(text.Owner().Active());
    texts->ShowFloatingText(button, "LATER");
    texts->ShowFloatingText("ELSEWHERE");
    // The object is used again for another text, which is why the first reference now shows the
    // new words.
    EXPECT_EQ(text.FloatingText().text, "ELSEWHERE") << "two would cover each other";
}

TEST_F(Input, LinksOpenOnlyWebPages) {
    auto browser = std::make_shared<Browser>();
    context.AddServiceToRegister<IUrlOpener>(browser);
    // The browser is registered before the root context is set, so that the link's handler finds
    // it when it comes to life.
    context.RegisterContext();
    ContextedUiBehaviour::SetupRootContext(&context);
    for (std::string address : {"https://example.org", "file:///etc/passwd"}) {
        engine::Template model(base::ParseJson(R"({"rect": {"size": [600, 100]},
            "Label": {"size": 60, "font": "text", "text": "<link=)" +
                                               address + R"(>MMMMMMMMMM</link>"},
            "TMProHyperlinksClickHandler": {"_isAllowedAutoOpenUrl": true}})"),
                               "Link");
        auto& link = model.Instantiate(View("Screens"));
        Play(0.05);
        std::string told;
        link.GetComponent<TMProHyperlinksClickHandler>()->onHyperlinkClickedEvent.Add(
            [&](const std::string& id) { told = id; });
        Tap({540, 960});
        // The event tells of both addresses. Only the opening of a page is kept to web addresses.
        EXPECT_EQ(told, address);
        // The next link will lie in the same place, so this one must be gone before the next tap.
        link.DestroyNow();
    }
    EXPECT_THAT(browser->pages, ElementsAre("https://example.org"));
    ContextedUiBehaviour::SetupRootContext(nullptr);
}

namespace {

// Counts how often its services are given and taken. Use stands for the first moment when a
// component needs them.
struct Widget : ContextedUiBehaviour {
    DESCRIBED;
    int given = 0, taken = 0;
    void Use() { LazyInit(); }
    void InitWithContextInternal(IContext&) override { given++; }
    void UnInitWithContextInternal(IContext*) override { taken++; }
};
DESCRIBE(Widget, BASE(ContextedUiBehaviour));

}  // namespace

// The first widget asks twice before there is a context, and is served once when it comes. The
// second never asks and gets nothing. The third asks when the context is already there and is
// served at once.
TEST_F(Input, ComponentsGetTheirServicesOnce) {
    auto& waiting = engine::SceneObject::Create("waiting").AddComponent<Widget>();
    auto& silent = engine::SceneObject::Create("silent").AddComponent<Widget>();
    waiting.Use();
    waiting.Use();
    ContextedUiBehaviour::SetupRootContext(&context);
    auto& late = engine::SceneObject::Create("late").AddComponent<Widget>();
    late.Use();
    EXPECT_EQ(waiting.given, 1);
    EXPECT_EQ(silent.given, 0);
    EXPECT_EQ(late.given, 1);
    ContextedUiBehaviour::SetupRootContext(nullptr);
}
