/*
 * Plays a text of steps against an App. Run() cuts it at the semicolons, looks up the first word
 * of each step in the table of Actions() and calls the function found there with the rest. These
 * functions act as a player does, through Touches and Keyboard, or as the device does, through
 * Application and the clock, and let frames pass by calling App::Step(). What cannot be done ends
 * in Refuse(), whose exception leaves Run() and so ends the script.
 */
#include "engine/app/PlayScript.h"

#include "base/Clock.h"
#include "base/Error.h"
#include "engine/app/App.h"
#include "engine/app/Application.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Label.h"
#include "engine/ui/TapGate.h"
#include "engine/ui/Touches.h"

#include <fmt/core.h>

#include <charconv>
#include <map>
#include <sstream>

namespace engine {

namespace {

constexpr double frame = 1.0 / 60;

[[noreturn]] void Refuse(const std::string& what) { throw base::BadData(what); }

// The whole text must be a number, so "5s" is refused, and so is "nan", which fails the
// comparison. The limit keeps later conversions in range: 1e7 seconds are 6e8 frames, which still
// fit an int. An empty text is refused too, unless the caller gives a value for it.
double Number(const std::string& text, std::optional<double> otherwise = {}) {
    if (text.empty() && otherwise) return *otherwise;
    double number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool isNumber = error == std::errc() && end == text.data() + text.size() && std::abs(number) < 1e7;
    if (!isNumber) Refuse("'" + text + "' is no number");
    return number;
}

void Wait(App& app, double seconds) {
    // Rounds to the nearest frame but takes at least one: 0.05 seconds are 3 frames, and 0 seconds
    // are 1.
    for (int left = std::max(1, int(seconds / frame + 0.5)); left > 0 && !Application::IsQuitting(); left--) {
        app.Step(frame);
    }
}

// What a player would see of it: its rectangle, or the point where the camera shows it.
Rect AreaOf(const SceneObject& object) {
    if (object.Rect() && object.GetComponentInParent<Canvas>()) return Canvas::ScreenRect(*object.Rect());
    Camera* camera = Camera::Main();
    // Without a main camera the position in the world has to do. The area has no size then, so its
    // centre is the point itself.
    const Vec2 place = camera ? camera->WorldToScreen(object.Position()).Xy() : object.Position().Xy();
    return {place.x, place.y, 0, 0};
}

// The last active one whose path ends so.
SceneObject* FindObject(const std::string& path) {
    SceneObject* found = nullptr;
    const std::string name = path.substr(path.rfind('/') + 1);
    Scene::Current().Visit([&](SceneObject& object) {
        // The slashes in front make the match begin at a whole name: "Menu/Play" finds
        // "Game/Menu/Play" but not "Game/MainMenu/Play". Comparing the last name first spares most
        // objects the path.
        if (object.Name() == name && object.IsActive() && ("/" + object.Path()).ends_with("/" + path)) found = &object;
    });
    return found;
}

void WaitFor(App& app, double seconds, const std::function<bool()>& test) {
    // The test comes before the first frame, so what already holds costs no time. It is also asked
    // once more after the last frame before the step is refused.
    for (int left = int(seconds / frame); !test(); left--) {
        if (left <= 0) Refuse(fmt::format("not within {} seconds", seconds));
        app.Step(frame);
    }
}

// A TapGate decides before a Button does. An object with neither counts as ready, so that "until"
// can also wait for a label or a picture.
bool TakesTaps(const SceneObject& object) {
    if (const auto* gate = object.GetComponent<TapGate>()) return gate->TakesTaps() && Touches::IsUiEnabled();
    const auto* button = object.GetComponent<Button>();
    return !button || (button->Reacts() && Touches::IsUiEnabled());
}

// What is still coming in, or growing, would slip away under a finger.
void WaitUntilThere(App& app, const std::string& path, double seconds) {
    constexpr int framesOfRest = 20;
    int frames = 0;
    Rect last;
    // Compares both corners with those of the previous look, so growing on the spot counts as
    // movement just as sliding does. Less than 3 points a frame passes as rest, which lets a
    // gently swaying object be tapped.
    const auto rests = [&](const Rect& area) {
        const Rect before = std::exchange(last, area);
        return (area.Min() - before.Min()).Length() < 3 && (area.Max() - before.Max()).Length() < 3;
    };
    WaitFor(app, seconds, [&] {
        const SceneObject* object = FindObject(path);
        const bool isThere = object && TakesTaps(*object);
        // Counts quiet looks in a row: one larger movement, or the object being away or not
        // reacting, starts again from 0. It takes 21 of them, about a third of a second.
        frames = isThere && rests(AreaOf(*object)) ? frames + 1 : 0;
        return frames > framesOfRest;
    });
}

void ExpectText(const std::string& path, const std::string& text) {
    const SceneObject* object = FindObject(path);
    const Label* label = object ? object->GetComponent<Label>() : nullptr;
    if (!label) Refuse("there is no such label on the screen");
    if (label->text.find(text) == text.npos) Refuse("it says '" + label->text + "'");
}

// The game lies in the background while the machine sleeps. Fewer than none: somebody sets its clock back.
void SkipDays(App& app, double days) {
    // Milliseconds in 64 bits: 1.5 days are 129,600,000. The clock changes between the two Paused
    // events, so that listeners meet the gap as they would after a real absence, and the frame at
    // the end lets the game act on it.
    const std::chrono::milliseconds time(int64_t(days * 86'400'000));
    Application::Paused.Guarded(true);
    base::Clock::Simulate(base::Clock::Now() + time);
    // Going back leaves this out: a player can change the clock of his device, but not that of the
    // server.
    if (days > 0 && base::Clock::KnowsServerTime()) base::Clock::SetServerTime(base::Clock::ServerNow() + time);
    Application::Paused.Guarded(false);
    app.Step(frame);
}

Vec2 Place(const std::string& text) {
    // Anything with a comma is read as a point, so an object with a comma in its name cannot be
    // given here. Scripts count y from the top and the engine from the bottom: on a screen 960
    // points high, "100,200" becomes 100, 760.
    size_t comma = text.find(',');
    if (comma != text.npos) {
        return {float(Number(text.substr(0, comma))), Screen::Size().y - float(Number(text.substr(comma + 1)))};
    }
    const SceneObject* found = FindObject(text);
    if (!found) Refuse("there is no '" + text + "' on the screen");
    return AreaOf(*found).Centre();
}

// A finger goes from one place to another, evenly.
void Move(App& app, int finger, Vec2 from, Vec2 to, double seconds) {
    // The last step has a share of exactly 1, so the finger arrives at its goal however the time
    // was rounded. 0.3 seconds make 18 steps.
    int steps = std::max(1, int(seconds / frame + 0.5));
    for (int i = 1; i <= steps; i++) {
        Touches::Move(finger, Lerp(from, to, float(i) / float(steps)));
        app.Step(frame);
    }
}

void Press(App& app, Vec2 place, double seconds) {
    Touches::Press(0, place);
    Wait(app, seconds);
    Touches::Release(0, place);
    // One more frame, in which the game can answer the release before the next step of the script
    // looks at it.
    Wait(app, frame);
}

void Drag(App& app, const std::string& from, const std::string& to, double seconds) {
    // Both places are settled before the finger goes down, so a target that moves during the drag
    // is not followed.
    Vec2 start = Place(from), end = Place(to);
    Touches::Press(0, start);
    app.Step(frame);
    Move(app, 0, start, end, seconds);
    Touches::Release(0, end);
    app.Step(frame);
}

void Pinch(App& app, Vec2 centre, float from, float to, double seconds) {
    // Finger 0 is on the left and finger 1 on the right. The distances are from finger to finger,
    // so each stands half of it from the centre: from 100 to 300 they go from 50 to 150 points on
    // either side.
    for (int finger : {0, 1}) Touches::Press(finger, centre + Vec2{finger ? from / 2 : -from / 2, 0});
    app.Step(frame);
    int steps = std::max(1, int(seconds / frame + 0.5));
    for (int i = 1; i <= steps; i++) {
        float half = Lerp(from, to, float(i) / float(steps)) / 2;
        for (int finger : {0, 1}) Touches::Move(finger, centre + Vec2{finger ? half : -half, 0});
        app.Step(frame);
    }
    for (int finger : {0, 1}) Touches::Release(finger, centre + Vec2{finger ? to / 2 : -to / 2, 0});
    app.Step(frame);
}

void SetDate(const std::string& text) {
    std::tm date{};
    std::istringstream stream(text);
    // A date alone has 10 characters and means midnight, as the other fields stay zero. timegm()
    // takes the time as UTC, so a script plays alike in every time zone.
    stream >> std::get_time(&date, text.size() > 10 ? "%Y-%m-%dT%H:%M" : "%Y-%m-%d");
    if (stream.fail()) Refuse("'" + text + "' is no date such as 2026-05-01T12:00");
    base::Clock::Simulate(
        std::chrono::time_point_cast<std::chrono::milliseconds>(std::chrono::system_clock::from_time_t(timegm(&date))));
}

void PrintTree(const SceneObject& object, int depth = 0) {
    std::string parts;
    for (auto& component : object.Components()) parts += " " + base::TypeName(typeid(*component));
    fmt::print("{:{}}{}{}{}\n", "", depth * 2, object.Name(), object.Active() ? "" : " (off)", parts);
    for (auto* child : object.Children()) PrintTree(*child, depth + 1);
}

// The words of a step; whatever is left of them comes as empty ones.
std::vector<std::string> Words(const std::string& text) {
    std::istringstream stream(text);
    std::vector<std::string> words;
    for (std::string word; stream >> word;) words.push_back(word);
    // Callers read up to words[3] without looking at the count. An empty word makes Number() take
    // its default, or refuse if it has none.
    words.resize(std::max<size_t>(words.size(), 4));
    return words;
}

std::map<std::string, PlayScript::Action>& Actions() {
    using Text = const std::string&;
    // Made at the first call, so Add() works even from the initialisers of other files' statics.
    // Actions that take the whole text, such as "tap", allow names with spaces; those that go
    // through Words() do not. Several only raise an event and take no frame, so what needs one
    // follows in a later step.
    static std::map<std::string, PlayScript::Action> actions{
        {"wait", [](App& app, Text text) { Wait(app, Number(text)); }},
        {"tap", [](App& app, Text text) { Press(app, Place(text), 0.05); }},
        {"until",
         [](App& app, Text text) {
             auto words = Words(text);
             WaitUntilThere(app, words[0], Number(words[1], 30));
         }},
        {"gone",
         [](App& app, Text text) {
             auto words = Words(text);
             WaitFor(app, Number(words[1], 30), [&] { return !FindObject(words[0]); });
         }},
        {"push",
         [](App& app, Text text) {
             WaitUntilThere(app, text, 30);
             // An object can rest and react while something still lies over it, so this gives the
             // cover a second to go. The place is looked up at each try and again for the tap, as
             // the object may have moved meanwhile.
             WaitFor(app, 1, [&] { return Touches::WouldReach(Place(text)); });
             Press(app, Place(text), 0.05);
         }},
        {"expect", [](App&, Text text) { ExpectText(Words(text)[0], text.substr(text.find(' ') + 1)); }},
        {"days", [](App& app, Text text) { SkipDays(app, Number(text)); }},
        {"press",
         [](App& app, Text text) {
             auto words = Words(text);
             Press(app, Place(words[0]), Number(words[1], 1));
         }},
        {"drag",
         [](App& app, Text text) {
             auto words = Words(text);
             Drag(app, words[0], words[1], Number(words[2], 0.3));
         }},
        {"pinch",
         [](App& app, Text text) {
             auto words = Words(text);
             Pinch(app, Place(words[0]), float(Number(words[1])), float(Number(words[2])), Number(words[3], 0.3));
         }},
        {"wheel",
         [](App& app, Text text) {
             auto words = Words(text);
             Touches::Wheel(Place(words[0]), {0, float(Number(words[1]))});
             app.Step(frame);
         }},
        {"type",
         [](App& app, Text text) {
             Keyboard::Type(text);
             app.Step(frame);
         }},
        {"key",
         [](App& app, Text text) {
             auto key = base::Parse<Key>(text);
             if (!key) Refuse("there is no key '" + text + "'");
             Keyboard::Press(*key);
             app.Step(frame);
         }},
        {"back", [](App&, Text) { Application::BackPressed.Guarded(); }},
        {"pause", [](App&, Text) { Application::Paused.Guarded(true); }},
        {"resume", [](App&, Text) { Application::Paused.Guarded(false); }},
        {"blur", [](App&, Text) { Application::Focused.Guarded(false); }},
        {"focus", [](App&, Text) { Application::Focused.Guarded(true); }},
        {"turn", [](App& app, Text) { app.Resize(int(Screen::PixelSize().y), int(Screen::PixelSize().x)); }},
        {"lowmemory", [](App&, Text) { Application::LowMemory.Guarded(); }},
        {"link", [](App&, Text text) { Application::LinkOpened.Guarded(text); }},
        {"size",
         [](App& app, Text text) {
             // "1080x2340" gives 1080 and 2340. Without an "x" the second part comes out empty,
             // which Number() refuses.
             size_t cross = text.find('x');
             app.Resize(int(Number(text.substr(0, cross))),
                        int(Number(text.substr(std::min(cross, text.size() - 1) + 1))));
         }},
        {"date", [](App&, Text text) { SetDate(text); }},
        {"shot", [](App& app, Text text) { app.Shot().SavePng(text); }},
        {"tree",
         [](App&, Text) {
             for (auto* object : Scene::Current().Objects()) PrintTree(*object);
         }},
    };
    return actions;
}

}  // namespace

// A name that is already in the table gets the new action, built-in steps included.
void PlayScript::Add(const std::string& name, Action action) { Actions()[name] = std::move(action); }

void PlayScript::Run(App& app, const std::string& steps) {
    std::istringstream stream(steps);
    // A semicolon always ends the step, so no argument can contain one. Blanks and line breaks
    // around a step are dropped, so a script may be spread over lines.
    for (std::string step; std::getline(stream, step, ';');) {
        step.erase(0, step.find_first_not_of(" \n\t"));
        step.erase(step.find_last_not_of(" \n\t") + 1);
        if (step.empty()) continue;
        size_t space = std::min(step.find(' '), step.size());
        auto action = Actions().find(step.substr(0, space));
        if (action == Actions().end()) Refuse("there is no step '" + step.substr(0, space) + "'");
        try {
            action->second(app, space < step.size() ? step.substr(space + 1) : "");
        } catch (const base::BadData& error) {
            // Puts the step in front, so that the message tells where in the script it went wrong.
            // Other exceptions pass through unchanged.
            Refuse(step + ": " + error.what());
        }
    }
}

}  // namespace engine
