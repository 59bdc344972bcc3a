/*
 * Runs the content compiler on small folders written to disk and checks what comes out: the
 * mistakes, the number of changed files, the index in assets.json and the data files. ContentTest
 * owns the temporary folder and keeps the index of the last run without mistakes, so colours and
 * sizes are looked up in what the compiler really wrote. BundleTest compiles first and then opens
 * the engine on the same data, to follow assets through bundles, downloads and the freeing of
 * memory. The order matters there: the engine reads the index when it opens, and must be closed
 * before the folder goes.
 */
#include "base/Clock.h"
#include "base/File.h"
#include "base/Json.h"
#include "content/Compiler.h"
#include "content/Files.h"
#include "content/art/Texture.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Bitmap.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

constexpr uint32_t red = 0xff0000ff, green = 0xff00ff00;  // R is the lowest byte

std::string Square(int size, const std::string& colour, const std::string& more = "") {
    const std::string side = std::to_string(size);
    return "<svg xmlns='http://www.w3.org/2000/svg' width='" + side + "' height='" + side + "' " + more +
           ">\n<rect width='" + side + "' height='" + side + "' fill=\"" + colour + "\"/>\n</svg>";
}

// A small content folder, compiled into a data folder beside it.
class ContentTest : public testing::Test {
protected:
    // The palette is a content file like others, so it adds one to the number of changed files in
    // a first run.
    ContentTest() { Write("art/palette.json", R"({"leaf": "#00ff00", "berry": "#ff0000"})"); }
    ~ContentTest() override { std::filesystem::remove_all(_folder); }

    // Each a second after the one before, as people do it.
    void Write(const std::string& file, const std::string& text) {
        // The time is set by hand because a test rewrites a file within milliseconds, and both
        // versions could otherwise carry the same time.
        base::WriteFile(_folder / "content" / file, text);
        std::filesystem::last_write_time(_folder / "content" / file, _date += std::chrono::seconds(1));
    }
    void Remove(const std::string& file) { std::filesystem::remove(_folder / "content" / file); }

    content::Report Compile() {
        // The index is read again only after a run without mistakes. After a failed one it still
        // describes the last good data, which lets a test look up colours then.
        const content::Report report = content::Compile({_folder / "content", _folder / "data", _folder / "packages"});
        if (report.mistakes.empty()) index = base::ReadJson(_folder / "data/assets.json");
        return report;
    }
    // Without the folder's own path, which is another one each time.
    std::vector<std::string> Mistakes() {
        // Only the first occurrence of the folder is cut, with the slash after it:
        // "<folder>/content/views/x.json:3" becomes "content/views/x.json:3". A mistake that names
        // no path stays as it is.
        std::vector<std::string> mistakes = Compile().mistakes;
        for (std::string& mistake : mistakes) {
            const size_t at = mistake.find(_folder.string());
            if (at != mistake.npos) mistake.erase(at, _folder.string().size() + 1);
        }
        return mistakes;
    }
    bool HasData(const std::string& file) const { return std::filesystem::exists(_folder / "data" / file); }

    // Of the cut picture, which lies on its page from (0, 0) on; what is around it can be asked for too.
    uint32_t ColourOf(const std::string& sprite, int x, int y) const {
        // The way goes from the sprite to its page and from the page to its texture file. x and y
        // are added to the corner of the rect, so with a corner at (5, 9) the call for (-1, 0)
        // reads column 4 of row 9, outside the picture. Nothing checks the range.
        const auto& entry = index["sprite"][sprite];
        const auto& page = index["page"][entry["page"].get<std::string>()];
        const auto pixels = content::ReadTexture(content::ReadFile(_folder / "data" / page["file"].get<std::string>()));
        return pixels.Row(entry["rect"][1].get<int>() + y)[entry["rect"][0].get<int>() + x];
    }

    // The process id keeps test programs that run side by side apart. Tests within one process
    // share the path, so the destructor has to empty it for the next one.
    const std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("content_test." + std::to_string(getpid()));
    // Starts an hour back, so that the steps of one second stay in the past; it would take 3600
    // writes to catch up with the clock.
    std::filesystem::file_time_type _date = std::filesystem::file_time_type::clock::now() - std::chrono::hours(1);
    base::Json index;
};

}  // namespace

TEST_F(ContentTest, DrawsPicturesOnPagesInTheColoursOfThePalette) {
    Write("art/ui/full.svg", Square(40, "@leaf", R"(data-pivot="0.5 0")"));
    Write("art/ui/slice.svg", Square(30, "@berry", R"(data-border="5 6 7 8")"));
    // The view box starts at (100, 50) and the rectangle at (110, 70), which is (10, 20) inside
    // the picture. With the one empty pixel the cut starts at (9, 19) and is 1 + 10 + 1 = 12 wide.
    Write("art/ui/small.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="100 50 60 60">
        <rect x="110" y="70" width="10" height="10" fill="#f00"/></svg>)");
    Write("art/ui/wide.svg", Square(1100, "@leaf"));
    Write("art/sharp/dot.svg", Square(10, "@berry"));
    Write("art/sharp/atlas.json", R"({"scale": 2})");
    ASSERT_THAT(Compile().mistakes, IsEmpty());

    const auto& sprites = index["sprite"];
    EXPECT_EQ(sprites["full"]["pivot"], base::Json({0.5, 0}));
    EXPECT_EQ(sprites["slice"]["border"], base::Json({5, 6, 7, 8}));
    EXPECT_EQ(sprites["slice"]["size"], base::Json({30, 30}));
    // One empty pixel stays around what is cut.
    EXPECT_EQ(sprites["small"]["trim"], base::Json({9, 19}));
    EXPECT_EQ(sprites["small"]["place"], base::Json({100, 50}));
    EXPECT_EQ(sprites["small"]["rect"][2], 12);
    // Sizes count pixels of the page: 10 units at the scale 2 of its atlas.json are 20.
    EXPECT_EQ(sprites["dot"]["size"], base::Json({20, 20}));
    EXPECT_EQ(index["page"]["sharp-0"]["scale"], 2);
    EXPECT_EQ(sprites["full"]["page"], "ui-0");
    EXPECT_EQ(sprites["wide"]["page"], "wide") << "a large picture has its own page";

    // The picture covers 0 to 39, so -1 and 40 lie outside it, and the last case is even past the
    // corner at (40, 40). They are green as well because the colour of the edge goes on around the
    // picture.
    for (const int at : {-1, 0, 39, 40}) EXPECT_EQ(ColourOf("full", at, at == 40 ? 40 : 20), green) << at;
    EXPECT_EQ(ColourOf("slice", 15, 15), red);
    // Column 0 is the empty pixel around the cut, column 1 the first one of the rectangle.
    EXPECT_EQ(ColourOf("small", 0, 5), 0u);
    EXPECT_EQ(ColourOf("small", 1, 5), red);
}

TEST_F(ContentTest, ASoftPictureKeepsItsSizeWithFewerPixels) {
    Write("art/ui/glow.svg", Square(100, "@leaf", "data-detail=\"0.5\""));
    Compile();
    // Half the detail makes 50 pixels of 100 units, and the page tells the scale 0.5, so that 50 /
    // 0.5 gives the 100 back. The page also bears the name of the picture, not that of its folder.
    EXPECT_EQ(index["sprite"]["glow"]["size"], base::Json({50, 50}));
    EXPECT_EQ(index["page"]["glow"]["scale"], 0.5);
}

TEST_F(ContentTest, MakesAgainOnlyWhatChanged) {
    Write("art/ui/a.svg", Square(10, "@leaf"));
    Write("art/ui/b.svg", Square(10, "@leaf"));
    Write("art/board/c.svg", Square(10, "@leaf"));
    Write("views/hud/Play.json", R"({"sprite": "a"})");
    // Three pictures, the atlases of ui and board, the view and the palette make 7.
    EXPECT_EQ(Compile().changed, 7u) << "the palette is data as well";
    EXPECT_EQ(Compile().changed, 0u);

    Write("art/ui/a.svg", Square(10, "@berry"));
    EXPECT_EQ(Compile().changed, 2u) << "the picture and its atlas";
    EXPECT_EQ(ColourOf("a", 5, 5), red);

    // Now leaf is red too, so c changes its colour although nobody touched its file. The view is
    // the one thing of the 7 that does not depend on the palette, which leaves 6.
    Write("art/palette.json", R"({"leaf": "#f00", "berry": "#f00"})");
    EXPECT_EQ(Compile().changed, 6u) << "all art and the palette";
    EXPECT_EQ(ColourOf("c", 5, 5), red);

    Remove("art/board/c.svg");
    Remove("views/hud/Play.json");
    // What is taken away is not counted as changed, but its data and its entry in the index must
    // go. The board atlas goes with its only picture.
    EXPECT_EQ(Compile().changed, 0u);
    EXPECT_FALSE(index["sprite"].contains("c"));
    EXPECT_FALSE(HasData("art/board-0.tex"));
    EXPECT_FALSE(HasData("views/hud/Play.json"));

    // The sources are the same as in the last run here, so comparing them alone would not be
    // enough: the compiler has to notice that its results are gone.
    std::filesystem::remove_all(_folder / "data");
    Compile();
    EXPECT_TRUE(HasData("art/ui-0.tex")) << "deleted data come back";
}

TEST_F(ContentTest, TellsAllMistakesWithFileAndLine) {
    // Seven files are wrong in different ways, and one run has to tell them all instead of
    // stopping at the first.
    Write("art/ui/colour.svg", Square(10, "@leef") + "\n");
    Write("art/ui/cut.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'>\n<g>\n</svg>");
    Write("art/ui/empty.svg", "");
    Write("art/ui/link.svg",
          "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'>\n\n<use href=\"#nix\"/></svg>");
    Write("art/ui/border.svg", Square(10, "@leaf", R"(data-border="1 2 3")"));
    // One pixel more than the largest size that is allowed.
    Write("art/ui/huge.svg", Square(4097, "@leaf"));
    Write("views/x.json", "{\n\"a\": 1,\n]");
    // The order of the mistakes is left open. Where only the start is compared, the rest of the
    // wording is not part of the test.
    EXPECT_THAT(Mistakes(),
                UnorderedElementsAre("content/art/ui/border.svg:1: data-border needs 4 numbers",
                                     "content/art/ui/colour.svg:2: unknown colour '@leef'",
                                     testing::StartsWith("content/art/ui/cut.svg:3: Premature end of data"),
                                     testing::StartsWith("content/art/ui/empty.svg"),
                                     "content/art/ui/huge.svg:1: is 4097 × 4097 pixels; 4096 × 4096 is the most",
                                     "content/art/ui/link.svg:3: nothing here has the id 'nix'",
                                     testing::StartsWith("content/views/x.json:3: not valid JSON")));
    // There has been no good run before, so no index may exist at all.
    EXPECT_FALSE(HasData("assets.json"));
}

TEST_F(ContentTest, AMistakeLeavesTheLastGoodData) {
    Write("art/ui/a.svg", Square(10, "@leaf"));
    Write("art/ui/b.svg", Square(10, "@leaf"));
    ASSERT_THAT(Compile().mistakes, IsEmpty());

    Write("art/ui/a.svg", Square(10, "@berry"));
    Write("views/a.json", "{");
    // The one mistake is in the view; the picture is right and red by now. Still the old green one
    // must remain, as a run counts as a whole or not at all.
    EXPECT_EQ(Compile().mistakes.size(), 1u);
    EXPECT_EQ(ColourOf("a", 5, 5), green);

    // What the failed run made must not be taken for what was there before it.
    Write("art/ui/a.svg", Square(10, "@leaf"));
    Remove("views/a.json");
    EXPECT_THAT(Compile().mistakes, IsEmpty());
    EXPECT_EQ(ColourOf("a", 5, 5), green);

    // Sprites are looked up by name without their folder, so the same file name in ui and board is
    // a clash.
    Write("art/board/a.svg", Square(10, "@leaf"));
    EXPECT_THAT(Mistakes(), ElementsAre(testing::HasSubstr("the sprite 'a' is also in")));
}

TEST_F(ContentTest, WhatIsMissingGetsAPlaceholder) {
    Write("views/shop/Offer.json", "{\"Image\": {\n\"Sprite\": \"chest\"}, \"sound\": [\"tap\"], \"other\": \"tap\"}");
    EXPECT_THAT(Compile().placeholders, ElementsAre(EndsWith("Offer.json:2)"), EndsWith("Offer.json:2)")));
    EXPECT_EQ(index["placeholders"], base::Json({"sound/tap", "sprite/chest"}));
    EXPECT_EQ(index["view"]["shop/Offer"]["needs"], base::Json({"sound/tap", "sprite/chest"}));
    EXPECT_EQ(index["sprite"]["chest"]["page"], "placeholders-0");

    Write("art/shop/chest.svg", Square(10, "@leaf"));
    // The drawn chest takes the place of its placeholder, and only the sound is still missing.
    EXPECT_EQ(Compile().placeholders.size(), 1u);
    EXPECT_EQ(index["sprite"]["chest"]["page"], "shop-0");
}

TEST_F(ContentTest, TakesIconsFromInstalledSets) {
    base::WriteFile(_folder / "packages/@iconify-json/things/icons.json",
                    R"({"prefix": "things", "width": 32, "height": 32,
        "icons": {"cup": {"body": "<rect width='32' height='32' fill='red'/>"}, "hat": {"body": "<g/>"}}})");
    // The key becomes the name of the sprite; the value is the set and the icon in it, with a
    // colon between them.
    Write("art/items/icons.json", R"({"trophy": "things:cup"})");
    ASSERT_THAT(Compile().mistakes, IsEmpty());
    // An icon is drawn at 128 pixels here, whatever its set says, which is 32.
    EXPECT_EQ(index["sprite"]["trophy"]["size"], base::Json({128, 128}));
    EXPECT_EQ(ColourOf("trophy", 64, 64), red);

    Write("art/items/icons.json", "{\n\"trophy\": \"things:cap\"}");
    EXPECT_THAT(Mistakes(), ElementsAre("content/art/items/icons.json:2: there is no 'cap' in things"));
    Write("art/items/icons.json", "{\n\n\"trophy\": \"toys:cup\"}");
    EXPECT_THAT(Mistakes(), ElementsAre(testing::HasSubstr("icons.json:3: the icon set 'toys' is not installed")));
}

TEST_F(ContentTest, GathersTheLicencesOfAllPackages) {
    const auto package = _folder / "packages";
    const auto writeIcons = [&](const std::string& licence) {
        base::WriteFile(package / "@icons/things/info.json",
                        R"({"author": {"name": "Ada"}, "license": {"spdx": ")" + licence + "\"}}");
    };
    base::WriteFile(package / "letters/package.json", R"({"name": "letters", "license": "MIT"})");
    base::WriteFile(package / "letters/LICENSE", "MIT\n\nCopyright (c) Bert\n\nDo as you like.");
    base::WriteFile(package / "@icons/things/package.json", R"({"name": "@icons/things"})");
    writeIcons("MIT");
    ASSERT_THAT(Compile().mistakes, IsEmpty());
    const std::string licences = content::ReadFile(_folder / "data/licences.txt");
    EXPECT_THAT(licences, testing::HasSubstr("Copyright (c) Bert\n\nDo as you like."));
    EXPECT_THAT(licences, testing::HasSubstr("=== @icons/things\n\nCopyright (c) Ada\n\nDo as you like."));

