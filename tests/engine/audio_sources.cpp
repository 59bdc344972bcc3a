/*
 * Checks playback by pulling mixed samples by hand. Each test sets up sources in a fresh scene,
 * and every call of Hear moves all of them on by just the time it asks for, so positions and
 * levels can be compared with exact numbers. The mixer outlives a single test, which is why the
 * fixture first mixes away what is left in it. Two tests near the end let time pass in other ways,
 * one through simulated frames and one through SDL's dummy device.
 */
#include "base/Clock.h"
#include "base/Error.h"
#include "base/File.h"
#include "base/Frame.h"
#include "base/Log.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include <cmath>
#include <thread>

namespace {

using namespace engine;

constexpr int Rate = AudioClip::Rate;

// Without a device nobody hears anything but the tests, sample by sample.
std::vector<float> Hear(double seconds) {
    // Left and right alternate, so a moment takes two floats. Listening uses the time up: after
    // Hear(0.2) and Hear(0.4) a source is 0.6 seconds further.
    std::vector<float> sound(2 * size_t(seconds * Rate));
    Audio::Mix(sound.data(), sound.size() / 2);
    return sound;
}

float Loudest(const std::vector<float>& sound) {
    float most = 0;
    for (float sample : sound) most = std::max(most, std::abs(sample));
    return most;
}

// The largest jump between two neighbours of one side: a click.
float Jump(const std::vector<float>& sound) {
    float most = 0;
    for (size_t i = 2; i < sound.size(); i++) most = std::max(most, std::abs(sound[i] - sound[i - 2]));
    return most;
}

// A level that never changes makes the volume readable from a single sample, and any sudden change
// of it shows up in Jump.
std::shared_ptr<AudioClip> Constant(double seconds, float value = 0.5f) {
    return AudioClip::Make("constant", std::vector<float>(2 * size_t(seconds * Rate), value));
}

std::shared_ptr<AudioClip> Tone(double seconds, double hertz) {
    std::vector<float> samples;
    for (int i = 0; i < int(seconds * Rate); i++) {
        // The same value goes to both sides, at half of full loudness.
        samples.insert(samples.end(), 2, float(0.5 * std::sin(2 * M_PI * hertz * i / Rate)));
    }
    return AudioClip::Make("tone", samples);
}

class AudioSources : public testing::Test {
protected:
    AudioSources() { Hear(0.01); }  // the end of what played before
    AudioSource& NewSource() { return SceneObject::Create("Speaker").AddComponent<AudioSource>(); }
    Scene scene;
};

TEST_F(AudioSources, SourcePlaysItsClipOnceOrInALoop) {
    auto& source = NewSource();
    source.Play();
    EXPECT_FALSE(source.IsPlaying()) << "there is no clip";

    source.SetClip(Constant(0.5));
    source.Play();
    Hear(0.2);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.Time(), 0.2, 0.001);
    // 0.6 seconds have passed by now, more than the clip's 0.5, so the last sample is silence.
    EXPECT_FLOAT_EQ(Hear(0.4).back(), 0);
    EXPECT_FALSE(source.IsPlaying());

    // 100 waves of one loop: its seam must not be heard.
    source.SetClip(Tone(0.25, 400));
    source.SetLoop(true);
    source.Play();
    EXPECT_LT(Jump(Hear(1.1)), 0.03);
    EXPECT_TRUE(source.IsPlaying());
    // 1.1 seconds are four laps of 0.25 and 0.1 of the fifth.
    EXPECT_NEAR(source.Time(), 0.1, 0.001);
}

TEST_F(AudioSources, StoppingOrTurningDownNeverClicks) {
    auto& source = NewSource();
    source.SetClip(Constant(3));
    source.Play();
    Hear(0.1);
    source.SetVolume(0.2f);
    // The level falls from 0.5 to 0.1. Done at once that would be a jump of 0.4, so it has to
    // glide, and it must arrive within these 10 milliseconds, because the next ones are measured
    // at the new level.
    EXPECT_LT(Jump(Hear(0.01)), 0.01);
    EXPECT_NEAR(Loudest(Hear(0.01)), 0.1, 0.001);
    source.SetMute(true);
    EXPECT_LT(Jump(Hear(0.01)), 0.01);
    EXPECT_EQ(Loudest(Hear(0.01)), 0);
    source.SetMute(false);
    Hear(0.01);
    source.Owner().SetActive(false);
    // The owner is switched off, so this must neither start the clip again nor disturb the fade
    // that is heard next.
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_LT(Jump(Hear(0.01)), 0.01);
    EXPECT_EQ(Loudest(Hear(0.01)), 0);
}

TEST_F(AudioSources, WhatIsAskedForDuringAPauseIsNotHeardAfterIt) {
    auto &cheer = NewSource(), &music = NewSource();
    for (AudioSource* source : {&cheer, &music}) source->SetClip(Constant(1));
    music.SetLoop(true);
    Audio::SetPaused(true);
    cheer.Play();
    music.Play();
    Audio::SetPaused(false);
    // A sound that plays once is dropped when asked for during a pause, but a loop begins when the
    // pause ends. The level of 0.5 below is that of one source alone.
    EXPECT_FALSE(cheer.IsPlaying());
    EXPECT_TRUE(music.IsPlaying());
    EXPECT_NEAR(Loudest(Hear(0.1)), 0.5, 0.001);
}

