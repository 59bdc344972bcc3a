/*
 * Plays sounds and music through AudioProxy into a real StandardAudioPlayer and checks how many
 * sources play, how loud they are and which tune is current. The fixture simulates the clock,
 * builds a mixer with three groups and registers five silent clips as a context. Tests start
 * something, step the scene through Play and then count or read volumes, so each expectation
 * depends on clip lengths and elapsed simulated time.
 */
#include "base/Clock.h"
#include "config/Config.h"
#include "config/tables/Device.h"
#include "engine/scene/Scene.h"
#include "ui/audio/AudioConstants.h"
#include "ui/audio/AudioContextSettings.h"
#include "ui/audio/AudioProxy.h"
#include "ui/audio/StandardAudioPlayer.h"
#include "ui/audio/UserSettings.h"
#include "ui/buttons/ButtonSound.h"

#include <gmock/gmock.h>
#include <unistd.h>

namespace Zelk {

namespace {

class AudioTest : public testing::Test {
protected:
    AudioTest() {
        base::Clock::Simulate(base::Moment{});
        auto mixer = std::make_shared<engine::AudioMixer>("MasterMixer");
        // Each group gets a volume parameter called "Master" plus its name, such as "MasterMusic",
        // which the volume test reads back.
        for (const char* group : {"Music", "Sound", "Voiceover"}) mixer->AddGroup(group, std::string("Master") + group);
        player = &StandardAudioPlayer::Create({mixer});
        AudioProxy::AddContext(sounds);
        Play(0.2);
    }
    // The scene is unloaded first, while the frames, tweens and clock that it ran on still exist.
    ~AudioTest() override {
        scene.Unload();
        base::Frame::Reset();
        engine::Tween::Reset();
        base::Clock::Reset();
    }

    static engine::Asset<engine::AudioClip> Clip(float seconds) {
        // The samples are all zero, so a clip matters only by its length.
        return engine::AudioClip::Make("clip", std::vector<float>(size_t(seconds * 2 * engine::AudioClip::Rate)));
    }
    void Play(double seconds) {
        // The small allowance absorbs rounding in the summed steps: 0.2 seconds take four steps of
        // 0.05, not a fifth. A shorter rest is rounded up to a whole step.
        for (double end = base::Clock::Time() + seconds - 1e-6; base::Clock::Time() < end;) scene.Step(0.05);
    }
    float Volume(const char* name) { return AudioProxy::GetMixerValue("MasterMixer", name); }

