/*
 * Tests how assets are found, loaded, shared and freed, against a small data folder written afresh
 * for each test. The fixture writes picture pages, views, settings and an index that ties them
 * together, opens the folder and collects log lines, so that a test can count the complaints.
 * Loads made ahead finish while frames are stepped, so tests drive them with WaitUntil. Using an
 * Asset directly gives a value at once, except that LatePictures may let the texture of a sprite
 * come later. Several tests watch a page through a weak pointer, which does not keep it alive.
 */
#include "draw_fixture.h"
#include "engine/assets/Backdrops.h"
#include "engine/assets/LatePictures.h"
#include "engine/assets/ReadView.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"

#include "base/File.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Prices {
    DESCRIBED;
    // Seen when the settings are missing; prices.json says 25, so the two cases can be told apart.
    int coins = 10;
    // The JSON gives only the name of the sprite.
    Asset<Sprite> icon;
};
DESCRIBE(Prices, FIELD(coins), FIELD(icon));

class AssetTest : public testing::Test {
protected:
    void SetUp() override {
        TestWindow();
        // The process id keeps test processes that run at the same time out of each other's
        // folder.
        folder = std::filesystem::path(testing::TempDir()) / ("assets-" + std::to_string(getpid()));
        auto page = Bitmap(64, 32, White).Compile();
        std::string_view bytes(reinterpret_cast<const char*>(page.data()), page.size());
        base::WriteFile(folder / "ui.tex", bytes);
        // Half of the bytes make a file that exists but cannot be decoded.
        base::WriteFile(folder / "cut.tex", bytes.substr(0, bytes.size() / 2));
        base::WriteFile(folder / "half.json", R"({"Image": {"sprite": "half"}})");
        base::WriteFile(folder / "coin.json", R"({"Image": {"sprite": "coin"}})");
        base::WriteFile(folder / "prices.json", R"({"coins": 25, "icon": "coin"})");
        base::WriteFile(folder / "materials.json",
                        R"({"hot": {"look": "Glow", "_Glow": 0.5, "_GlowColor": "#ff0000"}})");
        // The part of a page's name before the dash is its atlas: ui-0 belongs to 'ui' and cut-0
        // to 'cut'. The page 'land' shares ui.tex, but is declared as 1000 by 1000.
        base::WriteFile(folder / "assets.json", R"({"version": 1,
            "page": {"land": {"file": "ui.tex", "size": [1000, 1000]},
                     "ui-0": {"file": "ui.tex", "size": [64, 32], "scale": 2},
                     "cut-0": {"file": "cut.tex", "size": [64, 32], "scale": 2}},
            "sprite": {"coin": {"page": "ui-0", "rect": [4, 2, 20, 10], "size": [24, 16], "trim": [1, 2]},
                       "land": {"page": "land", "rect": [0, 0, 1000, 1000], "size": [1000, 1000]},
                       "half": {"page": "cut-0", "rect": [0, 0, 8, 8], "size": [8, 8]}},
            "view": {"Half": {"file": "half.json", "needs": ["sprite/half"]},
                     "Coin": {"file": "coin.json", "needs": ["sprite/coin"]}},
            "settings": {"prices": {"file": "prices.json"}, "materials": {"file": "materials.json"}}})");
        Assets::Open(folder);
        // Listening starts after the opening, so the log holds only what comes later.
        listener = base::ListenToLog([this](const base::LogLine& line) { log.emplace_back(line.text); });
        base::SetLogToConsole(false);
    }
    void TearDown() override {
        // The flag belongs to the whole program and would otherwise carry over into the next test.
        LatePictures::AreAllowed = false;
        base::SetLogToConsole(true);
        // The listener writes into this fixture, so it has to go before the fixture does.
        base::StopListening(listener);
        Assets::Close();
        std::filesystem::remove_all(folder);
    }
    // Steps frames until the test holds, for at most 1000 rounds with a pause of a millisecond in
    // each. It gives up silently, so the caller has to check the outcome.
    void WaitUntil(const std::function<bool()>& test) {
        for (int i = 0; i < 1000 && !test(); i++) {
            base::Frame::Step(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    template <class T>
    void Wait(const base::Async<T>& async) {
        WaitUntil([&] { return async.IsDone(); });
    }

    std::filesystem::path folder;
    std::vector<std::string> log;
    int listener = 0;
};

}  // namespace

TEST_F(AssetTest, SpritesComeWithTheirPageInPoints) {
    Asset<Sprite> coin("coin");
    // The page has scale 2, so 24 by 16 pixels become 12 by 8 points.
    EXPECT_EQ(coin->size, Vec2(12, 8));
    // The rect stays in pixels, but its y is counted from the other edge of the page: 32 - 2 - 10
    // = 20.
    EXPECT_EQ(coin->rect, Rect(4, 20, 20, 10));
    // The trim is in points and its y is turned round within the sprite: (16 - 2 - 10) / 2 = 2.
    // Its size is the rect's 20 by 10, halved.
    EXPECT_EQ(coin->trim, Rect(0.5f, 2, 10, 5));
    EXPECT_EQ(coin->texture, Asset<Texture>("ui-0").Share());
    EXPECT_EQ(Asset<Sprite>("coin"), coin);
    EXPECT_THAT(Asset<Atlas>("ui")->sprites, ElementsAre("coin"));
    EXPECT_EQ(Asset<Material>("hot")->GetFloat("_Glow"), 0.5f);
    Asset<Prices> prices("prices");
    EXPECT_EQ(prices->coins, 25);
    EXPECT_EQ(prices->icon, coin);
    EXPECT_THAT(log, ElementsAre());
}

TEST_F(AssetTest, WhatIsMissingOrBrokenIsAPlaceholderAndOneLine) {
    support::ExpectError("there is no sprite 'nothing'");
    support::ExpectError("a compiled picture is cut off");
    support::ExpectError("there is no settings 'lost'");
    for (const char* name : {"nothing", "half"}) {
        // Cleared for each name, so the count below belongs to one sprite, however often it is
        // used.
        log.clear();
        Asset<Sprite> sprite(name);
        for (int i = 0; i < 3; i++) EXPECT_GT(sprite->size.x, 0);
        // A sprite with a broken page still counts as found, because the index knows it.
        EXPECT_EQ(sprite.IsFound(), name == std::string("half"));
        EXPECT_EQ(log.size(), 1u) << name;
    }
    EXPECT_EQ(Asset<Prices>("lost")->coins, 10);
    // A failed opening leaves the current folder in use, as the check for the coin shows.
    EXPECT_THROW(Assets::Open(folder / "nowhere"), base::NotFound);
    EXPECT_TRUE(Assets::Has<Sprite>("coin"));
}

TEST_F(AssetTest, LoadingAheadIsShared) {
    auto first = Assets::Load<Sprite>("coin"), second = Assets::Load<Sprite>("coin");
    EXPECT_FALSE(first.IsDone());
    Wait(first);
    Wait(second);
    ASSERT_TRUE(first.Succeeded());
    EXPECT_EQ(first.Get(), second.Get());
    // What is already loaded comes back finished, with no frame in between.
    EXPECT_TRUE(Assets::Load<Sprite>("coin").IsDone());
    // A name that the index lacks ends at once with an empty value, while a page that cannot be
    // decoded ends with an error.
    auto unknown = Assets::Load<Sprite>("nothing");
    EXPECT_TRUE(unknown.IsDone());
    EXPECT_FALSE(unknown.Get());
    auto broken = Assets::Load<Texture>("cut-0");
    Wait(broken);
    EXPECT_TRUE(broken.Error());
    // Somebody who cannot wait gets it at once, and nothing is loaded twice.
    auto late = Assets::Load<Texture>("ui-0");
    EXPECT_EQ(Asset<Texture>("ui-0")->Width(), 64);
    Wait(late);
    EXPECT_TRUE(late.Succeeded());
}

TEST_F(AssetTest, AnAtlasComesWithItsPagesOrNotAtAll) {
    auto atlas = Assets::Load<Atlas>("ui"), broken = Assets::Load<Atlas>("cut");
    Wait(atlas);
    Wait(broken);
    EXPECT_TRUE(atlas.Get()->Find("coin"));
    // The page came along with the atlas, so there is nothing left to wait for.
    EXPECT_TRUE(Assets::Load<Texture>("ui-0").IsDone());
    EXPECT_THROW(broken.Get(), base::BadData);
}

TEST_F(AssetTest, AViewComesThoughItsPictureIsCutOff) {
    support::ExpectError("a compiled picture is cut off");
    auto view = Assets::Load<Template>("Half");
    Wait(view);
    // The broken page costs one log line but does not fail the view, and its sprite still has a
    // texture.
    EXPECT_TRUE(view.Succeeded());
    EXPECT_TRUE(Asset<Sprite>("half")->texture);
    EXPECT_THAT(log, ElementsAre(HasSubstr("cut.tex: a compiled picture is cut off")));
}

TEST_F(AssetTest, ClosingEndsTheViewsThatStillLoad) {
    auto first = Assets::Load<Template>("Half"), second = Assets::Load<Template>("Half");
    // Both loads must be finished when Close returns, as no frame is stepped before the check.
    // TearDown closes once more, so closing twice has to work.
    Assets::Close();
    EXPECT_TRUE(first.IsDone() && second.IsDone()) << "no frame may follow, and what still waits then is lost memory";
    base::Frame::Reset();
}

TEST_F(AssetTest, ARestartInTheMiddleOfLoadingIsHarmless) {
    auto loading = Assets::Load<Sprite>("coin");  // which waits for its page
    Assets::Close();
    // The load must end although its folder was closed under it; whether it succeeded is left
    // open.
    Wait(loading);
    EXPECT_TRUE(loading.IsDone());
    Assets::Open(folder);
    EXPECT_EQ(Asset<Texture>("ui-0")->Width(), 64);
}

TEST_F(AssetTest, OnlyWhatNobodyHoldsIsGivenBack) {
    std::weak_ptr<Texture> page;
    {
        Asset<Sprite> coin("coin");
        page = coin->texture;
        Assets::FreeUnused();
        EXPECT_FALSE(page.expired());
    }
    // Dropping the last handle frees nothing by itself; the page stays until the next FreeUnused.
    EXPECT_FALSE(page.expired());
    Assets::FreeUnused();
    EXPECT_TRUE(page.expired());
}

TEST_F(AssetTest, InTheRunningGameAPictureComesLateAndHoldsUpNoFrame) {
    support::ExpectError("a compiled picture is cut off");
    LatePictures::AreAllowed = true;
    const Asset<Sprite> coin("coin"), half("half");
    EXPECT_EQ(coin->size, Vec2(12, 8));
    EXPECT_GT(half->size.x, 0);
    // The sizes are known at once, and only the textures are late.
    EXPECT_FALSE(coin->texture || half->texture);
    EXPECT_TRUE(LatePictures::AreUnderWay());
    WaitUntil([] { return !LatePictures::AreUnderWay(); });
    EXPECT_EQ(coin->texture, Asset<Texture>("ui-0").Share());
    EXPECT_TRUE(half->texture) << "loud enough to be seen";
    EXPECT_EQ(log.size(), 1u);

    // Whoever takes the texture away cannot wait.
    EXPECT_TRUE(LatePictures::TextureOf(Asset<Sprite>("land")));
    // Its pages go once nobody draws them any more, although this test still names them.
    const std::weak_ptr<Texture> page = coin->texture;
    // The first call spares pages that have just arrived and the second takes them. The sprite
    // itself stays, held by coin, and keeps its size.
    Assets::FreeUnused();
    EXPECT_FALSE(page.expired()) << "they have only just come";
    Assets::FreeUnused();
    EXPECT_TRUE(page.expired());
    EXPECT_EQ(coin->size, Vec2(12, 8));
}

// Either would otherwise be decoded in the very frame that draws it.
TEST_F(AssetTest, AViewHasItsPicturesBeforeItIsDrawn) {
    // Asks the slot directly, because going through Asset<Texture> would load the page and so
    // change the answer.
    const auto isPageThere = [] {
        return FindAsset(AssetKindOf<Texture>(), "ui-0")->state == AssetSlot::State::Loaded;
    };
    Scene scene;
    // ReadView brings the view alone, while loading it as a Template also brings the pictures it
    // needs.
    auto reading = ReadView("Coin");
    Wait(reading);
    EXPECT_TRUE(reading.Get().IsFound());
    EXPECT_FALSE(isPageThere());
    Wait(Assets::Load<Template>("Coin"));
    EXPECT_TRUE(isPageThere());
    SceneObject& made = Asset<Template>("Coin")->Instantiate();
    Assets::FreeUnused();
    EXPECT_TRUE(isPageThere()) << "it is about to be drawn";

    made.Destroy();
    // Destroy takes effect in a frame step; until then the object still holds its picture.
    base::Frame::Step(0.01);
    Assets::FreeUnused();
    EXPECT_FALSE(isPageThere());
    // The template is still loaded but its page is not, so this load has to fetch the page again.
    Wait(Assets::Load<Template>("Coin"));
    EXPECT_TRUE(isPageThere()) << "the view was there already";
}

TEST_F(AssetTest, AHiddenWindowLosesItsPicturesUntilItIsShownAgain) {
    Scene scene;
    auto& window = SceneObject::Create("Window");
    auto& image = SceneObject::Create("Coin", &window).AddComponent<Image>();
    image.sprite = Asset<Sprite>("coin");
    const std::weak_ptr<Texture> page = image.sprite->texture;
    window.SetActive(false);
    // Being hidden is not enough to lose the page, as the image still holds its sprite and the
    // window has not been given to FreeWhileHidden.
    Assets::FreeUnused();
    EXPECT_FALSE(page.expired()) << "nobody promised to restore it";

    Backdrops::FreeWhileHidden(window);
    window.SetActive(true);
    Assets::FreeUnused();
    EXPECT_FALSE(page.expired()) << "it is shown";
    window.SetActive(false);
    // With 1 this single hidden window keeps its pictures; with 0 it has to give them up.
    Backdrops::FreeWindows(1);
    EXPECT_FALSE(page.expired());
    Backdrops::FreeWindows(0);
    EXPECT_TRUE(page.expired());
    Wait(Backdrops::Restore(window));
    // The old weak pointer stays expired even when the page is loaded anew, so the slot is asked
    // instead.
    EXPECT_EQ(FindAsset(AssetKindOf<Texture>(), "ui-0")->state, AssetSlot::State::Loaded);
}

TEST_F(AssetTest, AHiddenBackdropGoesAndComesBack) {
    Scene scene;
    auto& screen = SceneObject::Create("Screen");
    auto& image = SceneObject::Create("Land", &screen).AddComponent<Image>();
    image.sprite = Asset<Sprite>("land");
    const std::weak_ptr<Texture> page = image.sprite->texture, atlas = Asset<Sprite>("coin")->texture;
    Backdrops::FreeHidden();
    EXPECT_FALSE(page.expired()) << "it is shown";

    screen.SetActive(false);
    // A second owner of the sprite blocks the freeing; once it lets go, the same call takes the
    // page.
    auto held = image.sprite.Share();
    Backdrops::FreeHidden();
    EXPECT_EQ(image.sprite.Share(), held);
    held.reset();
    Backdrops::FreeHidden();
    EXPECT_TRUE(page.expired());
    // Nobody holds this page either, so FreeUnused could take it, but FreeHidden leaves it alone.
    EXPECT_FALSE(atlas.expired()) << "small pictures may be needed in any frame";
    EXPECT_TRUE(image.sprite.IsFound() && image.sprite->texture);
}
