/*
 * Puts the image cache and the components that show pictures through their paces with a fake web,
 * a simulated clock and a folder of their own. A request goes from a component to the cache, then
 * to the memory, the disk or the function that stands for the web, and its result comes back while
 * the scene is stepped. Without scene.Step nothing arrives. The addresses that reach the fake web
 * are kept in one list, so its length tells a download from a picture that was already there.
 */
#include "base/Clock.h"
#include "base/File.h"
#include "core/context/IncrementalContext.h"
#include "core/device/IServerPictures.h"
#include "core/text/StringHash.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw_fixture.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "support/ExpectedErrors.h"
#include "ui/components/ViewUtilities.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/images/AsyncLoadableImage.h"
#include "ui/images/AsyncLoadablePrefab.h"
#include "ui/images/AsyncLoadableSpriteRenderer.h"
#include "ui/images/Countries.h"
#include "ui/views/AsyncLoadableGameObject.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

using engine::WebReply;

// The fields are built before the constructor's body runs, so the folder's path, the scene and the
// first answer are ready when Open uses them.
class ImagesTest : public testing::Test {
protected:
    // The clock is simulated before anything is loaded, so that time moves with the steps of the
    // scene. The folder and the assets come before Open, which builds the cache on that folder.
    ImagesTest() {
        engine::TestWindow();
        base::Clock::Simulate(base::Moment{});
        base::SetLogToConsole(false);
        std::filesystem::create_directories(folder);
        engine::Assets::Open(engine::Folders::Data());
        Open();
    }
    // The root context is taken away first, because the context itself is a field and dies only
    // after this body. The scene is unloaded and one more frame run while the assets are still
    // open, and the folder goes last.
    ~ImagesTest() override {
        ContextedUiBehaviour::SetupRootContext(nullptr);
        scene.Unload();
        base::Frame::Step(0);
        base::Frame::Reset();
        engine::Assets::Close();
        base::SetLogToConsole(true);
        base::Clock::Reset();
        std::filesystem::remove_all(folder);
    }

    // As after a new start of the game: the memory is empty.
    void Open() {
        // The function reads the current answer at the moment of asking, so a test can change the
        // answer between two loads. A second call replaces the cache and the context but leaves
        // the folder as it is, and only what was written there survives.
        images = std::make_shared<ImageContentCacheSystem>(folder, [this](const std::string& address) {
            asked.push_back(address);
            return Answer(answer);
        });
        context = std::make_unique<IncrementalContext>();
        context->AddServiceToRegister<ImageContentCacheSystem>(images);
        context->RegisterContext();
        ContextedUiBehaviour::SetupRootContext(context.get());
    }
    // The reply is taken by value because the coroutine outlives the call: it sleeps until the
    // next frame and needs its own copy then.
    static base::Async<WebReply> Answer(WebReply reply) {
        co_await base::NextFrame();
        co_return reply;
    }
    // The width is what tells one picture from another in these tests, since Show returns it as
    // text. The height is 4 throughout.
    static WebReply Picture(int width) {
        auto png = engine::Bitmap(width, 4, engine::Red).EncodePng();
        return {.body = std::string(reinterpret_cast<const char*>(png.data()), png.size())};
    }
    // Its width, or what went wrong.
    std::string Show(AsyncImage& image, const std::string& address) {
        // An empty result means that nothing has come yet, and the loop below goes by that. So a
        // refusal, which comes with an empty problem, is given a word of its own. After 200 steps
        // of 0.01, two simulated seconds, the wait ends and the empty text fails the comparison in
        // the test.
        std::string result;
        image.Load(
            address, "Avatars", [&](const std::string& problem) { result = problem.empty() ? "refused" : problem; },
            [&](const auto& picture) { result = fmt::format("{}", picture->size.x); });
        for (int i = 0; i < 200 && result.empty(); i++) scene.Step(0.01);
        return result;
    }
    AsyncImage& NewImage() { return engine::SceneObject::Create("Image").AddComponent<AsyncImage>(); }

    // The process number keeps test runs that go side by side out of each other's folder.
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("images-" + std::to_string(getpid()));
    const std::string address = "http://pictures.example/me.png";
    engine::Scene scene;
    std::unique_ptr<IncrementalContext> context;
    std::shared_ptr<ImageContentCacheSystem> images;
    WebReply answer = Picture(8);
    std::vector<std::string> asked;
};