    writeIcons("OFL");
    // The line before changes only the packages, so this gives the run a changed content file too.
    Write("settings/touched.json", "{}");
    EXPECT_THAT(Mistakes(), ElementsAre(testing::HasSubstr("info.json: no package has the text of the licence OFL")));
}

TEST(Texture, RefusesWhatIsCutOrDamaged) {
    content::Pixels pixels(30, 20);
    // The cast keeps the low 32 bits. As the factor is odd, no two of the 600 pixels get the same
    // colour, and a pixel in the wrong place would show.
    for (size_t i = 0; i < pixels.colours.size(); ++i) pixels.colours[i] = static_cast<uint32_t>(i * 2654435761u);
    const std::string bytes = content::WriteTexture(pixels, true);
    EXPECT_EQ(content::ReadTexture(bytes).colours, pixels.colours);
    // Starts with no bytes at all and goes on in steps of 7 through the whole length.
    for (size_t size = 0; size < bytes.size(); size += 7) {
        EXPECT_THROW(content::ReadTexture(bytes.substr(0, size)), base::BadData) << size;
    }
    std::string larger = bytes;
    // Nothing is cut off this time. The length is the same and one byte differs, so the refusal
    // has to come from what the bytes say.
    larger[8] = 31;
    EXPECT_THROW(content::ReadTexture(larger), base::BadData);
}

