/*
 * Plays several devices as folders below the test's temporary one, with a single server whose
 * folder moves to the device in use. UseDevice only closes the game and changes the folder, so a
 * test has to start the game again afterwards. Pass wins levels through the game's own managers
 * and saves, while AtServer works directly on the server's tables, past the game.
 */
#pragma once

#include "backend/account/AccountManager.h"
#include "backend/transport/LocalTransport.h"
#include "core/device/PlatformUtil.h"
#include "level/LevelFixture.h"
#include "player/ILocationManager.h"
#include "player/profile/LevelProgress.h"
#include "server/Call.h"

namespace Zelk {

// A player with several devices, and one server.
class AccountTest : public LevelFixture {
protected:
    AccountTest() {
        PlatformFacts facts = _facts;
        facts.deviceId.clear();  // each folder is a device of its own
        facts.countryCode = "PT";
        PlatformUtil::SetFacts(facts);
        UseDevice("first");
    }
    ~AccountTest() override { PlatformUtil::SetFacts(_facts); }

    // Closes the game; the next start is on that device, with the same server.
    void UseDevice(const std::string& name) {
        // The game has to be gone before the server's folder is moved away under it.
        launcher.reset();
        std::filesystem::create_directories(folder / name);
        if (std::filesystem::exists(device / "server"))
            std::filesystem::rename(device / "server", folder / name / "server");
        engine::Folders::SetWritable(device = folder / name);
    }
    IAccountManager& Account() { return *Service<IAccountManager>(); }
    int Progress() { return TryGetPlayerProgress(*Account().LocalPlayer()).value_or(0); }
    int Starts() { return Service<Preferences>()->GetInt("user/sessionCount"); }
    // Takes the level to reach, not a number of wins: at progress 3, Pass(4) wins one level. If
    // the player is there already, it only forces a save.
    void Pass(int levels) {
        const auto location = Service<ILocationManager>()->MainProgression();
        const auto states = location->GetLevelStates();
        for (int i = Progress(); i < levels; i++) {
            location->SetLevelStateStage(*states[i], 1);
            Service<ILocationManager>()->OnLevelPassed(*states[i]->SourceUid, true);
        }
        Service<IPlayerManager>()->ForceSave();
        Wait(0.3);
    }
    void AtServer(const std::function<void(server::Call&)>& work) {
        static_cast<LocalTransport&>(*Service<ITransport>()).Server().Do(base::Clock::Now(), work);
    }
    int64_t ProgressAtServer() {
        int64_t level = 0;
        const std::string id = Service<BrainCloudManager>()->ProfileId();
        AtServer([&](server::Call& call) {
            level = call.db.Number("SELECT max_level FROM saves WHERE profile_id = ?", id);
        });
        return level;
    }
    // False too if the old game still lives after three seconds, which is how a test sees that a
    // restart was refused.
    bool Restarts(const std::string& steps) {
        const base::Ref game(&launcher->Game());
        Play(steps);
        return WaitUntil([&] { return !game; }, 3) && Arrive();
    }
    void ChangeScreens() {
        Screens().ShowScreen(ScreenType::EpisodeScreen);
        ASSERT_TRUE(Arrive());
    }

    std::filesystem::path device;

private:
    // Copied before the constructor's body changes the facts, which are shared by the whole
    // process, so the destructor can put them back.
    const PlatformFacts _facts = PlatformUtil::Facts();
};

}  // namespace Zelk