TEST_F(ImagesTest, FetchesOnceThenHasItInMemoryAndOnTheDisk) {
    // The first load is still under way when the second image asks for the same address. Both must
    // be served by one download.
    auto& first = NewImage();
    first.Load(address, "Avatars");
    EXPECT_EQ(Show(NewImage(), address), "8");
    EXPECT_TRUE(first.Image().sprite);
    // The address was given with http, but the web is asked with https.
    EXPECT_THAT(asked, testing::ElementsAre("https://pictures.example/me.png"));
    // One more frame passes before the memory is emptied, so that the file is on the disk when the
    // new cache looks for it.
    scene.Step(0.01);
    Open();
    EXPECT_TRUE(images->IsSpriteCached(address));
    EXPECT_EQ(Show(NewImage(), address), "8");
    // Still one request after three images and two caches: the last picture came from the disk.
    EXPECT_EQ(asked.size(), 1u);
}

// Somebody's photograph may have 50 million points, and a chat dozens of them.
TEST_F(ImagesTest, APictureTakesNoMoreMemoryThanAScreenShows) {
    // The picture is 5000 wide and 4 high, and arrives 1920 wide.
    answer = Picture(5000);
    EXPECT_EQ(Show(NewImage(), address), "1920");
}

// Each costs milliseconds, and a list that opens asks for many at once.
TEST_F(ImagesTest, AFrameMakesOneLargePicture) {
    const auto png = engine::Bitmap(400, 400, engine::Red).EncodePng();
    const std::string bytes(reinterpret_cast<const char*>(png.data()), png.size());
    // Each callback notes the frame in which its picture came. Three different numbers mean that
    // no two large pictures were made in the same frame.
    std::vector<uint64_t> frames;
    for (const std::string name : {"a", "b", "c"}) {
        const std::string large = "https://pictures.example/" + name;
        // The files are laid on the disk beforehand, so the pictures wait for no download and
        // could all be made at once if nothing held them back.
        base::WriteFile(images->ImageUriToLocalPath(large), bytes);
        NewImage().Load(large, "Feed", nullptr, [&](const auto&) { frames.push_back(base::Clock::Frame()); });
    }
    for (int i = 0; i < 200 && frames.size() < 3; i++) scene.Step(0.01);
    // This must hold before the frames are compared. A failed load has no callback here and shows
    // up only as a missing number.
    ASSERT_EQ(frames.size(), 3u);
    EXPECT_THAT(std::set(frames.begin(), frames.end()), testing::SizeIs(3));
}

// Cleaning the folder spares what the manifest lists. A picture from elsewhere must therefore
// never get a path beside the shipped ones, where its name could be taken for one of theirs.
TEST_F(ImagesTest, OnlyTheGamesOwnPicturesHaveTheNamesOfThoseThatCameWithIt) {
    const std::string shipped = "https://pictures.mossgate.example/sights/rome.png";
    const std::string own = "https://pictures.mossgate.example/trivia/old.png";
    const std::string others[] = {"https://a.example/b.png", std::string(IServerPictures::Uploads) + "3fa9"};
    EXPECT_EQ(images->ImageUriToLocalPath(shipped), folder / fmt::format("image{}.zelkimg", StringHash(shipped)));
    // The manifest holds bare file names, one to a line, and has to be there before the cleaning.
    base::WriteFile(folder / "cache_manifest.txt", images->ImageUriToLocalPath(shipped).filename().string() + "\n");
    // The content is no real picture. IsSpriteCached looks for the file and does not decode it, so
    // this is enough.
    for (const std::string& address : {shipped, own, others[0], others[1]})
        base::WriteFile(images->ImageUriToLocalPath(address), "picture");
    for (const std::string& address : others)
        EXPECT_NE(images->ImageUriToLocalPath(address).parent_path(), folder) << address;

    images->CleanPersistantCache();
    EXPECT_TRUE(images->IsSpriteCached(shipped));
    // The game's own picture goes as well when the manifest does not name it: the host alone does
    // not save it.
    for (const std::string& address : {own, others[0], others[1]}) EXPECT_FALSE(images->IsSpriteCached(address));
}

TEST_F(ImagesTest, ADamagedFileIsFetchedAgain) {
    // The file exists, so the cache finds it first, and only decoding shows that it is useless.
    // The width of 8 can come only from the web.
    base::WriteFile(images->ImageUriToLocalPath(address), "half a pict");
    EXPECT_EQ(Show(NewImage(), address), "8");
    scene.Step(0.01);
    // The new file holds the bytes as they were received, not a picture encoded anew.
    EXPECT_EQ(base::ReadFile(images->ImageUriToLocalPath(address)), answer.body);
}

