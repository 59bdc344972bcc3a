/*
 * Turns a written recipe into a stereo mix. The constructor does the reading: it loads the file,
 * lays the song's sections one after another in beats, and spreads the notes of the parts over
 * them; rendering starts from that result and leaves it unchanged. Render() plays the parts one by
 * one, gathers a dry sum and a second one for the reverb, and masters the two together. Notes stay
 * in beats until Play() turns them into seconds. A loop has its full length from the start and
 * folds back what rings past its end, while other sounds grow as notes come.
 */
#include "content/sound/Recipe.h"

#include "content/sound/Effects.h"
#include "content/sound/Master.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <ranges>
#include <set>
#include <sstream>

namespace content {
namespace {

// Music lies under the effects.
constexpr double MusicLoudness = -20;
constexpr double EffectLoudness = -13;
// So much of a loop's end runs through the effects again before its start: all that can still ring.
constexpr double LeadIn = 5;

std::vector<std::string> Words(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

// Whether the field's name lists the section: "A B2".
bool Names(const std::string& field, const std::string& section) {
    const std::vector<std::string> words = Words(field);
    return std::find(words.begin(), words.end(), section) != words.end();
}

// What a field says for one section: the field itself, or that one of its own that names the section.
const Node* ForSection(const Node& field, const std::string& section) {
    if (field.GetKind() != Node::Kind::Fields) return &field;
    // Looked up again through Find(), because a field has to be asked for to count as known to
    // RefuseUnknown().
    for (const auto& [name, value] : field.Fields())
        if (Names(name, section)) return field.Find(name);
    return nullptr;
}

// The instruments lie in a folder of their own in content/sounds; a recipe may be anywhere below or beside it.
std::filesystem::path FindInstrument(const std::filesystem::path& recipe, const Node& name) {
    std::filesystem::path folder = std::filesystem::absolute(recipe).parent_path();
    while (true) {
        // From below content/sounds the first place fits, from a folder beside it the second. The
        // climb ends at the root, which is its own parent.
        for (const char* place : {"instruments", "sounds/instruments"}) {
            const std::filesystem::path file = folder / place / (name.AsText() + ".json");
            if (std::filesystem::exists(file)) return file.lexically_proximate(std::filesystem::current_path());
        }
        if (folder == folder.parent_path()) name.Fail(fmt::format("there is no instrument \"{}\"", name.AsText()));
        folder = folder.parent_path();
    }
}

void Add(Stereo& sum, const Stereo& sound, double gain) {
    if (sum.Size() < sound.Size()) sum.Resize(sound.Size());
    for (size_t i = 0; i < sound.Size(); ++i) {
        sum.left[i] += float(gain * sound.left[i]);
        sum.right[i] += float(gain * sound.right[i]);
    }
}

// Runs an effect over a loop so that its start already hears the end.
template <class Call>
void RunAsRing(Stereo& sound, bool loop, Call&& call) {
    if (!loop) return call(sound, size_t{0});
    const size_t size = sound.Size(), lead = Samples(LeadIn);
    Stereo ring(lead + size);
    for (size_t i = 0; i < ring.Size(); ++i) {
        // Sample 0 of the sound lands at `lead`, with the loop's end before it. Adding a multiple
        // of the size that is above `lead` keeps the unsigned subtraction from wrapping, even for
        // a loop shorter than the lead: with size 3 and lead 7, i = 0 reads (0 + 9 - 7) % 3 = 2
        // and i = 7 reads 0. The size must not be 0.
        const size_t from = (i + size * (lead / size + 1) - lead) % size;
        ring.left[i] = sound.left[from];
        ring.right[i] = sound.right[from];
    }
    call(ring, lead);
    std::copy_n(ring.left.begin() + ptrdiff_t(lead), size, sound.left.begin());
    std::copy_n(ring.right.begin() + ptrdiff_t(lead), size, sound.right.begin());
}

}  // namespace

// _files is declared before _root, since Load() fills it while _root is being made. The parts keep
// pointers into _root, so it must stay where it is.
Recipe::Recipe(const std::filesystem::path& file)
    : _root(Load(file)),
      _tempo(_root.Number("tempo", 60)),
      _bar(_root.Number("bar", 4)),
      _swing(_root.Number("swing", 0)),
      _length(_root.Number("length", 0)),
      _volume(_root.Number("volume", 0)),
      _loop(_root.Bool("loop", false)),
      _music(_root.Find("song") != nullptr) {
    _room = _root.Number("room", _music ? 1.6 : 0.7);
    _human = _root.Number("human", _music ? 1 : 0);
    if (_tempo <= 0 || _bar <= 0) _root.Fail("tempo and bar must be above 0");
    // The sections come first, as the parts spread their notes over them. RefuseUnknown() comes
    // after both, or it would refuse fields that are still to be asked for.
    ReadSong();
    for (const Node& part : _root.Get("parts").Items()) _parts.push_back(ReadPart(part));
    _root.RefuseUnknown();
    // Place() takes positions modulo the loop's size, so a length of 0 must not get through.
    if (_loop && LoopSeconds() <= 0) _root.Fail("a loop needs \"chords\" or a \"length\" in beats");
}

Node Recipe::Load(const std::filesystem::path& file) {
    _files = {file};
    Node recipe = Node::Load(file);
    const Node* same = recipe.Find("same");
    if (!same) return recipe;
    _files.push_back(file.parent_path() / (same->AsText() + ".json"));
    if (!std::filesystem::exists(_files.back())) same->Fail(fmt::format("there is no sound \"{}\"", same->AsText()));
    // Nothing but "same" has been asked for yet, so another field beside it is refused. The
    // reference is followed once, not from file to file.
    recipe.RefuseUnknown();
    return Node::Load(_files.back());
}

std::vector<std::filesystem::path> Recipe::Files() const {
    std::set<std::filesystem::path> instruments;
    for (const Part& part : _parts) instruments.insert(part.file);
    std::vector<std::filesystem::path> files = _files;
    files.insert(files.end(), instruments.begin(), instruments.end());
    return files;
}

void Recipe::ReadSong() {
    double start = 0;
    for (const std::string& name : Words(_root.Text("song", "all"))) {
        _sections.push_back(ReadSection(name, start));
        start += _sections.back().length;
    }
}

Recipe::Section Recipe::ReadSection(const std::string& name, double start) const {
    Section section{name, start, _length, {}};
    const Node* all = _root.Find("chords");
    if (!all) return section;
    const Node* chords = ForSection(*all, name);
    if (!chords) all->Fail(fmt::format("the song's section \"{}\" has no chords", name));
    section.length = ReadChords(*chords, _bar, section.chords);
    return section;
}

Recipe::Part Recipe::ReadPart(const Node& recipe) const {
    Part part;
    part.recipe = &recipe;
    part.file = FindInstrument(_files.back(), recipe.Get("play"));
    part.volume = recipe.Number("volume", 0);
    part.pan = recipe.Number("pan", 0);
    part.spread = recipe.Number("spread", 0);
    // Below 0 stands for the instrument's own value, which Render() asks for.
    part.wet = recipe.Number("wet", -1);
    part.stretch = recipe.Number("stretch", 1);
    part.bright = recipe.Number("bright", 0);
    part.slide = recipe.Number("slide", 0);
    part.at = recipe.Number("at", 0);
    part.strum = recipe.Number("strum", 0);
    part.chorus = recipe.Number("chorus", 0);
    part.drive = recipe.Number("drive", 0);
    part.low = recipe.Number("low", 0);
    part.high = recipe.Number("high", 0);
    part.echo = recipe.Numbers("echo", {0, 0.4, -12});
    ReadPartNotes(part);
    if (const double count = recipe.Number("scatter", 0); count > 0) Scatter(part, count);
    recipe.RefuseUnknown();
    return part;
}

void Recipe::ReadPartNotes(Part& part) const {
    const Node& notes = part.recipe->Get("notes");
    Reading reading;
    reading.step = part.recipe->Number("step", 1);
    reading.bar = _bar;
    if (const Node* around = part.recipe->Find("around")) reading.around = ReadPitch(around->AsText(), *around);
    for (const Section& section : _sections) {
        const Node* line = ForSection(notes, section.name);
        if (!line) continue;
        reading.chords = &section.chords;
        reading.start = 0;
        std::vector<Note> read;
        // A pattern that is shorter than its section goes on from its start, over the chords of that time.
        do {
            // A pattern has to fill its section a whole number of times: 4 beats in a section of
            // 16 are read at 0, 4, 8 and 12, while 6 beats would end at 18 in the third round and
            // fail. A section of length 0 reads its pattern once.
            const double end = ReadNotes(*line, reading, read);
            if (section.length > 0 && end > section.length + 1e-6)
                line->Fail(
                    fmt::format("these notes end at beat {:g}, but the section has only {:g}", end, section.length));
            // A pattern of loudness marks alone takes no time and would be read forever.
            if (end <= reading.start) break;
            reading.start = end;
        } while (reading.start < section.length - 1e-6);
        for (Note& note : read) {
            // Up to here the beats count from the section's start, as those of its chords do.
            note.start += section.start;
            part.notes.push_back(note);
        }
    }
    if (notes.GetKind() == Node::Kind::Fields)
        for (const auto& [name, value] : notes.Fields())
            if (std::none_of(_sections.begin(), _sections.end(),
                             [&](const auto& one) { return Names(name, one.name); }))
                value.Fail(fmt::format("the song has no section \"{}\"", name));
}

// Plays the written notes at random times instead, so many in all: rain, glitter, leaves.
void Recipe::Scatter(Part& part, double count) const {
    if (part.notes.empty() || _length <= 0)
        part.recipe->Fail("scattered notes need notes and a \"length\" of the recipe");
    const std::vector<Note> written = std::move(part.notes);
    part.notes.clear();
    Random random(uint32_t(count) + 7);
    for (int i = 0; i < int(count); ++i) {
        const auto pick = size_t((0.5 + 0.4999 * random.Next()) * double(written.size()));
        Note note = written[pick];
        // With Next() between -1 and 1, a note moves within a slot of its own, which keeps the
        // notes spread and in order: for 60 beats and a count of 120, number 10 falls between
        // beats 5 and 5.5.
        note.start = _length * (i + 0.5 + 0.5 * random.Next()) / count;
        note.level += 5 * random.Next() - 3;
        part.notes.push_back(note);
    }
}

// Swing keeps the beats and delays what lies between them.
double Recipe::ToSeconds(double beat) const {
    // The half beat moves to 0.5 + swing and both halves are stretched to fit: at swing 0.1, beat
    // 2.25 becomes 2.3 and 2.5 becomes 2.6, while 3 stays. The 1e-9 counts a beat that rounding
    // left just below a whole number as whole, and max() then keeps its fraction from being
    // negative.
    const double whole = std::floor(beat + 1e-9), middle = 0.5 + _swing;
    const double part = std::max(0.0, beat - whole);
    const double swung = part < 0.5 ? part * 2 * middle : middle + (part - 0.5) * 2 * (1 - middle);
    return (whole + swung) * 60 / _tempo;
}

double Recipe::LoopSeconds() const { return (_sections.back().start + _sections.back().length) * 60 / _tempo; }

Stereo Recipe::Render() const {
    Stereo sum, room;
    uint32_t seed = 1;
    for (const Part& part : _parts) {
        // Play() counts the seed up by one per note, so steps of 1000 keep parts of up to that
        // many notes from sharing tone seeds.
        const Stereo sound = Play(part, seed += 1000);
        Add(sum, sound, 1);
        Add(room, sound, part.wet < 0 ? Instrument(part.file).Wet() : part.wet);
    }
    if (sum.Size() == 0) _root.Fail("this makes no sound");
    if (!_loop) room.Resize(room.Size() + Samples(_room));
    RunAsRing(room, _loop, [&](Stereo& sound, size_t) { Reverb(sound, _room); });
    Add(sum, room, 1);
    RunAsRing(sum, _loop, [](Stereo& sound, size_t) { PassFilter(sound, Filter::Pass::High, 32); });
    // `volume` shifts the loudness that is asked for: an effect with volume 2 passes -11. A loop
    // is not trimmed afterwards, because its length must stay that of its beats.
    Master(sum, (_music ? MusicLoudness : EffectLoudness) + _volume, !_music, _loop);
    if (!_loop) TrimEnds(sum);
    return sum;
}

std::string Recipe::Balance() const {
    std::string lines;
    for (const Part& part : _parts) {
        const Stereo sound = Play(part, 1);
        lines += fmt::format("{:>12}  {:6.1f}  loudest {:6.1f}\n", part.file.stem().string(), Loudness(sound, false),
                             Loudness(sound, true));
    }
    return lines;
}

Stereo Recipe::Play(const Part& part, uint32_t seed) const {
    const Instrument instrument(part.file);
    const auto pitchOf = [&](const Note& note) {
        return note.pitch == Note::OwnPitch ? instrument.OwnPitch() : note.pitch;
    };
    Stereo sound(_loop ? Samples(LoopSeconds()) : 0);
    if (part.notes.empty()) return sound;
    const auto [lowest, highest] = std::ranges::minmax(part.notes | std::views::transform(pitchOf));
    Random random(seed);
    double chordStart = -1, late = 0;
    for (const Note& note : part.notes) {
        Tone tone;
        const double pitch = pitchOf(note);
        const double start = ToSeconds(note.start);
        tone.hertz = 440 * std::exp2((pitch - 69) / 12);
        // Taken between two swung times, so that a note's end is delayed like the beat it falls
        // on.
        tone.length = ToSeconds(note.start + note.length) - start;
        tone.level = note.level + _human * random.Next();
        tone.stretch = part.stretch;
        tone.bright = part.bright;
        tone.slide = part.slide;
        tone.seed = ++seed;
        // The notes of a chord belong to one hand; it strums them from low to high.
        late = note.start == chordStart ? late + part.strum : 0.004 * _human * (random.Next() + random.Next());
        // Notes of one sign share exactly the same start, which is how a chord is told. Layout()
        // returns its pitches sorted, so "*" strums upwards; joined notes such as C6+E6 follow in
        // the order written.
        chordStart = note.start;
        // With a positive spread higher notes go right, measured from the middle of the part's
        // range: at spread 1 and notes from 48 to 72, the outermost move by 0.5.
        const double pan = part.pan + part.spread * (pitch - (lowest + highest) / 2) / 24;
        Place(part, instrument.Play(tone), start + part.at + late, pan, sound);
    }
    RunEffects(part, sound);
    return sound;
}

void Recipe::Place(const Part& part, const std::vector<float>& note, double seconds, double pan, Stereo& sound) const {
    // Equal power: the middle gives pi/4 and a factor of 1 on both sides, the far left sqrt(2) and
    // 0.
    const double angle = (std::clamp(pan, -1.0, 1.0) + 1) * std::numbers::pi / 4;
    const auto left = float(Gain(part.volume) * std::cos(angle) * std::numbers::sqrt2);
    const auto right = float(Gain(part.volume) * std::sin(angle) * std::numbers::sqrt2);
    // A note may come in before 0. A loop then starts it near its end, -0.003 s in a loop of 10 s
    // being 9.997 s; other sounds start it at 0.
    size_t at = Samples(std::max(0.0, seconds + (_loop && seconds < 0 ? LoopSeconds() : 0)));
    if (!_loop && sound.Size() < at + note.size()) sound.Resize(at + note.size());
    for (float sample : note) {
        // What rings past the end of a loop is heard at its start.
        if (_loop && at >= sound.Size()) at %= sound.Size();
        sound.left[at] += left * sample;
        sound.right[at] += right * sample;
        ++at;
    }
}

void Recipe::RunEffects(const Part& part, Stereo& sound) const {
    if (sound.Size() == 0) return;
    if (part.drive > 0) Drive(sound, part.drive);
    RunAsRing(sound, _loop, [&](Stereo& ring, size_t first) {
        if (part.high > 0) PassFilter(ring, Filter::Pass::High, part.high);
        if (part.low > 0) PassFilter(ring, Filter::Pass::Low, part.low);
        if (part.chorus > 0) Chorus(ring, part.chorus, first, ring.Size() - first);
        if (part.echo[0] > 0) {
            // Room for six delays: half a beat at tempo 120 adds 1.5 s. A loop must not grow, and
            // its lead already brings in the earlier echoes.
            if (!_loop) ring.Resize(ring.Size() + Samples(6 * part.echo[0] * 60 / _tempo));
            Echo(ring, part.echo[0] * 60 / _tempo, part.echo[1], Gain(part.echo[2]));
        }
    });
}

}  // namespace content