// From the content folder to the running game.
class BundleTest : public ContentTest {
protected:
    BundleTest() {
        Write("art/ui/coin.svg", Square(10, "@leaf"));
        Write("art/paris/tower.svg", Square(1100, "@leaf"));
        Write("views/Row.json", R"({"Image": {"sprite": "coin"}})");
        // Map lies in the remote bundle and names Row, which lies in views, and Row names the coin
        // in art/ui. The tests of dependencies follow this chain.
        Write("views/paris/Map.json", R"({"Image": {"sprite": "tower"}, "children": ["Row"]})");
        Write("bundles/paris.json",
              R"({"downloadable/paris": {"holds": ["art/paris", "views/paris"], "remote": true}})");
        // This is also the run that makes the data, so it must come before the engine opens them.
        // A constructor cannot use the ASSERT macros.
        EXPECT_THAT(Mistakes(), IsEmpty());
        base::Clock::Simulate({});  // frames wait for the workers
        engine::Folders::SetWritable(_folder / "saved");
        engine::Assets::Open(_folder / "data");
    }
    ~BundleTest() override {
        // Runs before the destructor of ContentTest deletes the folder, so the engine has let go
        // of the data by then.
        engine::Assets::Close();
        base::Clock::Reset();
    }
    template <class T>
    static base::Async<T> Finished(base::Async<T> async) {
        while (!async.IsDone()) base::Frame::Step(0.01);
        return async;
    }
    const std::string paris = "downloadable/paris";
};

