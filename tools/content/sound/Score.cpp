/*
 * Turns lines of notes and chords into lists with their beats. Grid cuts a line into signs and
 * hands them to a callback with their time and length; the callback says whether a sign took time,
 * so a loudness mark on its own uses up no step. For notes the callback leads to a NoteReader,
 * which lives through all lines of one ReadNotes() call and looks chords up by time. ReadChords()
 * must therefore have filled the chord list before notes that refer to chords are read.
 */
#include "content/sound/Score.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <optional>

namespace content {
namespace {

// Semitones above C of a letter with its sharps and flats, taken off the front of the text.
std::optional<int> TakeLetter(std::string_view& text) {
    static constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};  // A to G
    if (text.empty() || text[0] < 'A' || text[0] > 'G') return std::nullopt;
    int pitch = steps[text[0] - 'A'];
    text.remove_prefix(1);
    // The result is not folded into 0 to 11: Cb gives -1 and B# gives 12. That puts Cb4 at 59,
    // just below C4; Chord::Parse() folds for itself.
    for (; !text.empty() && (text[0] == '#' || text[0] == 'b'); text.remove_prefix(1)) pitch += text[0] == '#' ? 1 : -1;
    return pitch;
}

// Stops taking digits once the number has reached 100, so it cannot overflow and is at most 999.
// Digits beyond that stay in the text, where the callers refuse them. Without a digit in front the
// text is left untouched.
std::optional<int> TakeNumber(std::string_view& text) {
    if (text.empty() || !std::isdigit(static_cast<unsigned char>(text[0]))) return std::nullopt;
    int number = 0;
    for (; !text.empty() && std::isdigit(static_cast<unsigned char>(text[0])) && number < 100; text.remove_prefix(1))
        number = number * 10 + (text[0] - '0');
    return number;
}

// Splits a line into its signs and calls back for each with the time that it gets. Brackets share one step.
class Grid {
public:
    Grid(const Node& where, double step, double bar) : _where(where), _step(step), _bar(bar) {}

    // Times count from the start of this line, and the return value is where the line ends. The
    // callback returns whether its sign took time; if not, the next sign gets the same time.
    template <class Call>
    double Read(const std::string& text, Call&& call) {
        size_t at = 0;
        double time = _time;
        while (at < text.size()) {
            if (std::isspace(static_cast<unsigned char>(text[at]))) {
                ++at;
            } else if (text[at] == '|') {
                CheckBar(time);
                ++at;
            } else {
                const std::string sign = Take(text, at);
                if (Share(sign, time, _step, call)) time += _step;
            }
        }
        return _time = time;
    }

private:
    void CheckBar(double time) {
        // A "|" at the start of a line or right after another closes nothing and passes. With 4
        // beats to a bar and a step of 1, "C D E |" fails at beat 3. The tolerance is for steps
        // such as thirds, which do not add up exactly.
        const double full = time - _barStart;
        if (full > 1e-6 && std::abs(full - _bar) > 1e-6)
            _where.Fail(fmt::format("the bar that ends at beat {:g} has {:g} beats, not {:g}", time, full, _bar));
        _barStart = time;
    }

    // Leaves `at` just behind the sign. Spaces inside brackets do not end it, so "(A (B C))" comes
    // out whole and Share() takes it apart one level at a time.
    std::string Take(const std::string& text, size_t& at) const {
        const size_t from = at;
        int depth = 0;
        for (; at < text.size(); ++at) {
            if (text[at] == '(') ++depth;
            if (text[at] == ')' && --depth < 0) _where.Fail("a \")\" without its \"(\"");
            if (depth == 0 && (std::isspace(static_cast<unsigned char>(text[at])) || text[at] == '|')) break;
        }
        if (depth > 0) _where.Fail("a \"(\" without its \")\"");
        return text.substr(from, at - from);
    }

    // Whether the sign took time.
    template <class Call>
    bool Share(const std::string& sign, double time, double length, Call& call) const {
        // A bracket divides its length evenly, and brackets within it divide their share again:
        // over one beat, "(A (B C))" gives A half a beat and B and C a quarter each. Empty
        // brackets are a step of silence.
        if (sign[0] != '(') return call(sign, time, length);
        if (sign.back() != ')') _where.Fail(fmt::format("\"{}\" does not end with its \")\"", sign));
        std::vector<std::string> inner;
        const std::string text = sign.substr(1, sign.size() - 2);
        for (size_t at = 0; at < text.size();)
            if (std::isspace(static_cast<unsigned char>(text[at])))
                ++at;
            else
                inner.push_back(Take(text, at));
        for (size_t i = 0; i < inner.size(); ++i) {
            const double share = length / double(inner.size());
            Share(inner[i], time + share * double(i), share, call);
        }
        return true;
    }