// Each case is loaded three times: it fails, is refused without a request although the answer is
// good by now, and succeeds once the cooldown is lifted.
TEST_F(ImagesTest, EveryFailureIsToldAndRefusedForAMinute) {
    support::ExpectError("Network Error");
    support::ExpectError("Protocol Error");
    support::ExpectError("Texture deserialization failure");
    struct Case {
        WebReply answer;
        std::string problem;
    };
    auto& image = NewImage();
    int number = 0;
    for (const auto& [reply, problem] : std::vector<Case>{{{WebReply::Result::ConnectionError}, "NetworkError"},
                                                          {{WebReply::Result::ProtocolError, 404}, "HttpError"},
                                                          {{.body = "no picture at all"}, "DataProcessingError"}}) {
        answer = reply;
        // A new address for each round, because the last one ended in success and would now be
        // served from the cache instead of failing.
        const std::string other = address + std::to_string(number++);
        EXPECT_EQ(Show(image, other), problem);
        // A failure leaves the image switched on, so it does not vanish from the screen.
        EXPECT_TRUE(image.Image().Enabled());
        answer = Picture(8);
        EXPECT_EQ(Show(image, other), "refused");
        image.ResetNextLoadCooldown();
        EXPECT_EQ(Show(image, other), "8");
    }
    EXPECT_EQ(Show(image, "file:///etc/hostname"), "HttpError");
    EXPECT_EQ(Show(image, ""), "null or empty avatar url");
    // Two requests for each of the three cases. The refusals, the file address and the empty one
    // never reached the web.
    EXPECT_EQ(asked.size(), 6u);
}

TEST_F(ImagesTest, AFullDiskCostsNothingButTheNextDownload) {
    std::filesystem::remove_all(folder);
    // A plain file takes the folder's place, so every write below it fails.
    base::WriteFile(folder, "");  // no folder can be made here
    EXPECT_EQ(Show(NewImage(), address), "8");
    scene.Step(0.01);
    EXPECT_EQ(Show(NewImage(), address), "8");
    // The second image is served from the memory, which does not depend on the write.
    EXPECT_EQ(asked.size(), 1u);
}

TEST_F(ImagesTest, DownloadsTakeTurnsAndOneThatNobodyWantsIsGivenUp) {
    // This promise is never kept, so the first download holds its turn until somebody stops it.
    base::Promise<WebReply> stalled;
    images = std::make_shared<ImageContentCacheSystem>(folder, [&](const std::string& wanted) {
        // Only the last character is noted, which is the ending that the loop below adds to the
        // address.
        asked.push_back(wanted.substr(wanted.size() - 1));
        return asked.size() == 1 ? stalled.Future() : Answer(answer);
    });
    // The context is registered again with the new cache before any image is made, so that the
    // images ask this one.
    context->AddServiceToRegister<ImageContentCacheSystem>(images);
    context->RegisterContext();
    AsyncImage *first = &NewImage(), *gone = &NewImage(), *last = &NewImage();
    for (auto [image, ending] : {std::pair(first, "1"), {gone, "2"}, {last, "3"}}) {
        image->Load(address + ending, "Avatars");
        for (int i = 0; i < 3; i++) scene.Step(0.01);
    }
    first->Load(address + "1", "Avatars");  // the same again is no new beginning
    // The second image goes while it still waits for its turn. Its address must not be asked for
    // later.
    gone->Owner().DestroyNow();
    for (int i = 0; i < 5; i++) scene.Step(0.01);
    EXPECT_THAT(asked, testing::ElementsAre("1"));
    EXPECT_TRUE(last->Owner().Children().at(0)->Active()) << "its indicator";
    // Stopping the only image that wants the first picture frees the turn, and the next one still
    // wanted is the third.
    first->Stop();
    EXPECT_EQ(Show(*last, address + "3"), "8");
    EXPECT_THAT(asked, testing::ElementsAre("1", "3"));
    EXPECT_FALSE(last->Owner().Children().at(0)->Active());
}