TEST_F(BundleTest, EveryAssetIsInOneThatKnowsItsHashAndWhatItNeeds) {
    using engine::Bundles;
    // There is no art/paris, because the bundle that holds this folder takes its place.
    EXPECT_THAT(Bundles::Names(), ElementsAre("art/ui", paris, "settings", "views"));
    EXPECT_EQ(Bundles::Of("sprite", "coin"), "art/ui");
    EXPECT_EQ(Bundles::Of("view", "paris/Map"), paris);
    EXPECT_EQ(Bundles::AtlasOf("tower"), "paris") << "though it has a page of its own";
    // Only what a bundle names itself is listed: art/ui, which views needs, is missing here.
    EXPECT_THAT(Bundles::Find(paris)->dependencies, ElementsAre("views"));
    EXPECT_THAT(Bundles::Find("views")->dependencies, ElementsAre("art/ui"));

    // Has to be a copy, since the next run replaces the index.
    const base::Json before = index["bundle"];
    Write("art/ui/coin.svg", Square(10, "@berry"));
    Compile();
    EXPECT_NE(index["bundle"]["art/ui"]["hash"], before["art/ui"]["hash"]);
    // Map shows the coin by way of Row, yet the hash covers only a bundle's own content, so
    // players need not load paris again.
    EXPECT_EQ(index["bundle"][paris], before[paris]);

    Write("bundles/paris.json", "{\"a\": {\n\"holds\": 1}}");
    EXPECT_THAT(Mistakes(), ElementsAre(testing::StartsWith("content/bundles/paris.json:2: a.holds")));
}