    const Node& _where;
    double _step;
    double _bar;
    double _time = 0;
    double _barStart = 0;
};

// Calls back for the text, or for each text of a list, so that every line of notes has its own place in errors.
template <class Call>
void EachLine(const Node& text, Call&& call) {
    if (text.GetKind() != Node::Kind::List) return call(text);
    for (const Node& line : text.Items()) call(line);
}

// Reads the notes of one part and keeps what goes on from sign to sign: octave, loudness, the last notes.
class NoteReader {
public:
    NoteReader(const Reading& reading, std::vector<Note>& notes) : _reading(reading), _notes(notes) {}

    bool Read(const Node& where, std::string_view sign, double time, double length) {
        static const std::map<std::string_view, double> marks = {{"pp", -14}, {"p", -9}, {"mp", -4},
                                                                 {"mf", 0},   {"f", 4},  {"ff", 8}};
        if (const auto mark = marks.find(sign); mark != marks.end()) {
            _level = mark->second;
            return false;
        }
        if (sign == "-") {
            // Lengthens all notes of the last sign up to the end of this one. After "(A B)" with a
            // step of 1, B starts at 0.5, and a "-" makes it 1.5 beats long. After a "." there are
            // no such notes, so the silence goes on.
            for (size_t i = _last; i < _notes.size(); ++i) _notes[i].length = time + length - _notes[i].start;
            return true;
        }
        _last = _notes.size();
        if (sign == ".") return true;

        const std::string whole(sign);
        double level = _level;
        // Accents add up and hold for this sign alone, while marks such as "f" stay: "E!?" is 2 dB
        // softer than the level in force. One character is always left, so a bare "!" is refused
        // as no note.
        for (; sign.size() > 1 && (sign.back() == '!' || sign.back() == '?'); sign.remove_suffix(1))
            level += sign.back() == '!' ? 4 : -6;
        while (true) {
            // Takes one pitch off the front of the sign and leaves the rest, so "C6+E6" goes round
            // twice with the same time and level. A "+" at the end leaves nothing to read and
            // fails there.
            AddPitches(where, whole, sign, {time, length, Note::OwnPitch, level});
            if (sign.empty()) return true;
            if (sign[0] != '+') where.Fail(fmt::format("\"{}\" is no note", whole));
            sign.remove_prefix(1);
        }
    }

private:
    void AddPitches(const Node& where, const std::string& whole, std::string_view& sign, Note note) {
        if (const auto letter = TakeLetter(sign)) {
            const bool below = sign.substr(0, 1) == "-";
            std::string_view digits = sign.substr(below);
            // The octave holds for later letters too: in "C5 E G", E is 76 and G is 79. A "-"
            // belongs to the octave only if a digit follows; otherwise it stays in the sign and
            // Read() refuses it.
            if (const auto octave = TakeNumber(digits)) {
                _octave = below ? -*octave : *octave;
                sign = digits;
            }
            note.pitch = 12 * (_octave + 1) + *letter;
            _notes.push_back(note);
        } else if (const auto degree = TakeNumber(sign)) {
            const Chord& chord = ChordAt(where, note.start);
            if (*degree == 0) where.Fail("the steps of a chord count from 1");
            // Steps above 7 go on an octave higher, and only step 1 takes the bass. Over "C/E"
            // around 60, step 1 is E at 64, step 8 is the root at 72 and step 10 is 4 above that,
            // 76.
            const int up = (*degree - 1) / 7;
            const int step = chord.scale[size_t((*degree - 1) % 7)];
            const int root = *degree == 1 ? chord.bass : chord.root;
            note.pitch = Nearest(root, _reading.around) + step + 12 * up;
            _notes.push_back(note);
        } else if (!sign.empty() && ((sign[0] >= 'a' && sign[0] <= 'e') || sign[0] == '*')) {
            const std::vector<double> layout = Layout(ChordAt(where, note.start));
            for (size_t i = 0; i < layout.size() && sign[0] == '*'; ++i) {
                note.pitch = layout[i];
                _notes.push_back(note);
            }
            if (sign[0] != '*') {
                // Letters count the laid out tones from below and go on an octave higher when
                // these run out. C major around 60 lies at 55, 60, 64, so "a" is 55 and "d" is 67.
                const auto place = size_t(sign[0] - 'a');
                note.pitch = layout[place % layout.size()] + 12 * double(place / layout.size());
                _notes.push_back(note);
            }
            sign.remove_prefix(1);
        } else if (!sign.empty() && sign[0] == 'x') {
            _notes.push_back(note);
            sign.remove_prefix(1);
        } else {
            where.Fail(fmt::format("\"{}\" is no note", whole));
        }
    }

    const Chord& ChordAt(const Node& where, double time) const {
        if (!_reading.chords || _reading.chords->empty()) where.Fail("this needs \"chords\" beside the notes");
        // The chords are in order of time, so the last one that has begun is the one that sounds.
        // Both times count from the start of the section.
        const Chord* found = &_reading.chords->front();
        for (const Chord& chord : *_reading.chords)
            if (chord.start <= time + 1e-6) found = &chord;
        return *found;
    }