    engine::Scene scene;
    // The order counts: the crowd test plays the first four entries by index and then "Level" as
    // the fifth.
    AudioContextSettings sounds{
        "MasterMixer",
        {{"Short", Clip(0.5f)}, {"Long", Clip(30)}, {"VO_1", Clip(1)}, {"Main", Clip(60)}, {"Level", Clip(60)}}};
    StandardAudioPlayer* player;
};

TEST_F(AudioTest, TheSameSoundWithinATenthOfASecondIsOne) {
    AudioProxy::PlaySound("Short");
    Play(0.05);
    AudioProxy::PlaySound("Short");
    EXPECT_EQ(player->PlayingSounds(), 1);
    Play(0.15);
    // At 0.2 seconds the tenth is over, but the first "Short" lasts 0.5 and still plays. With the
    // last argument false it is not doubled; the default call after it is.
    AudioProxy::PlaySound("Short", false, false);
    EXPECT_EQ(player->PlayingSounds(), 1);
    AudioProxy::PlaySound("Short");
    EXPECT_EQ(player->PlayingSounds(), 2);
    Play(0.8);
    EXPECT_EQ(player->PlayingSounds(), 0);
}

TEST_F(AudioTest, EachFurtherOneOfACrowdIsSofter) {
    const auto volumes = [this] {
        std::vector<float> playing;
        for (const auto* source : player->GetComponentsInChildren<engine::AudioSource>()) {
            // Rounding to whole decibels lets the expectations be exact.
            if (source->IsPlaying()) playing.push_back(std::round(AudioConstants::ToDecibels(source->Volume())));
        }
        return playing;
    };
    for (int i = 0; i < 3; i++) {
        AudioProxy::PlaySound("Long");
        // The pause is longer than a tenth of a second, or the repeats would be dropped as one
        // sound.
        Play(0.15);
    }
    AudioProxy::PlaySound("VO_1");
    // Repeats of "Long" lose 4 decibels each, giving 0, -4 and -8. The voice is a different sound
    // and stays at 0.
    EXPECT_THAT(volumes(), testing::UnorderedElementsAre(0, -4, -8, 0));
    AudioProxy::StopAllSounds();
    for (int i = 0; i < 4; i++) AudioProxy::PlaySound(sounds.Clips[size_t(i)].Id);
    EXPECT_THAT(volumes(), testing::Each(0)) << "sources are used again";
    AudioProxy::PlaySound("Level");
    EXPECT_THAT(volumes(), testing::UnorderedElementsAre(0, 0, 0, 0, -1)) << "many different ones are a crowd, too";
    Play(0.6);
    AudioProxy::PlaySound("Long");
    // After 0.6 seconds "Short" has ended, so five sources remain. The new "Long" gets 0 although
    // the older one still runs: only recently begun sounds make a crowd.
    EXPECT_THAT(volumes(), testing::UnorderedElementsAre(0, 0, 0, -1, 0)) << "the first ones are no crowd any more";
}

TEST_F(AudioTest, AButtonIsHeardWhateverItsClickDoes) {
    auto& object = engine::SceneObject::Create("Button");
    auto& button = object.AddComponent<engine::Button>();
    button.Clicked.Add([&object] { object.SetActive(false); });  // as when another window takes its place
    // The sound component comes after the handler that switches the object off, so the sound must
    // not depend on the object still being active.
    object.AddComponent<ButtonSound>().sound = "Short";
    button.Click();
    EXPECT_EQ(player->PlayingSounds(), 1);
    Play(1);
    object.SetActive(true);
    // Clearing the click handlers must not silence the button either.
    button.Clicked.Clear();
    button.Click();
    EXPECT_EQ(player->PlayingSounds(), 1);
}

TEST_F(AudioTest, StopsSuppressesAndChoosesByBeginning) {
    AudioProxy::PlaySound("Long", true);
    AudioProxy::PlayRandomSound("VO_");
    // Only "VO_1" has this beginning. The random request made while it is suppressed adds nothing,
    // which leaves the looping "Long" and one voice.
    AudioProxy::SuppressSound("VO_");
    AudioProxy::PlayRandomSound("VO_");
    AudioProxy::StopSuppressingSound("VO_");
    EXPECT_EQ(player->PlayingSounds(), 2);
    Play(40);
    EXPECT_EQ(player->PlayingSounds(), 1);  // it goes round
    AudioProxy::StopSound("Long");
    EXPECT_EQ(player->PlayingSounds(), 0);
    AudioProxy::AddContext(sounds);  // the next screen comes before the last one leaves
    // The context was added twice and removed once, so its sounds must still be known. The second
    // removal below makes "Short" unknown, and playing it then does nothing.
    AudioProxy::RemoveContext(sounds);
    AudioProxy::PlaySound("Short");
    EXPECT_EQ(player->PlayingSounds(), 1);
    AudioProxy::StopSound("Short");
    AudioProxy::RemoveContext(sounds);
    AudioProxy::PlaySound("Short");
    EXPECT_EQ(player->PlayingSounds(), 0);
}

TEST_F(AudioTest, TheSourceOfAStoppedSoundServesOnlyOneOther) {
    AudioProxy::PlaySound("Short");
    AudioProxy::StopSound("Short");
    AudioProxy::PlaySound("Long");
    Play(2);  // the first one would have ended meanwhile
    // If the end of the stopped "Short" freed its source a second time, this voice would take the
    // source from "Long" and only one would play.
    AudioProxy::PlaySound("VO_1");
    const auto sources = player->GetComponentsInChildren<engine::AudioSource>();
    EXPECT_EQ(std::ranges::count_if(sources, [](auto* source) { return source->IsPlaying(); }), 2);
}

TEST_F(AudioTest, MusicFadesFromOneToTheNext) {
    AudioProxy::PlayMusic("Main");
    EXPECT_EQ(AudioProxy::CurrentMusicId(), "Main");
    Play(1);
    AudioProxy::PlayMusic("Level");
    Play(0.4);
    // The old tune fades out for about half a second before the id changes, so at 0.4 it is still
    // "Main" and at 0.6 "Level".
    EXPECT_EQ(AudioProxy::CurrentMusicId(), "Main");
    Play(0.2);
    EXPECT_EQ(AudioProxy::CurrentMusicId(), "Level");
    // Both tunes use this one source on the player's own object, so the same reference shows the
    // new tune rising to full volume.
    const auto& music = *player->GetComponent<engine::AudioSource>();
    EXPECT_LT(music.Volume(), 0.5f);
    Play(0.5);
    EXPECT_EQ(music.Volume(), 1);
    AudioProxy::StopMusic();
    Play(0.6);
    EXPECT_EQ(AudioProxy::CurrentMusicId(), "");
}

TEST_F(AudioTest, TheCalmTuneFollowsWhatIsPlayedOnce) {
    AudioProxy::PlayMusic("Level");
    Play(1);
    AudioProxy::PlayMusic("VO_1", false);
    Play(1);
    EXPECT_EQ(AudioProxy::CurrentMusicId(), "VO_1");
    Play(1);
    // The voice begins after the fade, at about 0.5, and ends at about 1.5. At 2 seconds "Main"
    // plays, not the "Level" that was interrupted.
    EXPECT_EQ(AudioProxy::CurrentMusicId(), "Main");
    EXPECT_TRUE(player->GetComponent<engine::AudioSource>()->IsPlaying());
}

TEST_F(AudioTest, VolumesComeFromTheTableAndThePlayersSwitches) {
    // Decibels are 20 times the decimal logarithm, so 0.5 gives -6.02 and 0.01 gives -40. Below
    // 0.01 the value drops straight to -80.
    for (auto [linear, decibels] : {std::pair(1.0f, 0.0f), {0.5f, -6.02f}, {0.01f, -40.0f}, {0.0099f, -80.0f}}) {
        AudioProxy::SetMixerVolume("MasterMixer", "MasterMusic", linear);
        EXPECT_NEAR(Volume("MasterMusic"), decibels, 0.01) << linear;
    }
    Config config;
    auto row = std::make_shared<AudioMixerConfig>();
    row->ValuesDict["Volume"] = 0.5f;
    config.SetRows<AudioMixerConfig>({{"MasterMixer", row}});
    player->Configure(config);
    EXPECT_NEAR(Volume("Volume"), -6.02, 0.01);

    // The process id keeps test runs that go on side by side from sharing a file.
    auto file = std::filesystem::path(testing::TempDir()) / ("settings-" + std::to_string(getpid()));
    auto preferences = std::make_shared<Preferences>(file);
    UserSettings(preferences).SetSFXOn(false);
    UserSettings(preferences).RefreshSettingApplication();
    EXPECT_EQ(Volume("MasterSound"), -80);
    // The loop above left the music at -80, so a value of 0 shows that refreshing applied the
    // music switch as well.
    EXPECT_EQ(Volume("MasterMusic"), 0);
    preferences.reset();
    std::filesystem::remove(file);
}

}  // namespace

}  // namespace Zelk