TEST_F(BundleTest, WhatComesWithTheGameCannotNeedWhatIsRemote) {
    // Home lies outside views/paris and so belongs to the bundle views, which is not remote, while
    // its sprite tower is.
    Write("views/Home.json", R"({"Image": {"sprite": "tower"}})");
    EXPECT_THAT(Mistakes(), ElementsAre(testing::HasSubstr("view/Home comes with the game")));
}

TEST_F(BundleTest, ANewerOneBringsAssetsThatTheOpenIndexHasNeverHeardOf) {
    using namespace engine;
    Write("art/paris/bridge.svg", Square(20, "@leaf"));
    Write("views/paris/River.json", R"({"Image": {"sprite": "bridge"}})");
    // Renews the data and the index of the test, but the engine has been open since the
    // constructor and does not know River.
    Compile();
    const BundleInfo newer{.name = paris, .hash = index["bundle"][paris]["hash"]};
    const std::string bytes = content::ReadFile(_folder / "data/remote" / newer.FileName());
    Bundles::Deliver({newer}, {{"view", "paris/River", paris}});
    // Stands in for the download. The function outlives this test and refers to its local bytes,
    // so it has to be reset below.
    Bundles::Fetch = [&](const std::string& name) { return Bundles::Install(name, bytes); };
    const auto river = Finished(Assets::Load<Template>("paris/River"));
    Bundles::Fetch = nullptr;
    EXPECT_EQ(river.Get()->Model().GetComponent<Image>()->sprite->size, Vec2(20, 20));

    const auto installed = Bundles::FolderOf(paris);
    // The delivered list still names this version, so it must survive. After the empty delivery
    // nobody wants it, and the same call removes it.
    Finished(Bundles::RemoveInstalled(false));
    EXPECT_TRUE(Bundles::IsPresent(paris));
    Bundles::Deliver({}, {});
    Finished(Bundles::RemoveInstalled(false));
    EXPECT_FALSE(Assets::Has<Template>("paris/River"));
    EXPECT_FALSE(std::filesystem::exists(installed));
}