    static double Nearest(int pitchClass, double around) {
        // The octave that lies at most 6 semitones away: around 60, G (7) becomes 55 and E (4)
        // becomes 64.
        return pitchClass + 12 * std::round((around - pitchClass) / 12);
    }

    // Every tone as near to the middle as it can be: chords then change with small steps, as hands play them.
    std::vector<double> Layout(const Chord& chord) const {
        std::vector<double> pitches;
        for (int tone : chord.tones) pitches.push_back(Nearest((chord.root + tone) % 12, _reading.around));
        std::sort(pitches.begin(), pitches.end());
        return pitches;
    }

    const Reading& _reading;
    std::vector<Note>& _notes;
    size_t _last = 0;
    int _octave = 4;
    double _level = 0;
};

}  // namespace

Chord Chord::Parse(const std::string& name, const Node& where) {
    struct Quality {
        std::vector<int> tones;
        std::vector<int> scale;
    };
    static const std::vector<int> major = {0, 2, 4, 5, 7, 9, 11};
    static const std::vector<int> minor = {0, 2, 3, 5, 7, 9, 10};
    static const std::vector<int> dominant = {0, 2, 4, 5, 7, 9, 10};
    // AddPitches() takes steps modulo 7, so a scale needs exactly seven entries. The "sus" chords
    // name their fourth or second twice, which puts it in place of the third at step 3.
    static const std::map<std::string_view, Quality> qualities = {
        {"", {{0, 4, 7}, major}},
        {"m", {{0, 3, 7}, minor}},
        {"7", {{0, 4, 7, 10}, dominant}},
        {"m7", {{0, 3, 7, 10}, minor}},
        {"maj7", {{0, 4, 7, 11}, major}},
        {"6", {{0, 4, 7, 9}, major}},
        {"sus4", {{0, 5, 7}, {0, 2, 5, 5, 7, 9, 10}}},
        {"sus2", {{0, 2, 7}, {0, 2, 2, 5, 7, 9, 11}}},
        {"add9", {{0, 2, 4, 7}, major}},
        {"dim", {{0, 3, 6}, {0, 1, 3, 5, 6, 8, 10}}},
    };
    std::string_view rest = name;
    Chord chord;
    const auto root = TakeLetter(rest);
    const size_t slash = rest.find('/');
    const auto quality = qualities.find(rest.substr(0, slash));
    std::optional<int> bass = root;
    if (slash != std::string_view::npos) {
        rest.remove_prefix(slash + 1);
        bass = TakeLetter(rest);
        // After the slash a letter with its signs is all that may follow, so "C/E7" is refused.
        if (!rest.empty()) bass.reset();
    }
    if (!root || !bass || quality == qualities.end()) where.Fail(fmt::format("\"{}\" is no chord that is known", name));
    // Brings Cb from -1 to 11 and B# from 12 to 0.
    chord.root = (*root + 12) % 12;
    chord.bass = (*bass + 12) % 12;
    chord.tones = quality->second.tones;
    chord.scale = quality->second.scale;
    return chord;
}

double ReadNotes(const Node& text, const Reading& reading, std::vector<Note>& notes) {
    // One reader for all lines carries octave, loudness and "-" from line to line, while a new
    // Grid per line starts the bars afresh. The next call begins again at octave 4 and `mf`, so a
    // repeated pattern sounds the same each time.
    NoteReader reader(reading, notes);
    double time = reading.start;
    EachLine(text, [&](const Node& line) {
        Grid grid(line, reading.step, reading.bar);
        const double start = time;
        time += grid.Read(line.AsText(), [&](const std::string& sign, double at, double length) {
            return reader.Read(line, sign, start + at, length);
        });
    });
    return time;
}

double ReadChords(const Node& text, double bar, std::vector<Chord>& chords) {
    double time = 0;
    EachLine(text, [&](const Node& line) {
        Grid grid(line, bar, bar);
        const double start = time;
        std::string content = line.AsText();
        // The step is a whole bar, so bar lines carry no time and are dropped unchecked. At 4
        // beats a bar, "C Am | (F G) -" starts chords at 0, 4, 8 and 10 and lasts 16 beats.
        std::replace(content.begin(), content.end(), '|', ' ');
        time += grid.Read(content, [&](const std::string& sign, double at, double) {
            // Adds no chord but takes its time; ChordAt() goes on finding the one before.
            if (sign == "-") return true;
            chords.push_back(Chord::Parse(sign, line));
            chords.back().start = start + at;
            return true;
        });
    });
    return time;
}

double ReadPitch(const std::string& name, const Node& where) {
    std::string_view rest = name;
    const auto letter = TakeLetter(rest);
    const auto octave = TakeNumber(rest);
    // The octave must be written here and cannot be negative, as there is no earlier note to take
    // it from. F#5 gives 12 * 6 + 6 = 78.
    if (!letter || !octave || !rest.empty())
        where.Fail(fmt::format("\"{}\" is no pitch; one looks like C4 or F#5", name));
    return 12 * (*octave + 1) + *letter;
}

}  // namespace content
