/*
 * Checks how views written in JSON become objects, components and references, and how mistakes in
 * them are told. Open writes the given texts as files with an index and opens the folder; a
 * template is then instantiated, and Make returns the Cart on its root. The listener is set before
 * a test opens its folder, so the log also holds complaints from the opening. The last test
 * instantiates nothing itself and lets ContentCheck go through the folder.
 */
#include "engine/assets/Assets.h"
#include "engine/assets/ContentCheck.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"

#include "base/File.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <thread>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Not a component itself, so a reference to it has to find a component that also derives from it.
struct Wheel {
    virtual ~Wheel() = default;
};

struct Cart : Component, Wheel {
    DESCRIBED;
    int speed = 1;
    std::vector<base::Ref<Wheel>> wheels;
    base::Ref<SceneObject> target;
    base::Ref<Cart> towed;
};
DESCRIBE(Cart, BASE(Component), FIELD(speed), FIELD(wheels), FIELD(target), FIELD(towed));

// A data folder with the given views.
class Templates : public testing::Test {
protected:
    void SetUp() override {
        folder = std::filesystem::path(testing::TempDir()) / ("views-" + std::to_string(getpid()));
        listener = base::ListenToLog([this](const base::LogLine& line) { log.emplace_back(line.text); });
        base::SetLogToConsole(false);
    }
    void TearDown() override {
        base::SetLogToConsole(true);
        base::StopListening(listener);
        Assets::Close();
        std::filesystem::remove_all(folder);
    }
    void Open(std::initializer_list<std::pair<std::string, std::string>> views) {
        base::Json index{{"version", 1}};
        for (const auto& [name, text] : views) {
            // A name may contain a folder: 'farm/Yard' is written to farm/Yard.json and keeps its
            // full name in the index.
            base::WriteFile(folder / (name + ".json"), text);
            index["view"][name] = {{"file", name + ".json"}};
            // Hen and Egg need each other, a circle that loading ahead has to cope with.
            if (name == "Hen") index["view"][name]["needs"] = {"view/Egg"};
            if (name == "Egg") index["view"][name]["needs"] = {"view/Hen"};
        }
        base::WriteJson(folder / "assets.json", index);
        Assets::Open(folder);
    }
    // The view must have a Cart on its root, as the result of GetComponent is used without a
    // check.
    Cart& Make(const char* name) { return *Asset<Template>(name)->Instantiate().GetComponent<Cart>(); }

    Scene scene;
    std::filesystem::path folder;
    std::vector<std::string> log;
    int listener = 0;
};

}  // namespace

