// Sounds from their recipes to the speaker: what tools/content/sound renders is what the engine plays.
#include "base/Error.h"
#include "base/File.h"
#include "base/Json.h"
#include "content/sound/RenderSound.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Scene.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <cmath>
#include <map>
#include <numbers>
#include <thread>

namespace engine {

namespace {

constexpr int Rate = AudioClip::Rate;

// Each test writes recipes beside the two instruments made here, renders them and reads back mixed
// samples. The pipe holds its level while a note lasts, which makes pitch and loudness easy to
// measure, while the click dies away at once. Members are built before the constructor's body
// runs, so the folder's path is ready when the instruments are written.
class AudioRecipes : public testing::Test {
protected:
    AudioRecipes() {
        Write("instruments/pipe.json", R"({"wet": 0, "layers": [{"wave": "sine", "sustain": 1, "release": 0.01}]})");
        Write("instruments/click.json", R"({"wet": 0, "layers": [{"wave": "sine", "decay": 0.02}]})");
    }
    ~AudioRecipes() override { std::filesystem::remove_all(folder); }

    void Write(const std::string& file, const std::string& text) { base::WriteFile(folder / file, text); }

    // The left side of a rendered recipe, as the engine plays it.
    std::vector<float> Render(const std::string& recipe, double extra = 0) {
        // The sound takes the whole way: recipe, Ogg file, clip, source, mixer. An extra above
        // zero does two things, it turns looping on and lets the listening go on that many seconds
        // past the clip's end.
        Write("sound.json", recipe);
        content::RenderSound(folder / "sound.json", folder / "sound.ogg");
        const auto clip = AudioClip::Load(folder / "sound.ogg");
        // Loading alone does not make the samples ready, so the loop below waits for them before
        // playback starts.
        AudioClip::Prepare(clip);
        while (!clip->IsReady()) std::this_thread::yield();
        // These 1000 floats are 500 moments of both sides. Mixing them before the new source plays
        // keeps the fading tail of an earlier render out of this one.
        std::vector<float> both(1000);
        Audio::Mix(both.data(), both.size() / 2);  // the end of what was stopped before
        auto& source = SceneObject::Create("Speaker").AddComponent<AudioSource>();
        source.SetClip(clip);
        source.SetLoop(extra > 0);
        source.Play();
        std::vector<float> left;
        // The cast cuts the number of moments to a whole one before it is doubled, so the buffer
        // always holds complete pairs of left and right.
        both.resize(2 * size_t((clip->Length() + extra) * Rate));
        Audio::Mix(both.data(), both.size() / 2);
        for (size_t i = 0; i < both.size(); i += 2) left.push_back(both[i]);
        source.Stop();
        return left;
    }

    // Gives the message of the mistake that the recipe causes, or "none" if it renders. The
    // message starts with the file's path, and taking the filename cuts off the temporary folder.
    // A message with a slash of its own would be cut too. No sound file may be left behind after a
    // mistake.
    std::string Mistake(const std::string& recipe) {
        Write("wrong.json", recipe);
        try {
            content::RenderSound(folder / "wrong.json", folder / "wrong.ogg");
        } catch (const base::BadData& mistake) {
            EXPECT_FALSE(std::filesystem::exists(folder / "wrong.ogg"));
            return std::filesystem::path(mistake.what()).filename();
        }
        return "none";
    }

    // Waves a second between two moments.
    static double Pitch(const std::vector<float>& sound, double from, double to) {
        int waves = 0;
        // Counts the steps from below zero to zero or above, one for each wave. Starting one
        // sample late keeps i - 1 valid when from is 0. A single wave more or less shifts the
        // result by 1 / (to - from), so 0.35 seconds are only good to about 3 Hz, and the tests
        // allow more for short notes.
        for (size_t i = size_t(from * Rate) + 1; i < size_t(to * Rate); i++) waves += sound[i - 1] < 0 && sound[i] >= 0;
        return waves / (to - from);
    }

