#include "base/Clock.h"
#include "base/File.h"
#include "core/IncrementalContext.h"
#include "engine/draw_fixture.h"
#include "engine/scene/Scene.h"
#include "ui/images/AsyncImage.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

using engine::WebReply;

class ImagesTest : public testing::Test {
protected:
    ImagesTest() {
        engine::TestWindow();
        base::Clock::Simulate(base::Moment{});
        base::SetLogToConsole(false);
        std::filesystem::create_directories(folder);
        Open();
    }
    ~ImagesTest() override {
        ContextedUiBehaviour::SetupRootContext(nullptr);
        scene.Unload();
        base::Frame::Step(0);
        base::Frame::Reset();
        base::SetLogToConsole(true);
        base::Clock::Reset();
        std::filesystem::remove_all(folder);
    }

    // As after a new start of the game: the memory is empty.
    void Open() {
        images = std::make_shared<ImageContentCacheSystem>(folder, [this](const std::string& address) {
            asked.push_back(address);
            return Answer(answer);
        });
        context = std::make_unique<IncrementalContext>();
        context->AddServiceToRegister<ImageContentCacheSystem>(images);
        context->RegisterContext();
        ContextedUiBehaviour::SetupRootContext(context.get());
    }
    static base::Async<WebReply> Answer(WebReply reply) {
        co_await base::NextFrame();
        co_return reply;
    }
    static WebReply Picture(int width) {
        auto png = engine::Bitmap(width, 4, engine::Red).EncodePng();
        return {.body = std::string(reinterpret_cast<const char*>(png.data()), png.size())};
    }
    // Its width, or what went wrong.
    std::string Show(AsyncImage& image, const std::string& address) {
        std::string result;
        image.Load(
            address, "Avatars", [&](const std::string& problem) { result = problem.empty() ? "refused" : problem; },
            [&](const auto& picture) { result = fmt::format("{}", picture->size.x); });
        for (int i = 0; i < 200 && result.empty(); i++) scene.Step(0.01);
        return result;
    }
    AsyncImage& NewImage() { return engine::SceneObject::Create("Image").AddComponent<AsyncImage>(); }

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
    auto& first = NewImage();
    first.Load(address, "Avatars");
    EXPECT_EQ(Show(NewImage(), address), "8");
    EXPECT_TRUE(first.Image().sprite);
    EXPECT_THAT(asked, testing::ElementsAre("https://pictures.example/me.png"));
    scene.Step(0.01);
    Open();
    EXPECT_TRUE(images->IsSpriteCached(address));
    EXPECT_EQ(Show(NewImage(), address), "8");
    EXPECT_EQ(asked.size(), 1u);
}

TEST_F(ImagesTest, FilesKeepTheirNames) {
    // Also what lies outside the alphabet counts in 16-bit units.
    EXPECT_EQ(images->ImageUriToLocalPath("abc").filename(), "image1099313834.zelkimg");
    base::WriteFile(images->ImageUriToLocalPath("https://a.example/old"), "old");
    base::WriteFile(images->ImageUriToLocalPath("https://a.example/shipped"), "shipped");
    base::WriteFile(folder / "cache_manifest.txt",
                    images->ImageUriToLocalPath("https://a.example/shipped").filename().string() + "\n");
    images->CleanPersistantCache();
    EXPECT_FALSE(images->IsSpriteCached("https://a.example/old"));
    EXPECT_TRUE(images->IsSpriteCached("https://a.example/shipped"));
}

TEST_F(ImagesTest, ADamagedFileIsFetchedAgain) {
    base::WriteFile(images->ImageUriToLocalPath(address), "half a pict");
    EXPECT_EQ(Show(NewImage(), address), "8");
    scene.Step(0.01);
    EXPECT_EQ(base::ReadFile(images->ImageUriToLocalPath(address)), answer.body);
}

TEST_F(ImagesTest, EveryFailureIsToldAndRefusedForAMinute) {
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
        const std::string other = address + std::to_string(number++);
        EXPECT_EQ(Show(image, other), problem);
        EXPECT_TRUE(image.Image().Enabled());
        answer = Picture(8);
        EXPECT_EQ(Show(image, other), "refused");
        image.ResetNextLoadCooldown();
        EXPECT_EQ(Show(image, other), "8");
    }
    EXPECT_EQ(Show(image, "file:///etc/hostname"), "HttpError");
    EXPECT_EQ(Show(image, ""), "null or empty avatar url");
    EXPECT_EQ(asked.size(), 6u);
}

TEST_F(ImagesTest, AFullDiskCostsNothingButTheNextDownload) {
    std::filesystem::remove_all(folder);
    base::WriteFile(folder, "");  // no folder can be made here
    EXPECT_EQ(Show(NewImage(), address), "8");
    scene.Step(0.01);
    EXPECT_EQ(Show(NewImage(), address), "8");
    EXPECT_EQ(asked.size(), 1u);
}

}  // namespace

}  // namespace Zelk