TEST_F(Templates, ObjectsComponentsAndReferences) {
    // An '@' starts a reference. Alone it means the root of the view, and '@Shed/Left' is a path
    // from there, while '@.' and '@../Right' start at the object they are written on.
    Open({{"farm/Yard", R"({
        "position": [10, 20], "rotation": 90, "scale": 2,
        "Cart": {"speed": 5, "wheels": ["@", "@Shed/Left", "@Shed/Right"], "target": "@Shed", "towed": "@Shed/Right"},
        "children": [{"name": "Shed", "active": false, "children": [
            {"name": "Left", "Cart": {"target": "@../Right"}},
            {"name": "Right", "Cart": {"enabled": false, "target": "@."}}]}]
    })"}});
    Cart& yard = Make("farm/Yard");
    EXPECT_THAT(log, ElementsAre());
    // The object is named after the last part of the template's name.
    EXPECT_EQ(yard.Name(), "Yard");
    EXPECT_EQ(yard.Owner().LocalPosition(), Vec3(10, 20));
    // A single number scales all three axes.
    EXPECT_EQ(yard.Owner().LocalScale(), Vec3(2, 2, 2));
    EXPECT_EQ(yard.speed, 5);
    ASSERT_EQ(yard.wheels.size(), 3u);
    // One reference is to a Wheel and the other to a Cart, so the comparison first turns the Cart
    // into its Wheel part.
    EXPECT_EQ(yard.wheels[2].Get(), yard.towed.Get());
    EXPECT_EQ(yard.target, yard.Owner().Find("Shed"));
    // References also reach objects that are switched off and components that are disabled.
    EXPECT_FALSE(yard.target->Active());
    EXPECT_FALSE(yard.towed->Enabled());
    EXPECT_EQ(yard.towed->target, &yard.towed->Owner());
    EXPECT_EQ(yard.Owner().Find("Shed/Left")->GetComponent<Cart>()->target, &yard.towed->Owner());
}

TEST_F(Templates, ATemplateInsideAnother) {
    // A child may be just the name of a template, or an object with 'template' that alters its
    // copy: its own fields replace values, 'inside' reaches deeper objects by their path, and
    // 'children' adds new ones.
    Open({{"Wagon", R"({"Cart": {"speed": 2, "towed": "@Body/Seat"},
                       "children": [{"name": "Body", "children": [{"name": "Seat", "Cart": {}}]}]})"},
          {"Train", R"({"Cart": {"towed": "@Last", "target": "Wagon"}, "children": [
              "Wagon",
              {"template": "Wagon", "name": "Last", "position": [5, 0], "Cart": {"speed": 9},
               "inside": {"Body/Seat": {"Cart": {"speed": 4, "target": "@"}}},
               "children": [{"name": "Lamp"}]}]})"}});
    Cart& train = Make("Train");
    EXPECT_THAT(log, ElementsAre());
    auto& children = train.Owner().Children();
    ASSERT_EQ(children.size(), 2u);
    EXPECT_EQ(children[0]->GetComponent<Cart>()->speed, 2);
    // Replacing speed leaves the other fields of the Wagon as they were, so towed still leads to
    // the Seat, and to the one in this copy.
    EXPECT_EQ(train.towed->speed, 9);
    EXPECT_EQ(train.towed->towed->speed, 4);
    EXPECT_EQ(train.towed->towed->Owner().Parent()->Parent(), children[1]);
    // The '@' means the root of the view that contains the text, Train, although it is set on an
    // object deep inside a Wagon.
    EXPECT_EQ(train.towed->towed->target, &train.Owner());
    EXPECT_TRUE(children[1]->Find("Lamp"));

    // A field may also name a template, to be copied later.
    EXPECT_EQ(train.target, &Asset<Template>("Wagon")->Model());
    // Given a component, Clone returns the matching component of the copy.
    EXPECT_EQ(Clone(*train.target->GetComponent<Cart>(), &train.Owner()).speed, 2);
}