TEST_F(ImagesTest, AnAvatarAlwaysShowsSomebody) {
    support::ExpectError("Network Error");
    auto& view = engine::Asset<engine::Template>("widgets/Avatar")->Instantiate();
    auto& picture = view.GetComponentInChildren<AsyncImage>()->Image();
    auto& flag = *view.Find("Flag")->GetComponent<engine::Image>();
    auto show = [&](const std::string& url, const std::string& country) {
        view.GetComponent<AsyncAvatar>()->Setup({url, country});
        for (int i = 0; i < 10; i++) scene.Step(0.01);
        EXPECT_TRUE(picture.Enabled() && picture.sprite.IsFound()) << url;
        return picture.sprite.Name() + " " + (flag.Enabled() ? flag.sprite.Name() : "no flag");
    };
    answer = {WebReply::Result::ConnectionError};
    // The picture may be the name of a sprite or a web address. An unknown name, a failed download
    // and an empty text all end in the same avatar. The country may be a full name, a code of
    // three letters or a name with more words after it, and one that is not known hides the flag.
    EXPECT_EQ(show("avatar_toad", "United Kingdom"), "avatar_toad small_gb");
    EXPECT_EQ(show("https://pictures.example/lost.png", "DEU"), "avatar_ruvedu small_de");
    EXPECT_EQ(show("avatar_facebook", ""), "avatar_facebook no flag");
    EXPECT_EQ(show("avatar_of_a_newer_game", "Spain mainland"), "avatar_ruvedu small_es");
    EXPECT_EQ(show("", "Qqq"), "avatar_ruvedu no flag");
    // Every country in the table must lead back to its own code by its name, and must have a flag
    // under that code.
    for (const auto& [code, country] : engine::Asset<Countries>("Countries")->ByCode) {
        EXPECT_EQ(Countries::ConvertCountryNameToCountryCode(country.Name), code);
        EXPECT_TRUE(engine::Assets::Has<engine::Sprite>("small_" + code)) << code;
    }
    EXPECT_EQ(Countries::ConvertShortCountryNameToFullName("DE"), "Germany");
    EXPECT_EQ(Countries::ConvertShortCountryNameToFullName("Zz"), "Zz");
}

TEST_F(ImagesTest, OfWhatIsLoadedByNameTheLastOneCounts) {
    support::ExpectError("/Image cannot show 'no such sprite': there is nothing of");
    auto& image = engine::SceneObject::Create("Image").AddComponent<AsyncLoadableImage>();
    auto& holder = engine::SceneObject::Create("Holder").AddComponent<AsyncLoadablePrefab>();
    std::vector<std::string> made;
    // Two names in the same frame: the second takes over before the first has been shown. The
    // holder below gets the same treatment, and the callback for the Button is never called.
    image.Show("small_fr");
    image.Show("avatar_toad");
    for (const char* view : {"widgets/Button", "widgets/Avatar"})
        holder.Show(view, [&](engine::SceneObject& object) { made.push_back(object.Name()); });
    // The image stays off until the right sprite is there, so nothing wrong is seen meanwhile.
    EXPECT_FALSE(image.Image().Enabled());
    for (int i = 0; i < 20; i++) scene.Step(0.01);
    EXPECT_TRUE(image.Image().Enabled());
    EXPECT_EQ(image.Image().sprite.Name(), "avatar_toad");
    EXPECT_THAT(made, testing::ElementsAre("Avatar"));
    image.Show("no such sprite");
    EXPECT_FALSE(image.Image().Enabled() || image.Owner().Children().at(0)->Active()) << "it does not wait for ever";
}

TEST_F(ImagesTest, SpritesInTheWorldAndWholeViewsComeByName) {
    auto& sprite = engine::SceneObject::Create("Sprite").AddComponent<AsyncLoadableSpriteRenderer>();
    auto& holder = engine::SceneObject::Create("Holder").AddComponent<AsyncLoadableGameObject>();
    sprite.Show("avatar_toad");
    // The result is kept to see what becomes of a load that a later one overtakes in the same
    // frame. It ends with null and does not throw.
    const auto overtaken = holder.Load("widgets/Button");
    for (const char* view : {"widgets/Avatar", "widgets/Spinner"}) {
        holder.Load(view);
        for (int i = 0; i < 20; i++) scene.Step(0.01);
        EXPECT_TRUE(holder.IsLoadedName(view));
        // The view before it is removed, so the holder has one child after each load.
        EXPECT_EQ(holder.Owner().Children().size(), 1u);
    }
    EXPECT_EQ(overtaken.Get(), nullptr);
    const auto& renderer = *sprite.GetComponent<engine::SpriteRenderer>();
    EXPECT_TRUE(renderer.Enabled());
    EXPECT_EQ(renderer.sprite, CharactersIconsLoader::GetCharacterSprite("avatar_toad"));
    EXPECT_FALSE(CharactersIconsLoader::GetCharacterSprite("small_fr")) << "a flag is nobody";
}

TEST_F(ImagesTest, ARefusedConnectionOfTheRealWebIsTold) {
    support::ExpectError("Network Error");
    // No function for the web is given, so the cache uses its own. The loop has no limit of
    // frames, since a real connection takes real time and the clock here is simulated.
    auto picture =
        std::make_shared<ImageContentCacheSystem>(folder)->TryGetCachedSprite("http://127.0.0.1:1/me.png", "");
    while (!picture.IsDone()) scene.Step(0.01);
    EXPECT_THROW(picture.Get(), base::Unavailable);
}

}  // namespace

}  // namespace Zelk