TEST_F(AudioSources, PitchChangesToneAndLength) {
    auto& source = NewSource();
    source.SetClip(Tone(1, 300));
    source.SetPitch(2);
    source.Play();
    int waves = 0;
    const auto sound = Hear(0.4);
    for (size_t i = 2; i < sound.size(); i += 2) waves += sound[i - 2] < 0 && sound[i] >= 0;
    // At double pitch 300 Hz become 600, which makes 240 waves in 0.4 seconds. The clip of one
    // second is then over after half of it, just before the 0.51 seconds heard in all.
    EXPECT_NEAR(waves, 240, 2);
    Hear(0.11);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioSources, MixersSetTheVolumeOfWhatPlaysThroughThem) {
    const auto mixers = AudioMixer::Load("content/settings/mixers.json");
    AudioMixer &master = *mixers.at(0), &board = *mixers.at(2);
    ASSERT_EQ(master.Name(), "MasterMixer");
    ASSERT_EQ(board.Name(), "SoundMixer");
    auto& source = NewSource();
    source.SetClip(Constant(9));
    source.SetGroup(board.FindGroup("Master"));
    source.Play();
    // The first stretch lets the volume glide to its new value, the second measures it.
    const auto level = [] {
        Hear(0.01);
        return Loudest(Hear(0.01));
    };

    EXPECT_NEAR(level(), 0.5, 0.001);
    // -6.0206 decibels are a factor of 10^(-6.0206 / 20), or 0.5.
    EXPECT_TRUE(board.SetFloat("Volume", -6.0206f));
    EXPECT_NEAR(level(), 0.25, 0.001);
    // The sound board plays through the master mixer, so a value set there silences it. -80 must
    // give true silence and not only a very small level.
    EXPECT_TRUE(master.SetFloat("MasterSound", -80));
    EXPECT_EQ(level(), 0);
    EXPECT_TRUE(master.SetFloat("MasterSound", 0));
    EXPECT_TRUE(master.SetFloat("Volume", -6.0206f));
    // Both mixers now halve the clip's 0.5, and 0.5 * 0.5 * 0.5 is 0.125.
    EXPECT_NEAR(level(), 0.125, 0.001);
    EXPECT_FLOAT_EQ(board.GetFloat("Volume").value(), -6.0206f);

    // Names belong to their own mixer: the master's value is unknown to the board, and setting it
    // there is refused.
    EXPECT_FALSE(board.SetFloat("MasterSound", 0));
    EXPECT_FALSE(board.GetFloat("MasterSound"));
    EXPECT_EQ(board.FindGroup("Nobody"), nullptr);
}

TEST_F(AudioSources, ManyLoudSoundsStayWithinBounds) {
    for (int i = 0; i < 20; i++) {
        auto& source = NewSource();
        source.SetClip(Constant(1, 0.9f));
        source.Play();
    }
    // Simply added up, the twenty sources would reach 18.
    EXPECT_LE(Loudest(Hear(0.1)), 1);
}

TEST_F(AudioSources, WithoutADeviceTimePassesWithTheFrames) {
    base::Clock::Simulate({});
    auto& source = NewSource();
    source.SetClip(Constant(0.5));
    source.Play();
    for (int i = 0; i < 10; i++) base::Frame::Step(0.033);
    // Ten frames of 0.033 seconds make 0.33. Ten more make 0.66, which is past the clip's end.
    EXPECT_NEAR(source.Time(), 0.33, 0.02);
    for (int i = 0; i < 10; i++) base::Frame::Step(0.033);
    EXPECT_FALSE(source.IsPlaying());
    // The clock is shared by the whole program, so the simulation must not outlast this test.
    base::Clock::Reset();
}

TEST_F(AudioSources, DeviceTakesOverAndItsLackIsNoFailure) {
    std::vector<std::string> lines;
    const int listener = base::ListenToLog([&](const base::LogLine& line) { lines.emplace_back(line.text); });
    // No driver has this name, so opening fails. That may cost one line in the log and nothing
    // else.
    setenv("SDL_AUDIODRIVER", "nowhere", 1);
    EXPECT_FALSE(Audio::Open());
    EXPECT_EQ(lines.size(), 1u);
    // The listener writes into a local list and has to be gone before that list is.
    base::StopListening(listener);

    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(Audio::Open());
    auto& source = NewSource();
    source.SetClip(Constant(0.05));
    source.Play();
    // Now the device pulls the samples on its own, in real time. The clip needs 0.05 seconds, and
    // the loop gives up after about 5.
    for (int i = 0; i < 500 && source.IsPlaying(); i++) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_FALSE(source.IsPlaying());
    // The other tests mix by hand, so the device must not keep taking samples.
    Audio::Close();
}

TEST_F(AudioSources, BrokenFilesAreRefused) {
    const auto folder = std::filesystem::temp_directory_path() / ("mossgate_audio_" + std::to_string(getpid()));
    // The file starts like a real Ogg file and then breaks off. A file that does not exist is
    // reported with the same exception.
    base::WriteFile(folder / "broken.ogg", "OggS, but no more than that");
    EXPECT_THROW(AudioClip::Load(folder / "broken.ogg"), base::BadData);
    EXPECT_THROW(AudioClip::Load(folder / "missing.ogg"), base::BadData);
    std::filesystem::remove_all(folder);
}

}  // namespace