TEST_F(BundleTest, ARemoteOneIsAnErrorUntilItIsInstalledWhole) {
    using namespace engine;
    EXPECT_FALSE(HasData("views/paris/Map.json"));
    EXPECT_THROW(Finished(Assets::Load<Template>("paris/Map")).Get(), base::Unavailable);
    ASSERT_EQ(Bundles::Lacking(paris).size(), 1u);

    const std::string bytes = content::ReadFile(_folder / "data/remote" / Bundles::Find(paris)->FileName());
    std::string damaged = bytes;
    // Turns one bit and keeps the length. The other two bad ones lack their first byte or have one
    // too many.
    damaged[100] ^= 1;
    for (const std::string& bad : {damaged, bytes.substr(1), bytes + "x"}) {
        EXPECT_THROW(Finished(Bundles::Install(paris, bad)).Get(), base::BadData);
    }
    EXPECT_FALSE(Bundles::IsPresent(paris));

    Finished(Bundles::Install(paris, bytes)).Get();
    EXPECT_THAT(Bundles::Lacking(paris), IsEmpty());
    const base::Ref<SceneObject> row = Finished(Assets::Load<Template>("paris/Map")).Get()->Model().Find("Row");
    EXPECT_TRUE(row);
    Bundles::Unload(paris);
    EXPECT_FALSE(row);
}

TEST_F(BundleTest, LowMemoryKeepsTemplatesAndFreesTheSpritesThatOnlyTheyName) {
    using namespace engine;
    Scene scene;
    const base::Ref<SceneObject> model = &Asset<Template>("Row")->Model();
    SceneObject& shown = model->Clone();
    // A weak pointer, as the test would otherwise keep the sprite alive itself.
    const std::weak_ptr<Sprite> coin = Asset<Sprite>("coin").Share();
    Assets::FreeUnused();
    EXPECT_FALSE(coin.expired());

    shown.Destroy();
    scene.Step(0.01);
    Assets::FreeUnused();
    EXPECT_TRUE(coin.expired());
    ASSERT_TRUE(model) << "a pool may refer to it";
    // The sprite was freed above, so the clone can have its size only if it was loaded again.
    EXPECT_EQ(model->Clone().GetComponent<Image>()->sprite->size, Vec2(10, 10));
}

TEST_F(ContentTest, ViewsKeepTheirLinesAndTellTheTextsThatTheyLack) {
    Write("views/A.json",
          "// a view\n{ \"name\": \"a // \\\" b\", /* two\nlines */\n \"LocalizedText\": {\"id\": \"HELLO\"}}");
    EXPECT_THAT(Compile().placeholders,
                ElementsAre(testing::AllOf(testing::StartsWith("text id HELLO"), EndsWith("A.json:4)"))));
    EXPECT_EQ(content::ReadFile(_folder / "data/views/A.json"),
              "\n{\"name\":\"a // \\\" b\",\n\n\"LocalizedText\":{\"id\":\"HELLO\"}}");
    Write("views/A.json", "{\"Image\": {},\n\"Image\": {}}");
    EXPECT_THAT(Mistakes(), ElementsAre(testing::StartsWith("content/views/A.json:2: 'Image' stands there twice")));
}

TEST_F(ContentTest, APictureOfTheServerKeepsItsEmptyMargin) {
    Write("pictures/trivia/dot.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='20' height='10'>"
                                     "<rect x='12' y='6' width='2' height='2' fill=\"@berry\"/></svg>");
    ASSERT_THAT(Mistakes(), IsEmpty());
    const std::string png = content::ReadFile(_folder / "data/pictures/trivia/dot.png");
    const auto picture = engine::Bitmap::Decode(std::as_bytes(std::span(png)));
    ASSERT_EQ(picture.pixels.size(), 20u * 10 * 4);
    // The dot covers rows 6 and 7 from the top. Of 10 rows counted from below, row 6 is 9 - 6 = 3.
    const uint8_t* dot = &picture.pixels[(3 * 20 + 12) * 4];  // the lowest row comes first
    EXPECT_THAT(std::vector(dot, dot + 4), ElementsAre(255, 0, 0, 255));
    // The fourth byte of the first pixel is its alpha: the corner is there, but transparent.
    EXPECT_EQ(picture.pixels[3], 0);
}
