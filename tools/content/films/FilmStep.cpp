/*
 * Plans one task for each SVG below the films folder, which turns it into an MP4 with moving
 * pictures and a tune. The task fills in the colours once. Shoot then draws the whole SVG again
 * for each picture, with the data-turn and data-drift attributes replaced by transforms for that
 * moment, so no picture depends on the one before.
 */
#include "content/Files.h"
#include "content/Step.h"
#include "content/art/Svg.h"
#include "content/films/Mp4Writer.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>
#include <optional>
#include <sstream>

namespace content {

namespace {

// The span runs from the attribute's name to just after its closing quote, so that it can be
// replaced as a whole.
struct FilmAttribute {
    size_t begin = 0, end = 0;
    std::vector<double> numbers;
};

std::optional<FilmAttribute> FindAttribute(const std::string& svg, const std::string& name) {
    const size_t begin = svg.find(name + "=\"");
    if (begin == std::string::npos) return std::nullopt;
    const size_t value = begin + name.size() + 2, end = svg.find('"', value);
    if (end == std::string::npos) return std::nullopt;
    FilmAttribute attribute{begin, end + 1, {}};
    std::istringstream text(svg.substr(value, end - value));
    for (double number; text >> number;) attribute.numbers.push_back(number);
    return attribute;
}

// The drawing as it stands after so many seconds.
std::string AtTime(std::string svg, double seconds) {
    // Each replacement removes the attribute it found, so the loop ends when none is left.
    while (auto turn = FindAttribute(svg, "data-turn")) {
        // Missing numbers become 0. The first is degrees a second, the others the centre: "6 50
        // 50" after 5 seconds becomes rotate(30 50 50).
        turn->numbers.resize(3);
        const auto& by = turn->numbers;
        svg.replace(turn->begin, turn->end - turn->begin,
                    fmt::format("transform=\"rotate({} {} {})\"", by[0] * seconds, by[1], by[2]));
    }
    while (auto drift = FindAttribute(svg, "data-drift")) {
        // Points a second to the right and down: "10 -4" after half a second becomes translate(5
        // -2).
        drift->numbers.resize(2);
        const auto& by = drift->numbers;
        svg.replace(drift->begin, drift->end - drift->begin,
                    fmt::format("transform=\"translate({} {})\"", by[0] * seconds, by[1] * seconds));
    }
    return svg;
}

// A music box plays the notes, evenly over the whole film. They count in semitones from the C above middle C.
std::vector<float> PlayTune(const std::vector<double>& notes, double seconds) {
    constexpr double rate = Mp4Writer::SamplesASecond, ringing = 1.2, loudness = 0.16;
    std::vector<float> samples(size_t(seconds * rate));
    for (size_t note = 0; note < notes.size(); note++) {
        // Four notes in 8 seconds start at 0, 2, 4 and 6 seconds. Without notes the loop never
        // runs and the film is silent.
        const size_t start = samples.size() * note / notes.size();
        // 0 is 523.25 Hz, and 12 semitones double it to 1046.5 Hz.
        const double speed = 2 * std::numbers::pi * 523.25 * std::exp2(notes[note] / 12);
        for (size_t i = 0; i < size_t(ringing * rate) && start + i < samples.size(); i++) {
            // The note swells within 2.5 milliseconds, as a sudden start would click, and then
            // fades. After 1.2 seconds about 0.25 percent is left, so stopping there is not heard.
            const double time = double(i) / rate, swell = std::min(1.0, time * 400) * std::exp(-5 * time);
            // Notes that still ring are added together. The second tone lies two octaves higher
            // and gives the bright sound.
            samples[start + i] += float(loudness * swell * (std::sin(speed * time) + std::sin(4 * speed * time) / 6));
        }
    }
    return samples;
}

void Shoot(const std::string& svg, const std::filesystem::path& source, const std::filesystem::path& film) {
    const auto length = FindAttribute(svg, "data-seconds"), tune = FindAttribute(svg, "data-tune");
    if (!length || length->numbers.empty()) throw Mistake(source, 1, "a film needs data-seconds");
    const double seconds = length->numbers[0];

    // The first picture is drawn ahead of the loop because the writer needs the size before it can
    // start.
    const Picture first = Draw(AtTime(svg, 0), {}, source);
    std::filesystem::create_directories(film.parent_path());
    Mp4Writer writer(film, first.width, first.height);
    // The sound can go in before the pictures, since the writer sorts both tracks by time.
    writer.AddSound(PlayTune(tune ? tune->numbers : std::vector<double>(), seconds));
    for (int i = 0; i < seconds * Mp4Writer::PicturesASecond; i++) {
        const Picture picture = Draw(AtTime(svg, double(i) / Mp4Writer::PicturesASecond), {}, source);
        // Draw trims empty edges, so a drawing without a full background would change its size as
        // things move, and the encoder takes only one size.
        if (picture.pixels.width != first.width || picture.pixels.height != first.height) {
            throw Mistake(source, 0, "a film must be painted up to its edges");
        }
        writer.AddPicture(picture.pixels);
    }
    writer.Finish();
}

}  // namespace

// Drawings that move: content/films/NAME.svg becomes pictures/NAME.mp4, which the server hands out.
class FilmStep : public Step {
public:
    std::string Name() const override { return "films"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        const auto palette = folders.content / "art" / "palette.json", films = folders.content / "films";
        std::vector<Task> tasks;
        for (const auto& file : FilesBelow(films, ".svg")) {
            const std::string place = "pictures" / file.lexically_relative(films).replace_extension(".mp4");
            // Captures copies, because the task runs after Plan has returned and its local
            // variables are gone.
            const auto shoot = [=](Output& output) {
                const std::string svg = Colour(ReadFile(file), ReadPalette(palette), file, output);
                // Colour reports mistakes without throwing, so they are looked for here, before
                // the slow drawing starts.
                if (!output.Mistakes().empty()) return;
                Shoot(svg, file, output.PathOf(place));
                output.PublishWritten(place);
            };
            tasks.push_back({file.string(), {file, palette}, {}, {}, "", shoot, true});
        }
        return tasks;
    }
};

static const Register<FilmStep> films;

}  // namespace content