    Scene scene;
    // The process number keeps test programs that run at the same time out of each other's files.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("mossgate_recipes_" + std::to_string(getpid()));
};

TEST_F(AudioRecipes, NotesSoundAtTheirTimeAndPitch) {
    // Letters, a held note, two in one step, and a step of the chord.
    const auto sound = Render(R"({"chords": "F", "parts": [{"play": "pipe", "notes": "A4 - (C5 E5) 5"}]})");
    // A step lasts a second here: A4 is held through the first two, C5 and E5 share the third with
    // half a second each, and the chord's note fills the fourth. The windows stay clear of the
    // borders, where two notes could mix.
    EXPECT_NEAR(Pitch(sound, 0.1, 1.9), 440, 1);
    EXPECT_NEAR(Pitch(sound, 2.1, 2.45), 523.3, 4);
    EXPECT_NEAR(Pitch(sound, 2.6, 2.95), 659.3, 4);
    EXPECT_NEAR(Pitch(sound, 3.1, 3.9), 523.3, 2) << "the fifth above F";
}

TEST_F(AudioRecipes, APartSpreadsAroundItsOwnMiddle) {
    // The two pairs lie three octaves apart and must give the same ratio, so the place of a note
    // depends on its distance from the part's middle and not on how high it is.
    for (const char* notes : {"C3 C4", "C6 C7"}) {
        const auto left =
            Render(R"({"parts": [{"play": "pipe", "spread": 1, "notes": ")" + std::string(notes) + "\"}]}");
        const auto loudest = [&](double from) {
            // The window starts 0.1 seconds into a note and ends before the next, so neither the
            // start nor the change of notes counts.
            return *std::max_element(left.begin() + ptrdiff_t(from * Rate),
                                     left.begin() + ptrdiff_t((from + 0.8) * Rate));
        };
        // A quarter of the way to each side.
        EXPECT_NEAR(loudest(1.1) / loudest(0.1), std::tan(std::numbers::pi * 3 / 16), 0.03) << notes;
    }
}

TEST_F(AudioRecipes, LoopsHaveNoSeam) {
    // The tone does not fit the loop, and rings on where it starts again.
    const auto sound =
        Render(R"({"loop": true, "length": 0.731, "parts": [{"play": "pipe", "notes": "A4", "step": 0.731}]})", 1);
    float jump = 0, loudest = 0;
    for (size_t i = 1; i < sound.size(); i++) {
        jump = std::max(jump, std::abs(sound[i] - sound[i - 1]));
        loudest = std::max(loudest, std::abs(sound[i]));
    }
    // A clean sine moves by at most 2π * 440 / Rate of its peak from one sample to the next. A
    // broken seam would stand out far above that.
    EXPECT_LT(jump, loudest * 0.15);
}

TEST_F(AudioRecipes, StreamedMusicIsTheSameInEveryLap) {
    // Clips up to that length are kept whole. Should the limit ever reach 10 seconds, this recipe
    // would no longer be streamed, and the build stops here instead of testing the wrong thing.
    static_assert(AudioClip::LongestKept < 10);
    const auto sound =
        Render(R"({"loop": true, "length": 10, "parts": [{"play": "pipe", "notes": "A4 E5", "step": 5}]})", 11);
    EXPECT_NEAR(Pitch(sound, 1, 4), 440, 1);
    EXPECT_NEAR(Pitch(sound, 6, 9), 659.3, 1);
    const auto lap = sound.begin() + 10 * Rate;
    // 21 seconds are heard, and all from the tenth on is compared with the beginning. That covers
    // the second lap and the first second of the third, sample for sample.
    EXPECT_TRUE(std::equal(lap, sound.end(), sound.begin()));
}

TEST_F(AudioRecipes, SoundsAreEquallyLoudAndEndInSilence) {
    const auto energy = [](const std::vector<float>& sound) {
        double sum = 0;
        for (float sample : sound) sum += double(sample) * sample;
        return sum;
    };
    const auto one = Render(R"({"parts": [{"play": "pipe", "notes": "A4", "step": 0.2}]})");
    const auto quiet = Render(R"({"parts": [{"play": "pipe", "notes": "A4", "step": 0.2, "volume": -30}]})");
    // The quiet recipe differs only by its volume of -30, yet must come out with the same energy,
    // because the whole sound is brought to a common loudness after its parts are mixed.
    EXPECT_NEAR(energy(one) / energy(quiet), 1, 0.05);
    EXPECT_LT(std::abs(one.front()), 0.01);
    EXPECT_LT(std::abs(one.back()), 0.001);
    // A click can't be as loud as that without breaking; it stays whole.
    for (float sample : Render(R"({"parts": [{"play": "click", "notes": "A5"}]})")) EXPECT_LT(std::abs(sample), 0.95);
}

TEST_F(AudioRecipes, TheSameRecipeGivesTheSameFile) {
    const std::string recipe = R"({"song": "A", "chords": "C Am", "parts": [{"play": "pipe", "notes": "* a b c"}]})";
    Render(recipe);
    const auto first = base::ReadFile(folder / "sound.ogg");
    Render(recipe);
    EXPECT_EQ(first, base::ReadFile(folder / "sound.ogg"));
    // The inputs are the recipe itself and then the one instrument it plays, in this order. The
    // click lies in the same folder but is not used, so it must be absent. The instrument is
    // compared as a file, because its path may be spelled differently.
    EXPECT_THAT(content::SoundInputs(folder / "sound.json"),
                testing::ElementsAre(folder / "sound.json", testing::Truly([&](const auto& file) {
                                         return std::filesystem::equivalent(file, folder / "instruments/pipe.json");
                                     })));
}

TEST_F(AudioRecipes, MistakesAreToldWithTheirLine) {
    // The line in each message is where the faulty value stands, not where its part begins: "H4"
    // is on the third line of its recipe. In the case with five notes, the single chord gives a
    // section of 4 beats, and the fifth note ends at beat 5.
    const std::pair<const char*, const char*> cases[] = {
        {"{\n\"parts\": [\n{\"play\": \"pipe\", \"notes\": \"A4 H4\"}]}", "wrong.json:3: \"H4\" is no note"},
        {"{\n\"parts\": [{\"play\": \"pipe\",\n\"notes\": \"A4\",\n\"volme\": 3\n}]}",
         "wrong.json:4: \"volme\" is no field that is known here"},
        {"{\"parts\": [{\"play\":\n\"tuba\", \"notes\": \"A4\"}]}", "wrong.json:2: there is no instrument \"tuba\""},
        {"{\"parts\": [{\"play\": \"pipe\",\n\"notes\": \"A4 | A4 A4 A4 | A4\"}]}",
         "wrong.json:2: the bar that ends at beat 1 has 1 beats, not 4"},
        {"{\"chords\": \"C\",\n\"parts\": [{\"play\": \"pipe\", \"notes\": \"1 3 5 1 3\"}]}",
         "wrong.json:2: these notes end at beat 5, but the section has only 4"},
        {"{\"parts\": [{\"play\": \"pipe\", \"notes\": \"(A4 B4\"}]}", "wrong.json:1: a \"(\" without its \")\""},
        {"{\"parts\": [{\"play\": \"pipe\", \"notes\": \"3\"}]}",
         "wrong.json:1: this needs \"chords\" beside the notes"},
        {"{\"loop\": true, \"parts\": [{\"play\": \"pipe\", \"notes\": \"A4\"}]}",
         "wrong.json:1: a loop needs \"chords\" or a \"length\" in beats"},
        {"{\"parts\": [{\"play\": \"pipe\", \"notes\": \". .\"}]}", "wrong.json:1: this makes no sound"},
    };
    for (const auto& [recipe, mistake] : cases) EXPECT_EQ(Mistake(recipe), mistake) << recipe;
    // Only the beginning is compared, so the wording after it stays free.
    EXPECT_THAT(Mistake("{\n\"parts\": [}"), testing::StartsWith("wrong.json:2: this is no JSON"));
}

// A sound that no screen lists, or that two do, could not be played there.
TEST(AudioContent, EverySoundIsInOneScreensList) {
    // Counts for each sound, by its file name without the ending, how many lists name it. The
    // folders are relative, so the test has to run from the directory that holds content.
    std::map<std::string, int> lists;
    for (const char* folder : {"content/sounds", "content/music"}) {
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            if (file.is_regular_file()) lists[file.path().stem()] = 0;
        }
    }
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/settings")) {
        if (!file.path().string().ends_with("ContextSettings.json")) continue;
        const base::Json context = base::ReadJson(file.path());
        for (const auto& clip : context.at("Clips")) {
            // An unknown clip ends the test here.
            ASSERT_TRUE(lists.contains(clip.at("Clip"))) << file.path() << " lists " << clip;
            EXPECT_EQ(++lists[clip.at("Id")], 1) << clip;
        }
    }
    // A sound that no list named still has the 0 it started with and fails here.
    for (const auto& [sound, count] : lists) EXPECT_EQ(count, 1) << sound;
}

}  // namespace

}  // namespace engine