TEST_F(Templates, MistakesAreToldWithTheirPlace) {
    support::ExpectError("views/Bad.json");
    support::ExpectError("not valid JSON: expected '[', '{', or a literal");
    support::ExpectError("/object: the template 'Hen' is broken, or needs this one");
    Open({{"Bad", R"({"Cart": {"speeed": 5, "target": "@Nowhere", "speed": "fast"}, "Plane": {}, "colour": 1,
                      "children": [{"name": "A", "template": "Lost"}, {"name": "B", "Cart": {"towed": "@A"}}]})"},
          {"Broken", "{\n\"a\": }"},
          {"Hen", R"({"children": ["Egg"]})"},
          {"Egg", R"({"children": ["Hen"]})"}});
    // Each mistake costs one line and the rest of the view is still read. The numbers count lines
    // of the JSON text: the root starts on 1, and the children A and B stand on 2.
    Make("Bad");
    EXPECT_THAT(log, testing::UnorderedElementsAre(
                         "views/Bad.json:1: /: there is no component 'Plane'",
                         "views/Bad.json:1: /: an object has no 'colour'",
                         "views/Bad.json:2: /A: there is no template 'Lost'",
                         HasSubstr("views/Bad.json:1: /: Cart: (anonymous namespace)::Cart has no field 'speeed'"),
                         HasSubstr("views/Bad.json:1: /: Cart: target: there is nothing at '@Nowhere'"),
                         HasSubstr("views/Bad.json:1: /: Cart: speed: needs a whole number"),
                         HasSubstr("views/Bad.json:2: /B: Cart: towed: '@A' is no")));
    log.clear();
    // A view that cannot be parsed still gives an object with the name of the template.
    EXPECT_EQ(Asset<Template>("Broken")->Instantiate().Name(), "Broken");
    EXPECT_THAT(log, ElementsAre(HasSubstr("Broken.json:2")));
    log.clear();
    Asset<Template>("Hen")->Instantiate();
    EXPECT_THAT(log, ElementsAre(HasSubstr("'Hen' is broken, or needs this one")));
    // Opening again makes the circle be met afresh, this time through the 'needs' of the index.
    // Hen and Egg must not wait for each other forever, and the bounded loop turns such a hang
    // into a failed check.
    Assets::Open(folder);
    auto hen = Assets::Load<Template>("Hen");
    for (int i = 0; i < 1000 && !hen.IsDone(); i++) {
        scene.Step(0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(hen.Succeeded());
}

TEST_F(Templates, ARectangleFollowsItsParent) {
    auto& screen = SceneObject::Create("screen");
    // The screen is centred on the origin and reaches from -500 to 500 and from -1000 to 1000.
    screen.AddComponent<RectTransform>().SetSizeDelta({1000, 2000});
    Open({{"Panel", R"({"rect": {"anchors": "stretch", "inset": [10, 20, 30, 40]}, "children": [
               {"name": "Title", "rect": {"anchors": "wholeTop", "pivot": [0.5, 1], "size": [-100, 80]}}]})"}});
    auto& panel = *Asset<Template>("Panel")->Instantiate(&screen).Rect();
    auto& title = *panel.Owner().Find("Title")->Rect();
    // The inset runs left, bottom, right, top: 1000 - 10 - 30 = 960 and 2000 - 20 - 40 = 1940. The
    // corner lies at -500 + 10 and -1000 + 20.
    EXPECT_EQ(panel.Size(), Vec2(960, 1940));
    EXPECT_EQ(panel.WorldRect(), Rect(-490, -980, 960, 1940));
    // Along a stretched axis the size is added to the parent's: 960 - 100 = 860. The middle of the
    // panel is at -10, so the title starts at -10 - 430 = -440. Its pivot hangs it from the
    // panel's top at 960, which puts its lower edge at 880.
    EXPECT_EQ(title.WorldRect(), Rect(-440, 880, 860, 80));

    int resized = 0;
    title.Resized.Add([&] { resized++; });
    screen.Rect()->SetSizeDelta({1200, 2000});
    // The size is right before TellResized runs: 1200 - 40 - 100 = 1060. The listener hears of it
    // once, though both the panel and the title have changed.
    EXPECT_EQ(title.Size(), Vec2(1060, 80));
    RectTransform::TellResized();
    EXPECT_EQ(resized, 1);

    // Two ways to say where it is.
    title.Owner().SetLocalPosition(title.Owner().LocalPosition() + Vec3(5, -7));
    EXPECT_EQ(title.AnchoredPosition(), Vec2(5, -7));
    title.SetAnchoredPosition({0, 0});
    // The middle of the panel is still at -10, so the wider title starts at -10 - 530 = -540.
    EXPECT_EQ(title.WorldRect(), Rect(-540, 880, 1060, 80));
}

TEST_F(Templates, TheCheckFindsWhatOnlyATapOrADrawingWouldShow) {
    support::ExpectError("views/Menu.json");
    Open({{"Menu", R"({"name": 5, "figure": "large", "children": [
        {"name": "Good", "Button": {"onClick": [{"target": "@Bad", "method": "Button.Click", "argument": 2}]}},
        {"name": "Bad", "Button": {"onClick": [{"target": "@", "method": "Fly"}]},
         "Label": {"style": "fancy"}}]})"}});
    const auto check = ContentCheck::Run();
    // The list must match exactly, so this also shows that Good is accepted: its target has a
    // Button and the method exists.
    EXPECT_THAT(check.mistakes, ElementsAre("content/views/Menu.json:1: /: name: needs a text",
                                            HasSubstr("Menu.json:1: /: figure: needs an object"),
                                            "content/views/Menu.json:3: /Bad: nothing on 'Menu' has a method 'Fly'"));
    // An unknown text style counts as a placeholder and not as a mistake, and other placeholders
    // may stand beside it.
    EXPECT_THAT(check.placeholders, testing::Contains("text style fancy  (content/Menu.json:4)"));
}
