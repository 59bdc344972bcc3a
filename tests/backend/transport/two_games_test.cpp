/*
 * Plays whole games against a server that runs as a separate program, and checks which server
 * addresses are accepted. The fixture points the static Transport::ServerAddress at its program. A
 * test changes devices by ending the game and moving the writable folder, so several players can
 * use the one server in turn.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/transport/HttpTransport.h"
#include "backend/transport/Transport.h"
#include "base/File.h"
#include "core/device/IServerPictures.h"
#include "core/device/Setting.h"
#include "engine/draw/Bitmap.h"
#include "protocol/backend/Files.h"
#include "support/game/Playing.h"
#include "support/server/ServerProgram.h"
#include "ui/images/ImageContentCacheSystem.h"

namespace Zelk {
namespace {

class AgainstTheProgram : public Playing {
protected:
    AgainstTheProgram() { Transport::ServerAddress = program.Address(); }
    // The game ends before its address and the program go away. The address is static and would
    // otherwise carry over into the next test.
    ~AgainstTheProgram() override {
        launcher.reset();
        Transport::ServerAddress.clear();
    }

    // Ends the running game before the folder changes, so it cannot write into the folder of the
    // next device. The caller has to start again and fetch its services anew.
    void UseDevice(const std::string& name) {
        launcher.reset();
        engine::Folders::SetWritable(folder / name);
    }

    template <class T>
    T Finish(base::Async<T> call) {
        WaitUntil([&] { return call.IsDone(); });
        return call.Take();
    }

    support::ServerProgram program{folder / "shared.db"};
};

TEST_F(AgainstTheProgram, TwoGamesHaveTheirOwnAccountsAndOneSeesThePictureOfTheOther) {
    UseDevice("anna");
    StartFrom(5, 1);
    auto backend = Service<BrainCloudManager>();
    ASSERT_TRUE(backend->IsAuthenticated());
    const std::string anna = backend->ProfileId();
    engine::Bitmap(6, 4).SavePng(folder / "photo.png");
    const auto uploaded =
        Finish(backend->UploadFileFromMemory("chat", "photo.png", *base::ReadFile(folder / "photo.png")));

    UseDevice("bert");
    StartFrom(3, 2);
    backend = Service<BrainCloudManager>();
    ASSERT_TRUE(backend->IsAuthenticated());
    EXPECT_NE(backend->ProfileId(), anna);
    const auto pictures = Service<ImageContentCacheSystem>();
    EXPECT_TRUE(Finish(pictures->TryGetCachedSprite(uploaded.fileDetails.downloadUrl, "test")));
    support::ExpectError("Protocol Error: status 404");
    EXPECT_THROW(Finish(pictures->TryGetCachedSprite(std::string(IServerPictures::Host) + "none.png", "test")),
                 base::Unavailable);

    // From now on her device knows the address by itself.
    UseDevice("anna");
    Start();
    // Moves the address into anna's stored settings and empties the static one in the same step,
    // so the next start has to find it in her preferences.
    ServerSettings::RPCUrl(*Service<Preferences>(), "").Set(std::exchange(Transport::ServerAddress, ""));
    UseDevice("anna");
    Start();
    EXPECT_FALSE(std::filesystem::exists(folder / "anna/server"));
    EXPECT_TRUE(Service<BrainCloudManager>()->IsAuthenticated());
    EXPECT_EQ(Service<BrainCloudManager>()->ProfileId(), anna);
}

TEST(ServerAddresses, NonsenseIsRefusedWithTheReason) {
    for (const char* address : {"127.0.0.1:8420", "localhost", "http://127.0.0.1:8420/", "https://moss.example"}) {
        EXPECT_NO_THROW(HttpTransport{address}) << address;
    }
    // 99999 lies above 65535, the highest port. The others have an unknown scheme, a port that is
    // no number, or no host.
    for (const char* address :
         {"htp://127.0.0.1", "127.0.0.1:99999", "127.0.0.1:port", "http://", "file:///etc/hosts"}) {
        EXPECT_THROW(HttpTransport{address}, base::BadData) << address;
    }
}

TEST_F(AgainstTheProgram, AnAddressWhereNobodyAnswersIsNamedOnce) {
    program.Kill();
    int lines = 0;
    const int listener = base::ListenToLog(
        [&](const base::LogLine& line) { lines += line.text == "No server answers at http://" + program.Address(); });
    UseDevice("anna");
    Start();
    Wait(10);
    // The listener writes to lines by reference, so it is removed before that variable goes out of
    // scope.
    base::StopListening(listener);
    EXPECT_EQ(lines, 1);
}

}  // namespace
}  // namespace Zelk
